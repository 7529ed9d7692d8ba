/*
 * Provides the bar under a study page and the pills that stand in it. Colours come from
 * `useStudyLook`, so the bar follows the look chosen for studying. `Pill` settles size, colour and
 * blocked state, and `StarPill` is a preset of it for adding to favourites; the caller holds all
 * state and passes it in.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Column, Icon, type IconName, Tap, useLowerEdge } from '@/components/ui';
import { useStudyLook } from '@/lib/study/look';

type BarProps = {
  /** Between the controls. */
  gap?: number;
  children: ReactNode;
};

/** The row of controls under what is being studied. */
export function BottomBar({ gap = 8, children }: BarProps) {
  const { pageBgColor, borderColor } = useStudyLook();
  // Added to the bar's own 8 points of padding, so the controls keep that distance above the lower
  // edge.
  const bottom = useLowerEdge();
  return (
    <View style={[styles.bar, { backgroundColor: pageBgColor, borderColor, paddingBottom: bottom + 8 }]}>
      <Column style={[styles.pills, { gap }]}>{children}</Column>
    </View>
  );
}

type PillProps = {
  title: string;
  icon?: IconName;
  color?: string;
  /** Of the title, where it isn't that of the icon. */
  ink?: string;
  /** Without one it takes its share of the row. */
  width?: number;
  disabled?: boolean;
  busy?: boolean;
  /**
   * Used for the background and the border alike, so a filled pill shows no outline.
   */
  fill?: string;
  onPress: () => void;
};

/**
 * `ink` defaults to `color`, which works because `color` stands before it in the list. A pill
 * given only a colour uses it for icon and title.
 */
export function Pill({ title, icon, color, ink = color, width, disabled, busy, fill, onPress }: PillProps) {
  const { cardColor, borderColor, textColor } = useStudyLook();
  // Disabled or busy wins over any colour given. Otherwise an undefined `own` falls back to the
  // text colour of the look through the default parameter.
  const shownIn = (own = textColor) => (disabled || busy ? '#94a3b8' : own);
  return (
    <Tap
      disabled={disabled}
      busy={busy}
      onPress={onPress}
      style={[
        styles.pill,
        { backgroundColor: fill ?? cardColor, borderColor: fill ?? borderColor },
        width ? { width } : styles.shared,
      ]}
    >
      {icon ? <Icon name={icon} size={16} color={shownIn(color)} /> : null}
      <Text style={[styles.title, { color: shownIn(ink) }]}>{title}</Text>
    </Tap>
  );
}

/**
 * Only these four can be passed on. `StarPill` spreads them last, where a title, icon, colour or
 * width would override its own, so the type keeps those out. Unstarred, the colour is undefined
 * and `Pill` uses its usual text colour.
 */
type StarProps = Pick<PillProps, 'busy' | 'ink' | 'fill' | 'onPress'> & { starred: boolean };

/** A star to turn, as wide as both of its titles. */
export const StarPill = ({ starred, ...pill }: StarProps) => (
  <Pill
    title={pill.busy ? '...' : starred ? '已收藏' : '收藏'}
    icon={starred ? 'star' : 'star-outline'}
    color={starred ? '#f59e0b' : undefined}
    width={72}
    {...pill}
  />
);

/**
 * `shared` applies to pills without a width: they divide what the fixed ones leave over.
 */
const styles = StyleSheet.create({
  bar: { paddingTop: 8, borderTopWidth: StyleSheet.hairlineWidth },
  pills: { flexDirection: 'row', paddingHorizontal: 10 },
  pill: {
    opacity: 1,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderWidth: 1,
    borderRadius: 20,
  },
  shared: { flex: 1 },
  title: { fontSize: 13, fontWeight: '500' },
});

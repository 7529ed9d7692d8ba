import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type Tint, useTint } from '@/lib/theme/use-theme';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';

type Props = Tint & {
  label: string;
  icon?: IconName;
  /** A coloured dot before the words. */
  dot?: string;
  /** It can be pressed, and opens something. */
  leads?: boolean;
  /** What it tells of is under way. */
  busy?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** A word or two on a colour that tells at a glance what it says. */
export function Pill({ label, icon, dot, leads, busy, style, ...tint }: Props) {
  const { color, fill } = useTint(tint);
  return (
    <View style={[styles.pill, { backgroundColor: fill }, style]}>
      {dot ? <View style={[styles.dot, { backgroundColor: dot }]} /> : null}
      {icon ? <Icon name={icon} size={12} color={color} /> : null}
      <Text numberOfLines={1} style={[styles.label, { color }]}>
        {label}
      </Text>
      {busy ? <Spinner color={color} style={styles.spinner} /> : null}
      {leads && !busy ? <Icon name="chevron-forward" size={12} color={color} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    flexShrink: 1,
    borderRadius: 999,
    paddingHorizontal: 8,
    paddingVertical: 3,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  spinner: { width: 12, height: 12, transform: [{ scale: 0.6 }] },
  label: { flexShrink: 1, fontSize: 11, fontWeight: '600' },
});

import type { ComponentProps, ReactNode } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { goBack } from '@/lib/navigation';
import { Button } from './Button';
import { Column } from './Column';
import { Icon } from './Icon';
import { useSafeAreaInsets } from './safe-area';
import { Tap } from './Tap';

type Colors = { backgroundColor?: string; borderColor?: string; textColor?: string };
type DetailProps = Colors & {
  title: string;
  /** Where it only comes in as the page's own title scrolls away. */
  titleOpacity?: Animated.AnimatedInterpolation<number>;
  /** What a press on the title lets the learner choose. */
  titleOpens?: { label: string; onPress: () => void };
  subtitle?: string;
  subtitleColor?: string;
  /** What a press on the subtitle lets the learner choose. */
  subtitleOpens?: { label: string; onPress: () => void };
  onBack?: () => void;
  right?: ReactNode;
};

/** The bar of a screen that lies on another: a way back, the title in the middle, room for actions. */
export function DetailScreenHeader({
  title,
  titleOpacity,
  titleOpens,
  subtitle,
  subtitleColor,
  subtitleOpens,
  onBack = goBack,
  right,
  backgroundColor,
  borderColor,
  textColor = '#11181C',
}: DetailProps) {
  const { top } = useSafeAreaInsets();
  const words = (
    <Text
      role="heading"
      numberOfLines={subtitle || titleOpacity ? 1 : 2}
      style={[styles.detailTitle, { color: textColor }]}
    >
      {title}
    </Text>
  );
  const second = subtitle ? (
    <Text numberOfLines={1} style={[styles.subtitle, { color: subtitleColor ?? textColor }]}>
      {subtitle}
    </Text>
  ) : null;
  return (
    <View style={[styles.detail, { paddingTop: top + 8, backgroundColor, borderColor }]}>
      <Tap label="返回" onPress={onBack} style={styles.back}>
        <Icon name="chevron-back" size={24} color={textColor} />
      </Tap>
      <Animated.View style={[styles.middle, titleOpacity && { opacity: titleOpacity }]}>
        {titleOpens ? (
          <Tap
            label={`${titleOpens.label}，${title}`}
            onPress={titleOpens.onPress}
            style={[styles.opens, subtitle && styles.upper]}
          >
            {words}
            <Icon name="chevron-down" size={16} color={textColor} />
          </Tap>
        ) : (
          words
        )}
        {subtitle && subtitleOpens ? (
          <Tap
            label={`${subtitleOpens.label}，${subtitle}`}
            onPress={subtitleOpens.onPress}
            style={[styles.opens, styles.lower]}
          >
            {second}
            <Icon name="chevron-down" size={12} color={subtitleColor ?? textColor} />
          </Tap>
        ) : (
          second
        )}
      </Animated.View>
      <View style={styles.right}>{right === undefined ? <View style={styles.back} /> : right}</View>
    </View>
  );
}

/** Words to press at the end of the bar, as far from the edge as what stands below. An icon brings its own room. */
export const HeaderButton = (button: Omit<ComponentProps<typeof Button>, 'small' | 'style'>) => (
  <Button small {...button} style={styles.words} />
);

/** The bar of a tab: a large title, and actions that wrap when there are many. */
export function TabScreenHeader({
  title,
  subtitle,
  subtitleColor,
  right,
  backgroundColor,
  borderColor,
  textColor,
}: Colors & { title: string; subtitle?: string; subtitleColor?: string; right?: ReactNode }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.tabBar, { paddingTop: top + 8, backgroundColor, borderColor }]}>
      <Column style={styles.tab}>
        <View style={styles.tabWords}>
          <Text role="heading" numberOfLines={1} style={[styles.tabTitle, { color: textColor }]}>
            {title}
          </Text>
          {subtitle ? <Text style={[styles.tabSubtitle, { color: subtitleColor }]}>{subtitle}</Text> : null}
        </View>
        {right ? <View style={styles.actions}>{right}</View> : null}
      </Column>
    </View>
  );
}

const styles = StyleSheet.create({
  detail: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingBottom: 12,
    paddingHorizontal: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  // Above the title, whose room it shares.
  back: { width: 40, alignItems: 'center', zIndex: 1 },
  middle: { flex: 1, paddingHorizontal: 4 },
  detailTitle: { flexShrink: 1, fontSize: 17, fontWeight: '600', textAlign: 'center' },
  opens: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4 },
  // Two that can be pressed share the height of one: each keeps to its half, and reaches over the edge of the bar.
  upper: { overflow: 'hidden', marginTop: -8, paddingTop: 8 },
  lower: { overflow: 'hidden', marginBottom: -12, paddingBottom: 12 },
  subtitle: { fontSize: 12, lineHeight: 17, marginTop: 2, textAlign: 'center', opacity: 0.88 },
  // Buttons are higher than the title, and the bar keeps its height.
  right: {
    minWidth: 40,
    marginVertical: -10,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  words: { marginRight: 12 },
  tabBar: { paddingBottom: 12, borderBottomWidth: StyleSheet.hairlineWidth },
  tab: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 10,
    paddingHorizontal: 16,
  },
  tabWords: { flex: 1 },
  tabTitle: { fontSize: 22, fontWeight: '700' },
  tabSubtitle: { marginTop: 4, fontSize: 13, lineHeight: 19 },
  actions: {
    flexShrink: 0,
    maxWidth: '62%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: 6,
    justifyContent: 'flex-end',
  },
});

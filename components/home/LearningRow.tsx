import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { HomeLearningLeadingMark } from '@/components/library/LeadingMark';
import { Tap, ThemedText } from '@/components/ui';
import type { LearningFeedRow } from '@/lib/home/rows';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  /** Its mark is chosen by this; without it, it has none. */
  mark?: Pick<LearningFeedRow, 'kind' | 'fileFormat' | 'previewUri' | 'thumbnailUrl'>;
  title: string;
  /** Stands after the title. */
  beside?: ReactNode;
  badge?: string;
  /** The badge stands before the title, in this colour, and the title has two lines. */
  badgeColor?: string;
  meta: string;
  label?: string;
  onPress?: () => void;
};

/** Something to learn with: what kind it is, its name, and a line about it. */
export function LearningRow({ mark, title, beside, badge, badgeColor, meta, label, onPress }: Props) {
  const { cardBackground, border, mutedIcon } = usePalette();
  const kind = badge ? (
    <ThemedText
      type="hint"
      style={[
        styles.badge,
        badgeColor
          ? [styles.first, { color: badgeColor, borderColor: badgeColor }]
          : { borderColor: mutedIcon },
      ]}
    >
      {badge}
    </ThemedText>
  ) : null;
  return (
    <Tap
      label={label ?? `${title}，${meta}`}
      onPress={onPress}
      style={[styles.row, { backgroundColor: cardBackground, borderColor: border }]}
    >
      {mark ? <HomeLearningLeadingMark item={mark} /> : null}
      <View style={styles.words}>
        <View style={styles.line}>
          {badgeColor ? kind : null}
          <ThemedText numberOfLines={badgeColor ? 2 : 1} style={styles.title}>
            {title}
          </ThemedText>
          {beside}
        </View>
        <View style={styles.line}>
          {badgeColor ? null : kind}
          <ThemedText type="hint" numberOfLines={1} style={styles.meta}>
            {meta}
          </ThemedText>
        </View>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 8,
    borderRadius: 10,
    borderWidth: StyleSheet.hairlineWidth,
    paddingHorizontal: 12,
    paddingVertical: 10,
  },
  words: { flex: 1, minWidth: 0, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontWeight: '600' },
  // Beside the first of two lines.
  first: { alignSelf: 'flex-start', marginTop: 2 },
  badge: {
    flexShrink: 0,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 4,
    paddingHorizontal: 4,
    fontSize: 11,
    lineHeight: 15,
  },
  meta: { flex: 1, fontSize: 12, lineHeight: 17 },
});

import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Pill } from '@/components/ui';
import { getCategoryBadge, getDifficultyBadge } from '@/lib/courses/badges';

type Props = {
  category?: string | null;
  difficulty?: string | null;
  /** Comes last. */
  extra?: ReactNode;
  style?: StyleProp<ViewStyle>;
};

/** What a course is about, and for whom. */
export function CategoryBadgeRow({ category, difficulty, extra, style }: Props) {
  const { emoji, label, color, fill } = getCategoryBadge(category);
  const level = getDifficultyBadge(difficulty);
  return (
    <View style={[styles.row, style]}>
      <Pill label={`${emoji} ${label}`} color={color} fill={fill} style={styles.category} />
      {level ? <Pill label={level.label} color={level.color} fill={level.fill} /> : null}
      {extra}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  category: { maxWidth: '72%' },
});

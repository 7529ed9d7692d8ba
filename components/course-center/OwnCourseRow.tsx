import { StyleSheet, View } from 'react-native';
import { Pill, Tap, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { getCategoryBadge, getDifficultyBadge } from '@/lib/courses/badges';
import { categoryOf } from '@/lib/courses/overview';
import { progressOf } from '@/lib/courses/progress';
import { formatCourseTitle } from '@/lib/courses/title';
import { difficultyLabel } from '@/lib/courses/words';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { SourcePill } from './SourcePill';

/** One of the learner's courses, and how far they are with it. */
export function OwnCourseRow({ course }: { course: Course }) {
  const { cardBackground, softBackground, primary } = usePalette();
  const { title, source } = formatCourseTitle(course.title);
  const { total, done, percent } = progressOf(course);
  const category = categoryOf(course);
  const difficulty = difficultyLabel(course);
  const facts = [category, `${course.node_count ?? 0} 节`, difficulty, total > 0 && `${done}/${total}`]
    .filter(Boolean)
    .join(' · ');
  const { color, fill } = getCategoryBadge(course.category);
  const { color: levelColor = '#64748b' } = getDifficultyBadge(course.difficulty) ?? {};
  return (
    <Tap
      label={`${title}，${facts}`}
      onPress={() => openPath('/course/[id]', { id: course.id })}
      style={[styles.row, { backgroundColor: cardBackground }]}
    >
      <View style={styles.pills}>
        <Pill label={category} color={color} fill={fill} />
        {difficulty ? (
          <Pill
            label={difficulty}
            color={levelColor}
            fill="transparent"
            style={[styles.outlined, { borderColor: levelColor }]}
          />
        ) : null}
        <SourcePill source={source} />
      </View>
      <View style={styles.first}>
        <ThemedText numberOfLines={2} style={styles.title}>
          {title}
        </ThemedText>
        {total > 0 ? <ThemedText style={styles.percent}>{percent}%</ThemedText> : null}
      </View>
      <ThemedText type="hint" numberOfLines={1} style={styles.facts}>
        {facts}
      </ThemedText>
      {total > 0 ? (
        <View style={[styles.bar, { backgroundColor: softBackground }]}>
          <View style={[styles.done, { backgroundColor: primary, width: `${Math.max(2, percent)}%` }]} />
        </View>
      ) : null}
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { gap: 6, marginHorizontal: 16, marginBottom: 10, borderRadius: 14, padding: 14 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  outlined: { borderWidth: 1, backgroundColor: 'transparent' },
  first: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  title: { flex: 1, fontSize: 16, lineHeight: 22, fontWeight: '600' },
  percent: { fontSize: 14, lineHeight: 22, fontWeight: '700' },
  facts: { fontSize: 12 },
  bar: { height: 5, borderRadius: 3, marginTop: 2, overflow: 'hidden' },
  done: { height: '100%', borderRadius: 3 },
});

import { StyleSheet, View } from 'react-native';
import { CategoryBadgeRow } from '@/components/course/CategoryBadgeRow';
import { CourseAuthor } from '@/components/course/CourseAuthor';
import { CourseCover } from '@/components/course/CourseCover';
import { Button, Pill, Tap, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { formatCourseTitle } from '@/lib/courses/title';
import { difficultyLabel, structureText } from '@/lib/courses/words';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { usePalette } from '@/lib/theme/use-theme';
import { SourcePill } from './SourcePill';

/** A public course. Whoever has joined it comes to their copy. */
export function MarketCourseRow({ course }: { course: Course }) {
  const { cardBackground } = usePalette();
  const isOwn = usePerson()?.id === course.user_id;
  const copy = course.viewer_fork_course_id;
  const open = () => openPath('/course/[id]', { id: copy || course.id });
  const { title, source } = formatCourseTitle(course.title);
  const description = course.description?.trim();
  const structure = structureText(course);
  const facts = [
    course.category || '公开课程',
    structure,
    difficultyLabel(course),
    `${course.learner_count ?? 0} 人学`,
  ]
    .filter(Boolean)
    .join(' · ');
  return (
    <View style={[styles.row, { backgroundColor: cardBackground }]}>
      <Tap aria-hidden tabIndex={-1} onPress={open}>
        <CourseCover coverImageUrl={course.cover_image_url} iconEmoji={course.icon} iconBg={course.icon_bg} />
      </Tap>
      <View style={styles.beside}>
        <Tap label={`${title}，${facts}`} onPress={open} style={styles.words}>
          <CategoryBadgeRow
            category={course.category}
            difficulty={course.difficulty}
            extra={<SourcePill source={source} />}
            style={isOwn && styles.besideBadge}
          />
          <ThemedText numberOfLines={2} style={styles.title}>
            {title}
          </ThemedText>
          {description ? (
            <ThemedText type="hint" numberOfLines={2}>
              {description}
            </ThemedText>
          ) : null}
          {structure ? (
            <ThemedText type="hint" numberOfLines={1} style={styles.small}>
              {structure}
            </ThemedText>
          ) : null}
          <ThemedText type="hint" numberOfLines={2} style={styles.small}>
            {facts}
          </ThemedText>
        </Tap>
        <View style={styles.foot}>
          <CourseAuthor course={course} />
          {copy && !isOwn ? (
            <Button small kind="soft" icon="checkmark" title="去学习" onPress={open} />
          ) : null}
        </View>
      </View>
      {isOwn ? <Pill label="我的课程" color="#3d5ad4" fill="#e9eeff" style={styles.badge} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 10,
    borderRadius: 14,
    padding: 14,
    paddingBottom: 6,
  },
  beside: { flex: 1, gap: 4 },
  words: { gap: 5 },
  besideBadge: { paddingRight: 72 },
  title: { fontSize: 16, lineHeight: 22, fontWeight: '600' },
  small: { fontSize: 12, lineHeight: 17 },
  foot: {
    minHeight: 34,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  badge: { position: 'absolute', top: 12, right: 12 },
});

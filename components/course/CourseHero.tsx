import { StyleSheet, Text, View } from 'react-native';
import { ReportButton } from '@/components/report/ReportButton';
import { Card, FoldableText, Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import type { Relation } from '@/lib/courses/relation';
import { structureText, updatedText } from '@/lib/courses/words';
import { openOutside } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { CourseAuthor } from './CourseAuthor';

type Props = {
  course: Course;
  relation: Relation;
  hasVideo: boolean;
  /** The page of the video that it accompanies, once that is known. */
  video?: string;
  isLeaving: boolean;
  onLeave: () => void;
};

/** What a course is, who made it, and how large it is. */
export function CourseHero({ course, relation, hasVideo, video, isLeaving, onLeave }: Props) {
  const { danger, mutedIcon } = usePalette();
  const { title, description, category, learner_count = 0 } = course;
  const facts = [
    category?.trim(),
    structureText(course),
    learner_count > 0 && `${learner_count} 人学习`,
    updatedText(course),
  ];
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <View style={styles.title}>
          <FoldableText key={title} text={title} lines={2} more="展开" style={styles.titleText} />
        </View>
        {relation.isCopy ? (
          <Tap
            label="退出学习"
            busy={isLeaving}
            onPress={onLeave}
            style={[styles.leave, { borderColor: danger }]}
          >
            {isLeaving ? (
              <Spinner color={danger} style={styles.wheel} />
            ) : (
              <Icon name="exit-outline" size={14} color={danger} />
            )}
            <Text style={[styles.leaveText, { color: danger }]}>退出学习</Text>
          </Tap>
        ) : null}
      </View>
      {description?.trim() ? (
        <FoldableText
          key={description}
          text={description.trim()}
          lines={2}
          more="展开"
          style={[styles.text, { color: mutedIcon }]}
        />
      ) : null}
      <View style={styles.meta}>
        <CourseAuthor course={course} />
        <ThemedText type="hint" numberOfLines={2} style={styles.facts}>
          {facts.filter(Boolean).join(' · ')}
        </ThemedText>
      </View>
      {hasVideo ? <VideoSource courseId={course.id} video={video} canReport={!relation.isCreator} /> : null}
    </Card>
  );
}

type VideoProps = { courseId: number; video?: string; canReport: boolean };

function VideoSource({ courseId, video, canReport }: VideoProps) {
  const { border } = usePalette();
  const open = () =>
    video &&
    openOutside(video, { title: '无法打开链接', message: '请复制链接后在浏览器或哔哩哔哩 App 中打开。' });
  return (
    <View style={[styles.video, { borderColor: border }]}>
      <View style={styles.videoLine}>
        <ThemedText type="hint">视频来源：哔哩哔哩，</ThemedText>
        <Tap role="link" onPress={open} style={styles.link}>
          <ThemedText type="link" style={styles.linkText}>
            点击查看原视频
          </ThemedText>
        </Tap>
        {canReport ? (
          <ReportButton variant="compact" label="举报" targetType="course" targetId={courseId} />
        ) : null}
      </View>
      <ThemedText type="hint" style={styles.tip}>
        本课程为平台用户通过智能体生成的思维导图等伴学笔记，如需访问原视频，请复制链接到浏览器打开
      </ThemedText>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 10, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  title: { flex: 1 },
  titleText: { fontSize: 20, lineHeight: 28, fontWeight: '700' },
  leave: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderWidth: 1,
    borderRadius: 15,
    height: 30,
    paddingHorizontal: 10,
  },
  // As large as the icon in whose place it turns.
  wheel: { margin: -3, transform: [{ scale: 0.7 }] },
  leaveText: { fontSize: 12, fontWeight: '600' },
  text: { fontSize: 14, lineHeight: 21 },
  meta: { marginTop: 4, flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, rowGap: 4 },
  facts: { flexShrink: 1, fontSize: 12, lineHeight: 18 },
  video: { gap: 4, borderTopWidth: StyleSheet.hairlineWidth, paddingTop: 10 },
  videoLine: { flexDirection: 'row', alignItems: 'center' },
  link: { marginRight: 'auto' },
  linkText: { fontSize: 13, lineHeight: 19, textDecorationLine: 'underline' },
  tip: { fontSize: 11, lineHeight: 16 },
});

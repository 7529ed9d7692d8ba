import { StyleSheet, View } from 'react-native';
import { Button, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import type { ContinueTarget } from '@/lib/courses/continuing';
import { openLesson } from '@/lib/courses/open-lesson';

type Props = {
  course: Course;
  isTimeline: boolean;
  isPreview: boolean;
  /** It isn't known yet where the learner is. */
  isWaiting: boolean;
  target: ContinueTarget | null;
};

const WORDS = {
  chapter: {
    title: '课程目录',
    hint: '按章节和知识点学习',
    preview: '课程目录预览',
    previewHint: '前 2 个小节可以免费学习，加入后解锁全部',
  },
  timeline: {
    title: '更新动态',
    hint: '按更新时间从新到旧浏览',
    preview: '更新预览',
    previewHint: '最新 2 条内容可以免费学习，加入后解锁全部',
  },
};

/** Heads the outline, and leads to where the learner left off. */
export function OutlineHead({ course, isTimeline, isPreview, isWaiting, target }: Props) {
  const words = WORDS[isTimeline ? 'timeline' : 'chapter'];
  return (
    <View style={styles.section}>
      <View style={styles.row}>
        <View style={styles.words}>
          <ThemedText type="heading">{isPreview ? words.preview : words.title}</ThemedText>
          <ThemedText type="hint">{isPreview ? words.previewHint : words.hint}</ThemedText>
        </View>
        {target ? (
          <Button
            small
            leads
            icon={target.isBegun ? 'play-circle' : 'rocket-outline'}
            title={target.isBegun ? '继续学习' : '开始学习'}
            onPress={() => openLesson(course, target)}
          />
        ) : null}
      </View>
      {target || (isWaiting && !isPreview) ? (
        <ThemedText type="hint" numberOfLines={1} style={styles.target}>
          {target ? `${target.isBegun ? '上次学到' : '从此开始'}：${target.title}` : ''}
        </ThemedText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 6, marginTop: 6, paddingHorizontal: 4 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, gap: 2 },
  target: { minHeight: 19 },
});

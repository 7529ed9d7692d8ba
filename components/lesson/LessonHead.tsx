import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BottomSheet, LongText, Pill, Tap, ThemedText } from '@/components/ui';
import type { Course, CourseNode } from '@/lib/api/courses';
import { readSourceReference, sourcePages } from '@/lib/courses/sources';
import { lessonStatus } from '@/lib/courses/statuses';
import { isRedundantNodeDescription, isRedundantPdfDescription } from '@/lib/lesson/texts';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { BiliTranscribePanel } from './BiliTranscribePanel';

type Props = {
  node: CourseNode;
  course: Course | undefined;
  stepCount: number;
  /** Its text stands below already. */
  isRead: boolean;
  onChanged: () => void;
};

/** What a lesson is about, how far the learner is, and where its words come from. */
export function LessonHead({ node, course, stepCount, isRead, onChanged }: Props) {
  const { accentText, softBackground } = usePalette();
  const { pages } = readSourceReference(node);
  const [showsText, showText] = useState(false);
  const description = node.description ?? '';
  const isRedundant =
    isRedundantNodeDescription(description, node.title) || (pages && isRedundantPdfDescription(description));
  const look = { color: accentText, fill: softBackground };
  return (
    <View style={styles.head}>
      <ThemedText type="title" numberOfLines={2}>
        {node.title}
      </ThemedText>
      <View style={styles.tags}>
        <Pill label={lessonStatus(node)} {...look} />
        <ThemedText type="hint">· {stepCount} 个内容</ThemedText>
        {node.text_content?.trim() && !isRead ? (
          <Tap label="查看原文" onPress={() => showText(true)}>
            <Pill icon="document-text-outline" label="查看原文" {...look} />
          </Tap>
        ) : null}
        {pages ? <PagesTag pages={pages} node={node} course={course} /> : null}
        {node.course_id ? (
          <BiliTranscribePanel courseId={node.course_id} nodeId={node.id} onTranscribed={onChanged} />
        ) : null}
      </View>
      {isRedundant ? null : <ThemedText type="hint">{description.trim()}</ThemedText>}
      <BottomSheet
        visible={showsText}
        title={`原文 · ${node.title}`}
        closeLabel="关闭原文"
        onClose={() => showText(false)}
      >
        <LongText isMarkdown contentContainerStyle={styles.page}>
          {node.text_content ?? ''}
        </LongText>
      </BottomSheet>
    </View>
  );
}

type PagesProps = Pick<Props, 'node' | 'course'> & { pages: { start: number; end: number } };

/** Names the pages of the book, and leads to them where they can be seen. */
function PagesTag({ pages, node, course }: PagesProps) {
  const source = sourcePages(course ?? {}, pages);
  // What stands before the book's first page is known by the document's number alone.
  if (source.start < 1) return null;
  const label =
    source.start === pages.start || pages.start < 1
      ? `PDF 第 ${source.start}–${source.end} 页`
      : `PDF ${pages.start}–${pages.end}（源 ${source.start}–${source.end}）`;
  const tag = <Pill icon="document-outline" label={label} color="#b91c1c" fill="#fef2f2" />;
  if (!source.images.length) return tag;
  const title = node.title || course?.title || 'PDF 原文';
  const pagesJson = JSON.stringify(source.images);
  return (
    <Tap label={label} onPress={() => openPath('/pdf/pdf-page-preview', { title, pagesJson })}>
      {tag}
    </Tap>
  );
}

const styles = StyleSheet.create({
  head: { gap: 10 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 12 },
  page: { paddingHorizontal: 20, paddingTop: 8 },
});

/*
 * Puts a document's card, its related courses, the things made from it and its page pictures into
 * one scrolling list, with all but the pictures in the list's head. Three loads feed it: the
 * content record, what was derived from it, and the courses, which are asked for by a source
 * address that the record may supply. A completed task reloads the last two. The made items and
 * the pages are held back until both of those loads have settled.
 */
import { StyleSheet, View } from 'react-native';
import { Button, Spinner, ThemedErrorBanner, ThemedText } from '@/components/ui';
import { courseApi } from '@/lib/api/courses';
import { studyApi } from '@/lib/api/study';
import { useTaskCompleted } from '@/lib/generation/use-task-completed';
import { isAwaited, isWithdrawn, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { DocumentCard } from './DocumentCard';
import { MadeList } from './MadeList';
import { PageList } from './PageList';
import { RelatedCourses } from './RelatedCourses';

type Props = { id: number; nodeId: number | null; title: string; url: string; thumbnailUrl: string };

/** A document, what was made of it, and its pages, which may be hundreds. */
export function SourceDocument({ id, nodeId, title: given, url, thumbnailUrl }: Props) {
  const content = useLoad(studyApi.getContent, { content_id: id, node_id: nodeId });
  const made = useLoad(studyApi.getDerivedContents.orThrow, { content_id: id });
  // The record's address wins over the one passed in, so the arguments of the course load can
  // change once the record arrives.
  const source_file_url = content.data?.file_url || url;
  const courses = useLoad(
    courseApi.getRelatedCoursesBySourceUrl.orThrow,
    source_file_url && { source_file_url },
  );
  useTaskCompleted(() => {
    made.reload();
    if (source_file_url) courses.reload();
  });

  const title = given || content.data?.title || 'PDF 预览';
  const pages = content.data?.pages_images ?? [];
  const isWaiting = isAwaited(content);
  // What stands lower comes after what stands higher, so that nothing moves.
  const isMadeDue = isAwaited(made) || Boolean(source_file_url && isAwaited(courses));
  // An error counts as failure only without data. Where a record is at hand beside an error, it
  // stays on screen and no message is shown.
  const hasFailed = !content.data && Boolean(content.error);
  const read = () => openPath('/pdf/pdf-page-preview', { sourceId: id, nodeId: nodeId ?? undefined, title });
  // While the made items are due, the list gets no pages, so no picture is drawn only to be pushed
  // down. The card gets null after a failure, but a bare { id } as long as the record is merely
  // missing. A withdrawn document is offered no retry.
  return (
    <PageList
      pages={isMadeDue ? [] : pages}
      onPress={read}
      head={
        <View style={styles.head}>
          <DocumentCard
            content={hasFailed ? null : (content.data ?? { id })}
            {...{ title, url, thumbnailUrl, isWaiting }}
            onRead={read}
          />
          <ThemedErrorBanner
            message={hasFailed ? content.error?.message : ''}
            onRetry={isWithdrawn(content.error) ? undefined : content.reload}
          />
          <RelatedCourses courses={courses.data ?? []} />
          {hasFailed ? null : <MadeList load={{ ...made, data: isMadeDue ? undefined : made.data }} />}
          {!isMadeDue && (pages.length || isWaiting) ? (
            <View style={styles.pages}>
              <ThemedText type="heading">页面预览</ThemedText>
              {isWaiting ? (
                <Spinner />
              ) : (
                <Button small kind="soft" icon="expand-outline" title="全屏阅读" onPress={read} />
              )}
            </View>
          ) : null}
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  head: { gap: 20, paddingTop: 16 },
  pages: {
    minHeight: 44,
    marginHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
});

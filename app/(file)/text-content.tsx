import { ContentText } from '@/components/document/ContentText';
import { EmptyState, Screen } from '@/components/ui';
import { useContentText } from '@/lib/library/content-text';
import { readsAsMarkdown } from '@/lib/library/formats';
import { backTo, lessonAt } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function TextContentPage() {
  const contentId = useIdParam('contentId');
  const nodeId = useIdParam('nodeId');
  const load = useContentText(contentId, nodeId);
  const title = useTextParam('title') || '文本内容';
  const { content } = load.data ?? {};
  return (
    <Screen title={content?.title || title} onBack={backTo(lessonAt(nodeId))}>
      {contentId ? (
        <ContentText
          load={load}
          isMarkdown={readsAsMarkdown(content?.content_format)}
          missing={content?.unreadable ?? '当前内容没有可显示的文本'}
        />
      ) : (
        <EmptyState icon="document-text-outline" title="缺少文本内容参数" />
      )}
    </Screen>
  );
}

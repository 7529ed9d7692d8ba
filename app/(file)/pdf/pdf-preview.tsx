import { DocumentFile } from '@/components/document/DocumentFile';
import { SourceDocument } from '@/components/document/SourceDocument';
import { EmptyState, Screen, SignedIn } from '@/components/ui';
import { backTo, lessonAt } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';

const TITLE = '学习资料详情';

export default function PdfPreviewPage() {
  const id = useIdParam('sourceId');
  const nodeId = useIdParam('nodeId');
  const given = {
    title: useTextParam('title').trim(),
    url: useTextParam('url').trim(),
    thumbnailUrl: useTextParam('thumbnailUrl').trim(),
  };
  if (id)
    return (
      <SignedIn title={TITLE}>
        <Screen title={TITLE} onBack={backTo(lessonAt(nodeId))}>
          <SourceDocument key={id} id={id} nodeId={nodeId} {...given} />
        </Screen>
      </SignedIn>
    );
  return (
    <Screen title={TITLE}>
      {given.url ? (
        <DocumentFile url={given.url} title={given.title || 'PDF 预览'} />
      ) : (
        <EmptyState title="无可预览文件链接" />
      )}
    </Screen>
  );
}

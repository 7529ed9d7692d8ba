import { MindmapPage } from '@/components/mindmap/MindmapPage';
import { EmptyState, Screen } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function MindmapContentPage() {
  const contentId = useIdParam('contentId');
  const nodeId = useIdParam('nodeId');
  const title = useTextParam('title') || '脑图预览';
  if (contentId) return <MindmapPage key={contentId} contentId={contentId} nodeId={nodeId} title={title} />;
  return (
    <Screen title={title}>
      <EmptyState icon="git-network-outline" title="缺少脑图内容参数" />
    </Screen>
  );
}

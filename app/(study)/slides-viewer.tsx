import { SlidesPage } from '@/components/slides/SlidesPage';
import { EmptyState, Scheme, Screen } from '@/components/ui';
import { useIdParam, useIntParam, useTextParam } from '@/lib/route-params';

export default function SlidesViewerScreen() {
  const contentId = useIdParam('contentId');
  const nodeId = useIdParam('nodeId');
  const first = useIntParam('initialIndex') ?? 0;
  const title = useTextParam('title') || '幻灯片';
  return (
    <Scheme dark={false}>
      {contentId ? (
        <SlidesPage key={contentId} contentId={contentId} nodeId={nodeId} title={title} first={first} />
      ) : (
        <Screen title={title}>
          <EmptyState icon="easel-outline" title="暂无幻灯片" />
        </Screen>
      )}
    </Scheme>
  );
}

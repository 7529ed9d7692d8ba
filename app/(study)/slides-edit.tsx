import { SlidesEditor } from '@/components/slides/SlidesEditor';
import { EmptyState, Scheme, Screen } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function SlidesEditScreen() {
  const contentId = useIdParam('contentId');
  const nodeId = useIdParam('nodeId');
  const title = useTextParam('title') || '编辑幻灯片';
  return (
    <Scheme dark={false}>
      {contentId ? (
        <SlidesEditor key={contentId} contentId={contentId} nodeId={nodeId} title={title} />
      ) : (
        <Screen title={title}>
          <EmptyState icon="easel-outline" title="幻灯片数据为空" />
        </Screen>
      )}
    </Scheme>
  );
}

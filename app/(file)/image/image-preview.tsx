import { PictureViewer } from '@/components/media/PictureViewer';
import { EmptyState, Screen } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { webAddress } from '@/lib/web-address';

export default function ImagePreviewPage() {
  const url = webAddress(useTextParam('url'));
  const title = useTextParam('title') || '图片预览';
  const sourceId = useIdParam('sourceId');
  // What was made as a picture has no other words than it was made of.
  const photo = useTextParam('format') === 'image' ? sourceId : null;
  if (url) return <PictureViewer key={url} url={url} title={title} photo={photo} />;
  return (
    <Screen title={title}>
      <EmptyState icon="image-outline" title="无可预览的图片链接" />
    </Screen>
  );
}

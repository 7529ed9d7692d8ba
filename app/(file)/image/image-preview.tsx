import { PictureViewer } from '@/components/media/PictureViewer';
import { EmptyState, Screen } from '@/components/ui';
import { useTextParam } from '@/lib/route-params';
import { webAddress } from '@/lib/web-address';

export default function ImagePreviewPage() {
  const url = webAddress(useTextParam('url'));
  const title = useTextParam('title') || '图片预览';
  if (url) return <PictureViewer key={url} url={url} title={title} />;
  return (
    <Screen title={title}>
      <EmptyState icon="image-outline" title="无可预览的图片链接" />
    </Screen>
  );
}

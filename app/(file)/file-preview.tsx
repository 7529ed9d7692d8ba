import { type Href, Redirect } from 'expo-router';
import { FilePreview } from '@/components/document/FilePreview';
import { EmptyState, Screen } from '@/components/ui';
import { formatOf, resolvedFormatKey } from '@/lib/library/formats';
import { useTextParam } from '@/lib/route-params';
import { webAddress } from '@/lib/web-address';

/** These have viewers of their own. */
const ELSEWHERE = ['pdf', 'image', 'knowledge_image'];

export default function FilePreviewPage() {
  const url = webAddress(useTextParam('url'));
  const title = useTextParam('title');
  const sourceId = useTextParam('sourceId') || undefined;
  const named = useTextParam('format');
  const known = resolvedFormatKey({ content_format: named, file_url: url });
  const format = known === 'other' && !named ? '' : known;
  if (url && ELSEWHERE.includes(format)) {
    const pathname = formatOf(format).viewer.path;
    return <Redirect href={{ pathname, params: { url, title, sourceId } } as Href} />;
  }
  return (
    <Screen title={title || '文件预览'} subtitle={format || 'file'}>
      {url ? (
        <FilePreview url={url} title={title} format={format} />
      ) : (
        <EmptyState icon="document-outline" title="无可预览文件链接" />
      )}
    </Screen>
  );
}

import { type Href, Redirect } from 'expo-router';
import { FilePreview } from '@/components/document/FilePreview';
import { EmptyState, Screen } from '@/components/ui';
import { formatOf, resolvedFormatKey } from '@/lib/library/formats';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { webAddress } from '@/lib/web-address';

export default function FilePreviewPage() {
  const url = webAddress(useTextParam('url'));
  const title = useTextParam('title');
  const sourceId = useIdParam('sourceId');
  const named = useTextParam('format');
  const known = resolvedFormatKey({ content_format: named, file_url: url });
  const format = known === 'other' && !named ? '' : known;
  const { path, takes } = formatOf(format).viewer;
  // Pictures and documents have viewers of their own, which take an address as well.
  if (url && path !== '/file-preview' && (takes === 'url' || takes === 'sourceId'))
    return (
      <Redirect href={{ pathname: path, params: { url, title, sourceId: sourceId ?? undefined } } as Href} />
    );
  return (
    <Screen title={title || '文件预览'} subtitle={format || 'file'}>
      {url ? (
        <FilePreview url={url} title={title} format={format} contentId={sourceId} />
      ) : (
        <EmptyState icon="document-outline" title="无可预览文件链接" />
      )}
    </Screen>
  );
}

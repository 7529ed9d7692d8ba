import { StyleSheet, View } from 'react-native';
import { Button, EmptyState, Loaded, LongText, later } from '@/components/ui';
import { downloadToCache, fetchAddress } from '@/lib/api/download';
import { loadable } from '@/lib/api/loadable';
import { runDownloadAndShare } from '@/lib/downloads';
import { fileNameFor } from '@/lib/file-names';
import { useLoad } from '@/lib/load';
import { showsFile } from '@/lib/platform/shows-file';
import { MONOSPACE } from '@/lib/theme/monospace';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

const WebPage = later(() => import('@/lib/platform/web-page'));

const TEXTS = ['txt', 'json', 'markdown', 'html', 'csv'];

type File = { url: string; title: string; format: string };

/** A file without a viewer of its own: its text, what a web page makes of it, or a way to keep it. */
export function FilePreview(file: File) {
  const { tint } = usePalette();
  if (TEXTS.includes(file.format)) return <FileText {...file} />;
  return showsFile(file.format) ? <WebPage url={file.url} color={tint} /> : <FileOffer {...file} />;
}

type TextFile = Pick<File, 'url' | 'format'>;

const readText = loadable('text of a file', async ({ url, format }: TextFile, signal: AbortSignal) => {
  const answer = await fetchAddress(url, signal).catch((error: Error) => {
    throw new Error(`文本加载失败：${error.message}`);
  });
  const text = await answer.text();
  return format === 'json' ? indented(text) : text;
});

function indented(json: string) {
  try {
    return JSON.stringify(JSON.parse(json), null, 2);
  } catch {
    return json;
  }
}

function FileText({ url, format }: TextFile) {
  const load = useLoad(readText, { url, format });
  return (
    <Loaded load={load}>
      {(text) => (
        <LongText textStyle={styles.text} contentContainerStyle={styles.page}>
          {text || '(空文件)'}
        </LongText>
      )}
    </Loaded>
  );
}

/** Office files and archives, where the platform shows none. */
function FileOffer({ url, title }: File) {
  const { busy, run } = useBusy(() =>
    runDownloadAndShare(() => downloadToCache(url, fileNameFor(title, url))),
  );
  return (
    <View>
      <EmptyState icon="document-outline" title="此文件无法直接预览" description="下载后可用其他应用打开" />
      <Button title="下载文件" icon="download-outline" busy={busy} onPress={run} style={styles.download} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { padding: 14 },
  text: { fontFamily: MONOSPACE, fontSize: 13, lineHeight: 20 },
  download: { alignSelf: 'center' },
});

/*
 * Chooses by format how a file is shown, in a fixed order: text first, then media, then a web
 * page, and last an offer to download. Text is fetched and read here through a loader, while the
 * player and the web page are given the address itself. The download offer also loads the content
 * record, if there is an id to ask with, and shows the text it holds under the download button.
 */
import { StyleSheet, View } from 'react-native';
import { Player } from '@/components/media/Player';
import { Button, EmptyState, Icon, Loaded, LongText, later, Spinner } from '@/components/ui';
import { downloadToCache, fetchAddress } from '@/lib/api/download';
import { loadable } from '@/lib/api/loadable';
import { studyApi } from '@/lib/api/study';
import { runDownloadAndShare } from '@/lib/downloads';
import { fileNameFor } from '@/lib/file-names';
import { formatOf, isMedia, isText } from '@/lib/library/formats';
import { isAwaited, useLoad } from '@/lib/load';
import { DRAWS_OFFICE_FILES } from '@/lib/platform/draws-office-files';
import { MONOSPACE } from '@/lib/theme/faces';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

const WebPage = later(() => import('@/components/media/WebPage'));

type File = { url: string; title: string; format: string; contentId: number | null };

/** A file without a viewer of its own: its text, its sound, what a web page makes of it, or a way to keep it. */
export function FilePreview(file: File) {
  const { tint, cardBackground, mutedIcon } = usePalette();
  const { url, format } = file;
  if (isText(format)) return <FileText {...file} />;
  if (isMedia(format))
    return (
      <View style={[styles.player, { backgroundColor: cardBackground }]}>
        {/* Behind what plays: a sound has no picture of its own. */}
        <Icon name={formatOf(format).glyph} size={56} color={mutedIcon} />
        <Player source={url} />
      </View>
    );
  const { holds } = formatOf(format);
  // Office files go to the web page only where the platform draws them. Other kinds go there
  // unless they are archives or their format is 'other', so an archive ends at FileOffer on every
  // platform.
  const isDrawn = holds === 'office' ? DRAWS_OFFICE_FILES : holds !== 'archive' && format !== 'other';
  return isDrawn ? <WebPage url={url} color={tint} /> : <FileOffer {...file} />;
}

type TextFile = Pick<File, 'url' | 'format'>;

const readText = loadable('text of a file', async ({ url, format }: TextFile, signal: AbortSignal) => {
  // Only a failed fetch gets this prefix; an error while the body is read below passes on as it
  // is.
  const answer = await fetchAddress(url, signal).catch((error: Error) => {
    throw new Error(`文本加载失败：${error.message}`);
  });
  const text = await answer.text();
  return format === 'json' ? indented(text) : text;
});

/**
 * Text that can't be parsed comes back unchanged, so a broken file can still be read. {"a":1}
 * becomes three lines, the middle one indented by two spaces.
 */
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

/** Office files and archives, where the platform shows none: what they say, and a way to keep them. */
function FileOffer({ url, title, contentId }: File) {
  // A null contentId leaves nothing to ask with. The spinner below tests contentId too, so that
  // such a file isn't kept waiting for a record.
  const content = useLoad(studyApi.getContent, contentId && { content_id: contentId });
  const { busy, run } = useBusy(() =>
    runDownloadAndShare(() => downloadToCache(url, fileNameFor(title, url))),
  );
  // Shared by both outcomes below: it heads the text, or stands under the notice that there is no
  // preview.
  const keep = (
    <Button title="下载文件" icon="download-outline" busy={busy} onPress={run} style={styles.download} />
  );
  // Data may be missing, as after a failure. The empty object then leaves both fields undefined,
  // which ends at the plain offer with its general description.
  const { text_content, unreadable } = content.data ?? {};
  if (contentId && isAwaited(content)) return <Spinner size="large" />;
  if (text_content)
    return (
      <LongText isMarkdown head={keep} contentContainerStyle={styles.page}>
        {text_content}
      </LongText>
    );
  return (
    <View>
      <EmptyState
        icon="document-outline"
        title="此文件无法直接预览"
        description={unreadable || '下载后可用其他应用打开'}
      />
      {keep}
    </View>
  );
}

const styles = StyleSheet.create({
  player: {
    aspectRatio: 16 / 9,
    margin: 14,
    borderRadius: 18,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  page: { padding: 14 },
  text: { fontFamily: MONOSPACE, fontSize: 13, lineHeight: 20 },
  download: { alignSelf: 'center', marginBottom: 14 },
});

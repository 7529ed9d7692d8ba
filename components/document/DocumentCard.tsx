/*
 * Shows a document's cover, title and facts, a row of small actions, and the AI section. It has to
 * work with three sources that arrive at different times: what the route gave (title, url,
 * thumbnail), the content record, and the waiting flag while that record is on its way. Each value
 * prefers one source and falls back to the next. The actions share one button component, which
 * runs its handler through useBusy, so a handler should return its promise.
 */
import { Image, StyleSheet, View } from 'react-native';
import { Card, Icon, type IconName, NOTHING_YET, Spinner, Tap, ThemedText } from '@/components/ui';
import type { ContentItem } from '@/lib/api/library';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { formatFileSize } from '@/lib/file-names';
import { useSharePdf } from '@/lib/library/use-share-pdf';
import { openPath } from '@/lib/navigation';
import { copyText } from '@/lib/platform/copy';
import { alert, alertError } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { usePatience } from '@/lib/use-patience';
import { AiActions } from './AiActions';

type Props = {
  /** Null when it couldn't be read: then all that is known is how it was opened. */
  content: ContentItem | null;
  title: string;
  /** What is known of it is still on its way. */
  isWaiting: boolean;
  url: string;
  thumbnailUrl: string;
  onRead: () => void;
};

/** What the document is, what can be done with it, and what can be made of it. */
export function DocumentCard({ content, title, isWaiting, url, thumbnailUrl, onRead }: Props) {
  // Without a record, or without page images, this is an empty array, so the count and the first
  // page below need no further checks.
  const pages = content?.pages_images ?? [];
  // The address given by the route goes before the one in the record. It is an empty string when
  // neither has one, and the export button and copyLink both test for that.
  const address = url || content?.file_url || '';
  const share = useSharePdf(address, title);
  // Unknown facts are empty strings, which are filtered out before joining, so no stray dot
  // appears. With 12 pages and no size the line reads 12页; with nothing known it shows
  // NOTHING_YET.
  const facts = [pages.length ? `${pages.length}页` : '', formatFileSize(content?.file_size)];
  const uploaded = `上传的PDF文档${pages.length ? `，共${pages.length}页` : ''}`;
  // The record's own description wins. Only a record of source type pdf gets the made-up sentence,
  // such as 上传的PDF文档，共12页 for 12 pages; for others it stays empty, and the line is left out once
  // waiting is over.
  const description = content?.description || (content?.source_type === 'pdf' ? uploaded : '');
  // Reading and copying are offered from the start. Export holds its place, disabled, while an
  // address may still come, and goes away if waiting ends without one. Sharing and the AI section
  // need the record itself, the former for its id.
  return (
    <Card style={styles.card}>
      <View style={styles.top}>
        <Cover uri={thumbnailUrl || pages[0]} title={title} />
        <View style={styles.words}>
          <ThemedText role="heading" numberOfLines={2} style={styles.title}>
            {title}
          </ThemedText>
          <ThemedText type="hint">{facts.filter(Boolean).join(' · ') || NOTHING_YET}</ThemedText>
          <View style={styles.actions}>
            <Action label="查看原文" icon="reader-outline" color="#2563EB" onPress={onRead} />
            <Action label="复制链接" icon="link-outline" color="#7C3AED" onPress={() => copyLink(address)} />
            {address || isWaiting ? (
              <Action
                label="导出 PDF"
                icon="cloud-upload-outline"
                color="#4f46e5"
                disabled={!address}
                onPress={share}
              />
            ) : null}
            {content ? (
              <Action
                label="转发好友"
                icon="share-social-outline"
                color="#2563EB"
                onPress={() => sharePoster(content.id, title)}
              />
            ) : null}
          </View>
        </View>
      </View>
      {description || isWaiting ? (
        <ThemedText style={styles.description}>{description || NOTHING_YET}</ThemedText>
      ) : null}
      {content && !IS_ANDROID_TEMP ? <AiActions content={content} title={title} /> : null}
    </Card>
  );
}

/** The first page, or the picture that the document came with. */
function Cover({ uri, title }: { uri?: string; title: string }) {
  const { softBackground, mutedIcon, border } = usePalette();
  // The image is mounted under this key, so a new key makes React mount it afresh and load the
  // same address again.
  const { key, onError } = usePatience();
  const frame = [styles.cover, { backgroundColor: softBackground, borderColor: border }];
  // Has no press target, as there is no picture to open.
  if (!uri)
    return (
      <View style={frame}>
        <Icon name="document-text-outline" size={36} color={mutedIcon} />
      </View>
    );
  return (
    <Tap label="查看封面" onPress={() => openPath('/image/image-preview', { url: uri, title })} style={frame}>
      <Image key={key} source={{ uri }} resizeMode="cover" onError={onError} style={styles.picture} />
    </Tap>
  );
}

/**
 * The failure is dealt with here, so the promise handed to the button resolves either way and the
 * button comes out of its busy state without an unhandled rejection.
 */
const sharePoster = (targetId: number, title: string) =>
  shareWithMiniprogramQr({ kind: 'pdf', targetId, sourceTag: 'app-share-pdf', title }).catch((error) =>
    alertError('分享失败', error, '生成分享码失败'),
  );

/**
 * The button is there even while no address is known, so an empty one is answered with a message
 * instead of being copied. Success is announced only if copyText reports it.
 */
async function copyLink(address: string) {
  if (!address) return alert('提示', '暂无下载链接');
  const copied = await copyText(address);
  if (copied) alert('已复制', '下载链接已复制到剪贴板');
  else alert('复制失败', '无法复制链接');
}

type ActionProps = {
  label: string;
  icon: IconName;
  color: string;
  disabled?: boolean;
  /**
   * May return a promise; unknown lets plain and async handlers both fit.
   */
  onPress: () => unknown;
};

/** A small button that stands still until what it began is done. */
function Action({ label, icon, color: light, disabled, onPress }: ActionProps) {
  // The background is made by adding two hex digits of alpha to this colour: #2563EB becomes
  // #2563EB14, about 8% opaque (20 of 255). The colour must therefore be in the six-digit hex
  // form; a name or an rgb() value would give an invalid colour.
  const color = useThemeColor({ light }, 'tint');
  // The press goes to run and not to onPress directly, since busy, which swaps the icon for a
  // spinner and dims the button, follows only what is started through run.
  const { busy, run } = useBusy(onPress);
  return (
    <Tap
      label={label}
      onPress={run}
      disabled={disabled}
      busy={busy}
      style={[styles.action, { backgroundColor: `${color}14` }, busy && styles.busy]}
    >
      {busy ? <Spinner color={color} /> : <Icon name={icon} size={18} color={color} />}
    </Tap>
  );
}

/**
 * The cover clips its overflow so that the picture, which fills the frame, gets the rounded
 * corners too.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 16, padding: 16, gap: 14 },
  top: { flexDirection: 'row', gap: 14 },
  cover: {
    width: 90,
    height: 120,
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: '100%', height: '100%' },
  words: { flex: 1, gap: 6 },
  title: { fontSize: 17, lineHeight: 24, fontWeight: '600' },
  actions: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end', alignItems: 'flex-end', gap: 8 },
  // On small phones the four of them are a little narrower.
  action: {
    flexShrink: 1,
    width: 40,
    height: 40,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  busy: { opacity: 0.55 },
  description: { fontSize: 14, lineHeight: 21 },
});

/*
 * Shows one announcement from an episode. The whole episode is loaded and the entry is found in it
 * by id, then its text is split once into digest, body and official link. The head takes the
 * title, link and digest, and the long Markdown body scrolls beneath it.
 */
import { StyleSheet, View } from 'react-native';
import {
  Card,
  Icon,
  Loaded,
  LongText,
  MarkdownText,
  Missing,
  Screen,
  Tap,
  ThemedText,
} from '@/components/ui';
import { type ChannelEntry, channelsApi } from '@/lib/api/channels';
import { OFFICIAL_LINK_SKIP_HOST } from '@/lib/build';
import { type EntryBodyParts, splitBody } from '@/lib/channels/announcements';
import { useLoad } from '@/lib/load';
import { backTo, openOutside } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { channelAt } from './EpisodePage';

type Props = { channelId: number; batchId: number; itemId: number };

/** A whole announcement: in short, in full, and the way to the official page. */
export function EntryReader({ channelId, batchId, itemId }: Props) {
  const load = useLoad(channelsApi.getEpisode, { channel_id: channelId, batch_id: batchId });
  return (
    <Screen title="公告详情" onBack={backTo(channelAt(channelId))}>
      <Loaded whole load={load}>
        {(episode) => {
          // The entry's id goes through Number, so 7 and "7" both match an itemId of 7. An absent
          // episode or list yields undefined and ends in the notice instead of a crash.
          const entry = episode?.entries?.find(({ id }) => Number(id) === itemId);
          return entry ? <Announcement entry={entry} /> : <Missing title="条目不存在或已删除" />;
        }}
      </Loaded>
    </Screen>
  );
}

function Announcement({ entry }: { entry: ChannelEntry }) {
  // Body and head read the same parts. When the body is empty the page prints a fallback sentence,
  // and the head, which tests the body itself, drops its label.
  const parts = splitBody(entry.text_content);
  return (
    <LongText
      isMarkdown
      contentContainerStyle={styles.page}
      head={<Head title={entry.title || '公告'} parts={parts} />}
    >
      {parts.body || '未抓到该公告的正文。'}
    </LongText>
  );
}

function Head({ title, parts }: { title: string; parts: EntryBodyParts }) {
  const { digest, body, officialUrl, officialLabel } = parts;
  const { accentText, softBackground } = usePalette();
  // Every string includes the empty one, so without the first test an unset host would match each
  // link. The match is on any part of the address, not just its host.
  const isSkipped = OFFICIAL_LINK_SKIP_HOST !== '' && officialUrl.includes(OFFICIAL_LINK_SKIP_HOST);
  // For a skipped address the left side is true and openOutside isn't called, though the link
  // stays on screen.
  const open = () =>
    isSkipped || openOutside(officialUrl, { title: '无法打开', message: '链接无效或被拦截' });
  return (
    <View style={styles.head}>
      <ThemedText type="title">{title}</ThemedText>
      {officialUrl ? (
        <Tap role="link" onPress={open} style={[styles.official, { backgroundColor: softBackground }]}>
          <Icon name="open-outline" size={14} color={accentText} />
          <ThemedText type="link" numberOfLines={1} style={styles.link}>
            查看{officialLabel || '官方原文'}（含岗位+附件）
          </ThemedText>
        </Tap>
      ) : null}
      {digest ? (
        <Card style={styles.digest}>
          <MarkdownText>{digest}</MarkdownText>
        </Card>
      ) : null}
      {body ? (
        <ThemedText type="hint" style={styles.label}>
          公告正文
        </ThemedText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { padding: 16, paddingBottom: 96 },
  head: { gap: 12, paddingBottom: 8 },
  official: {
    maxWidth: '100%',
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 34,
    borderRadius: 17,
    paddingHorizontal: 12,
  },
  link: { flexShrink: 1, fontSize: 13 },
  digest: { padding: 14 },
  label: { marginTop: 4, fontWeight: '600' },
});

/*
 * Shows an episode as a card in its channel's list and chooses where a press leads. An episode
 * tied to a lesson node opens that lesson, while a material folder or one without a node opens the
 * episode page. The draft test and the look of the draft badge are kept here and shared with that
 * page, so both mark a draft alike.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, Pill, Tap, ThemedText } from '@/components/ui';
import type { Channel, ChannelEpisode } from '@/lib/api/channels';
import { episodeDate, episodeTitle, formatEntryPreview } from '@/lib/channels/texts';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';

const AMBER = '#f59e0b';
export const isDraft = ({ batch }: ChannelEpisode) => batch.batch_status === 'draft';
/**
 * The fill is the amber with two hex digits of opacity added: 22 is 34 of 255, about 13 percent.
 * The constant type keeps the icon's name a literal, so the object can be spread into a Pill.
 */
export const DRAFT = {
  label: '草稿',
  icon: 'document-outline',
  color: '#b45309',
  fill: `${AMBER}22`,
} as const;

/** An episode among those of its channel. One that a lesson carries opens as that lesson. */
export function EpisodeCard({ channel, episode }: { channel: Channel; episode: ChannelEpisode }) {
  const { batch, entries } = episode;
  const { cardBackground, border, mutedIcon, accentText, softBackground } = usePalette();
  const title = episodeTitle(batch);
  const preview = formatEntryPreview(entries);
  const isMaterial = batch.presentation_mode === 'material_folder';
  // A material folder drops its node even if it has one, and so opens as an episode.
  const node = isMaterial ? null : batch.primary_node_id;
  // Null and zero both fail the test. Node 42 on a course episode opens lesson 42; the same node
  // on a material folder opens the batch by its own id.
  const open = () =>
    node && node > 0
      ? openPath('/course/node/[id]', { id: node, courseTitle: channel.title, source: 'channel' })
      : openPath('/channel/[id]/episode/[batchId]', { id: channel.id, batchId: batch.id });
  // The draft style comes last in the list so that its dashed amber border and fill win over the
  // palette's. In the foot, a draft with no entries counts zero, whereas a published one says that
  // its content was deleted.
  return (
    <Tap
      label={`查看：${title}`}
      onPress={open}
      style={[
        styles.card,
        { backgroundColor: cardBackground, borderColor: border },
        isDraft(episode) && styles.draft,
      ]}
    >
      <View style={styles.row}>
        <Icon name="calendar-outline" size={13} color={mutedIcon} />
        <ThemedText type="hint" numberOfLines={1} style={styles.date}>
          {episodeDate(batch) || '未发布 · 草稿'}
        </ThemedText>
        <Pill
          icon={isMaterial ? 'folder-outline' : 'book-outline'}
          label={isMaterial ? '资料分享' : '课程'}
          color={accentText}
          fill={softBackground}
        />
        {isDraft(episode) ? <Pill {...DRAFT} /> : null}
      </View>
      <View style={styles.row}>
        <ThemedText numberOfLines={2} style={styles.title}>
          {title}
        </ThemedText>
        <Icon name="chevron-forward" size={18} color={mutedIcon} />
      </View>
      {batch.note ? (
        <ThemedText type="hint" numberOfLines={3}>
          {batch.note}
        </ThemedText>
      ) : null}
      {preview ? (
        <ThemedText type="hint" numberOfLines={2}>
          含：{preview}
        </ThemedText>
      ) : null}
      <ThemedText type="link" style={styles.foot}>
        {entries.length || isDraft(episode) ? `${entries.length} 个内容 · 点按查看` : '内容已被创建者删除'}
      </ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: 7,
    marginHorizontal: 16,
    marginBottom: 10,
    borderRadius: 14,
    borderWidth: 1,
    padding: 14,
  },
  draft: { borderStyle: 'dashed', borderColor: AMBER, backgroundColor: `${AMBER}14` },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  date: { flex: 1, fontSize: 12 },
  title: { flex: 1, fontSize: 16, lineHeight: 22, fontWeight: '600' },
  foot: { fontSize: 12 },
});

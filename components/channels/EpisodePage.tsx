/*
 * Shows one episode with its badges, its entries and, for those who may change it, the actions on
 * it. The episode and its channel are loaded separately, and the channel serves only to tell
 * whether the reader owns it. Publishing puts the server's answer in place of the loaded episode,
 * so the page turns from draft to published without another load. Deleting leads back to the
 * channel, and both refresh the list of episodes. The route builders for a channel and an episode
 * live here too, for the other screens to use.
 */
import { useNavigation } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Icon, Loaded, Missing, Pill, Screen, ThemedText, usePullToRefresh } from '@/components/ui';
import { type ChannelEntry, type ChannelEpisode, channelsApi } from '@/lib/api/channels';
import { openEntry } from '@/lib/channels/entries';
import { formatFormatLabel } from '@/lib/channels/material';
import { episodeDate, episodeTitle } from '@/lib/channels/texts';
import { reloadShown, useLoad } from '@/lib/load';
import { backTo, leaveFor, openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { useRemoving } from '@/lib/use-removing';
import { EntryRow } from './EntryRow';
import { DRAFT, isDraft } from './EpisodeCard';

type Props = { channelId: number; batchId: number };

/** What came out together, each thing a press away. Its owner brings a draft out, and changes or takes back either. */
export function EpisodePage({ channelId, batchId }: Props) {
  // The same pair of ids loads the episode and is handed on to publish or delete it.
  const place = { channel_id: channelId, batch_id: batchId };
  const load = useLoad(channelsApi.getEpisode, place);
  // Neither the loading nor a failure of this is shown. Until it answers, the page merely lacks
  // the actions on a published episode.
  const { data: channel } = useLoad(channelsApi.get, { channel_id: channelId });
  const refreshControl = usePullToRefresh(load.reload);
  // A draft shows its actions at once, without waiting for the channel. A published episode shows
  // them only when is_owner is true.
  return (
    <Screen title="期次详情" onBack={backTo(channelAt(channelId))}>
      <Loaded whole load={load}>
        {(episode) =>
          episode ? (
            <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
              <Head episode={episode} />
              {isDraft(episode) || channel?.is_owner ? (
                <OwnerActions
                  place={place}
                  isDraft={isDraft(episode)}
                  onPublished={(published) => load.change(() => published)}
                />
              ) : null}
              <Entries episode={episode} channelId={channelId} />
            </ScrollView>
          ) : (
            <Missing title="期次不存在" />
          )
        }
      </Loaded>
    </Screen>
  );
}

/**
 * Route params are text, so ids are turned into strings: channelAt(5) gives the channel route with
 * id "5". It is an address to go to or back to, and doesn't navigate by itself.
 */
export const channelAt = (id: number) => ({ pathname: '/channel/[id]' as const, params: { id: String(id) } });
export const episodeAt = (id: number, batchId: number) => ({
  pathname: '/channel/[id]/episode/[batchId]' as const,
  params: { id: String(id), batchId: String(batchId) },
});

/**
 * A draft gets the badge shared with its card, anything else the published one. The badges for
 * format and number are left out when the batch lacks them, and a number of zero counts as
 * lacking.
 */
function Head({ episode }: { episode: ChannelEpisode }) {
  const { batch } = episode;
  const { accentText, softBackground, mutedIcon } = usePalette();
  const quiet = { color: mutedIcon, fill: softBackground };
  const format = batch.episode_format?.toLowerCase();
  return (
    <>
      <View style={styles.badges}>
        {isDraft(episode) ? (
          <Pill {...DRAFT} />
        ) : (
          <Pill icon="checkmark-circle" label="已发布" color={accentText} fill={softBackground} />
        )}
        {format ? <Pill label={formatFormatLabel(format)} {...quiet} /> : null}
        {batch.seq_no ? <Pill label={`第 ${batch.seq_no} 期`} {...quiet} /> : null}
      </View>
      <ThemedText type="title">{episodeTitle(batch)}</ThemedText>
      <View style={styles.date}>
        <Icon name="calendar-outline" size={14} color={mutedIcon} />
        <ThemedText type="hint">{episodeDate(batch)}</ThemedText>
      </View>
      {batch.note ? <ThemedText style={styles.note}>{batch.note}</ThemedText> : null}
    </>
  );
}

type ActionProps = {
  place: { channel_id: number; batch_id: number };
  /**
   * Inside OwnerActions this boolean hides the imported function of the same name, so it is read
   * there and not called.
   */
  isDraft: boolean;
  onPublished: (episode: ChannelEpisode) => void;
};

function OwnerActions({ place, isDraft, onPublished }: ActionProps) {
  const navigation = useNavigation();
  const publishing = useBusy(
    async () => {
      // The page is updated only with what the finished request returned. If it fails, neither
      // this nor the reload happens and the episode still shows as a draft.
      onPublished(await channelsApi.publishEpisode(place));
      reloadShown(channelsApi.listEpisodes);
    },
    { failed: '发布失败' },
  );
  const removal = {
    title: '删除该期？',
    message: '删除后无法恢复，原有条目仍保留在课程中。',
    remove: () => channelsApi.deleteEpisode(place),
  };
  // The list is refreshed wherever the reader is by now, since it would still hold the deleted
  // episode. Going to the channel is only for someone still on this page.
  const removing = useRemoving(removal, () => {
    reloadShown(channelsApi.listEpisodes);
    if (navigation.isFocused()) leaveFor(channelAt(place.channel_id));
  });
  // One flag for both requests: while either runs, the draft can't be published, changed or
  // deleted by another press.
  const busy = publishing.busy || removing.busy;
  const edit = () =>
    openPath('/channel/[id]/episode/edit', { id: place.channel_id, batchId: place.batch_id });
  return (
    <View style={styles.actions}>
      {isDraft ? (
        <Button
          icon="paper-plane-outline"
          title="发布本期"
          busy={busy}
          onPress={publishing.run}
          style={styles.publish}
        />
      ) : null}
      <Button kind="soft" icon="create-outline" title="修改" disabled={busy} onPress={edit} />
      <Button kind="soft" icon="trash-outline" title="删除" disabled={busy} onPress={removing.run} />
    </View>
  );
}

function Entries({ episode: { batch, entries }, channelId }: { episode: ChannelEpisode; channelId: number }) {
  const navigation = useNavigation();
  // Changes the wording alone, between materials counted in 份 and contents counted in 条. The rows
  // are the same.
  const isMaterial = batch.presentation_mode === 'material_folder';
  // Hands openEntry the entry with its surroundings: channel, batch, title and lesson node. The
  // focus test is passed as a function and not as its result, so it can be asked later, after any
  // waiting, and still give the answer of that moment.
  const open = (entry: ChannelEntry) =>
    openEntry(entry, {
      channelId,
      batchId: batch.id,
      title: episodeTitle(batch),
      nodeId: batch.primary_node_id,
      isThere: navigation.isFocused,
    });
  // Entries keep the order in which the server sent them. With none, the heading still shows a
  // count of 0 above the notice.
  return (
    <>
      <View style={styles.section}>
        <ThemedText type="heading">{isMaterial ? '本期资料' : '本期内容'}</ThemedText>
        <ThemedText type="hint">
          共 {entries.length} {isMaterial ? '份' : '条'}
        </ThemedText>
      </View>
      {entries.map((entry) => (
        <EntryRow key={entry.id} entry={entry} onOpen={() => open(entry)} />
      ))}
      {entries.length ? null : (
        <ThemedText type="hint" style={styles.empty}>
          本期暂无内容
        </ThemedText>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, padding: 16, paddingBottom: 32 },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  date: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  note: { fontSize: 14, lineHeight: 22 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 4 },
  publish: { flexGrow: 1 },
  section: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center', marginTop: 10 },
  empty: { paddingVertical: 32, textAlign: 'center' },
});

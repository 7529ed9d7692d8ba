/*
 * Shows one channel as a single scrolling list: its header and filters on top, its episodes below.
 * The channel is loaded first, and the episode list is mounted only with a loaded channel in hand.
 * Drafts and chosen filters are state of that list and part of its request, so changing them asks
 * for other episodes. Subscribing and fetching both change data on the server, so each ends by
 * reloading what is on show and stays busy until that is done.
 */
import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import {
  Button,
  EmptyState,
  FloatingButton,
  Icon,
  Loaded,
  Screen,
  Settled,
  Spinner,
  Tap,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { type Channel, type ChannelFilterValues, channelsApi } from '@/lib/api/channels';
import { inEpisodeOrder, isFeed } from '@/lib/channels/texts';
import { beside, isWithdrawn, type Load, reloadShown, useCursorPages, useLoad } from '@/lib/load';
import { backTo, goBack, openPath, openSignIn } from '@/lib/navigation';
import { useIsGuest } from '@/lib/person';
import { alert, confirm } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';
import { tracker } from '@/lib/tracking/tracker';
import { useBusy } from '@/lib/use-busy';
import { ChannelHeader } from './ChannelHeader';
import { EpisodeCard } from './EpisodeCard';
import { ChannelFilterBar, useChannelFilters } from './FilterBar';
import { SourcePool } from './SourcePool';

/** A channel: what it is, what has come out in it, and for its owner how it is filled. */
export function ChannelPage({ id }: { id: number }) {
  // The same load serves the title, the body and the failure view. Its reload is handed down so
  // that the episode list can refresh the channel too.
  const channel = useLoad(channelsApi.get, { channel_id: id });
  return (
    <Screen title={channel.data?.title || '频道'} onBack={backTo('/(tabs)/explore')}>
      <Loaded load={channel} failed={(message) => <NotToBeSeen load={channel} message={message} />}>
        {(shown) => <Episodes channel={shown} reload={channel.reload} />}
      </Loaded>
    </Screen>
  );
}

/**
 * Needs just the error and the reload of a load, so both the channel's load and the episode pages
 * fit.
 */
type NotSeen = { load: Pick<Load<unknown>, 'error' | 'reload'>; message: string; onFollow?: () => void };

function NotToBeSeen({ load, message, onFollow }: NotSeen) {
  const isGuest = useIsGuest();
  // The order matters: a way to subscribe comes before all else, then signing in for a guest, then
  // going back when the content is withdrawn. Trying again is offered last, for the failures where
  // it may help.
  const way = onFollow
    ? { ctaLabel: '订阅频道', onCtaPress: onFollow }
    : isGuest
      ? { ctaLabel: '去登录', onCtaPress: openSignIn }
      : isWithdrawn(load.error)
        ? { ctaLabel: '返回', onCtaPress: goBack }
        : { ctaLabel: '重试', onCtaPress: load.reload };
  return <EmptyState icon="lock-closed-outline" title="暂时无法查看期次" description={message} {...way} />;
}

/**
 * Everything sits in the list's header, body and footer, so it scrolls as one. With no episodes to
 * show, data means "nothing yet", an error gives the failure view, and neither means still
 * loading. That failure view offers to subscribe only for a withdrawn error, and only to somebody
 * who neither owns nor follows the channel.
 */
function Episodes({ channel, reload }: { channel: Channel; reload: () => Promise<unknown> }) {
  const { id, is_owner, is_subscribed, sources = [] } = channel;
  const [withDrafts, setWithDrafts] = useState(false);
  const [filters, setFilters] = useState<ChannelFilterValues>({});
  // Becomes true only for an owner who has switched drafts on. In every other case it is undefined
  // and not false.
  const include_drafts = (is_owner && withDrafts) || undefined;
  const wanted = { channel_id: id, limit: 20, include_drafts, filters };
  const pages = useCursorPages(channelsApi.listEpisodes, wanted, { keep: true });
  // The channel and its episodes are refreshed together, because the header shows facts, such as
  // the episode count, that change with the list.
  const reloadAll = () => Promise.all([reload(), pages.reload()]);
  const refreshControl = usePullToRefresh(reloadAll);
  const filterable = useChannelFilters(id);
  // A channel may offer its filters to subscribers only.
  const following = useFollowing(channel, () =>
    Promise.all([reloadAll(), filterable.counted.reload(), filterable.schema.reload()]),
  );
  // Fetching needs all three: ownership, a channel that is a feed, and at least one source. The
  // source pool appears under the same condition as the button.
  const canFetch = is_owner && isFeed(channel) && sources.length > 0;
  // The episodes stand below the filters: both show at the same time, so that nothing jumps.
  const { data, error } = beside(pages, filterable.counted, filterable.schema);
  // Puts all the pages loaded so far in order together. Until data arrives the list is empty,
  // which brings up the empty component.
  const shown = inEpisodeOrder(data ?? []);
  return (
    <>
      <FlatList
        data={shown}
        keyExtractor={({ batch }) => String(batch.id)}
        renderItem={({ item }) => <EpisodeCard channel={channel} episode={item} />}
        refreshControl={refreshControl}
        ListHeaderComponent={
          <>
            <ChannelHeader channel={channel}>
              {is_owner ? null : (
                <Settled style={null} shows={is_subscribed}>
                  <Button
                    kind={is_subscribed ? 'soft' : 'main'}
                    icon={is_subscribed ? 'checkmark' : 'add'}
                    title={is_subscribed ? '已订阅' : '订阅'}
                    busy={following.busy}
                    onPress={following.run}
                  />
                </Settled>
              )}
              {canFetch ? <FetchNow id={id} onFetched={reloadAll} /> : null}
            </ChannelHeader>
            {canFetch ? <SourcePool channelId={id} /> : null}
            <ChannelFilterBar channelId={id} filters={filterable} chosen={filters} onChange={setFilters} />
          </>
        }
        ListEmptyComponent={
          data ? (
            <ThemedText type="hint" style={styles.line}>
              暂无更新
            </ThemedText>
          ) : error ? (
            <NotToBeSeen
              load={pages}
              message={error.message || '暂时无法查看本频道期次'}
              onFollow={is_owner || is_subscribed || !isWithdrawn(error) ? undefined : following.run}
            />
          ) : (
            <Spinner size="large" style={styles.line} />
          )
        }
        ListFooterComponent={shown.length ? <Foot pages={pages} /> : null}
        contentContainerStyle={styles.list}
      />
      {is_owner ? <DraftSwitch on={withDrafts} onChange={setWithDrafts} isAbove={!isFeed(channel)} /> : null}
      {is_owner && !isFeed(channel) ? (
        <FloatingButton
          icon="add"
          label="发布新一期"
          onPress={() => openPath('/channel/[id]/episode/new', { id })}
        />
      ) : null}
    </>
  );
}

function Foot({
  pages,
}: {
  /**
   * Takes its type from the hook itself, so a change in what the hook returns shows up here as a
   * type error.
   */
  pages: Pick<ReturnType<typeof useCursorPages>, 'hasMore' | 'more' | 'loadingMore' | 'moreFailed'>;
}) {
  // A failed page leaves hasMore in charge: the message stands above the same button, and pressing
  // that again is the retry.
  const { hasMore, more, loadingMore, moreFailed } = pages;
  return hasMore ? (
    <View style={styles.more}>
      {moreFailed ? <ThemedText type="hint">没有加载出来，请再试一次</ThemedText> : null}
      <Button small kind="soft" title="加载更多" busy={loadingMore} onPress={more} />
    </View>
  ) : (
    <ThemedText type="hint" style={styles.end}>
      — 已显示全部 —
    </ThemedText>
  );
}

const ONLY_FOLLOWERS = '这个频道已转为私密。取消后你就看不到它，也不能再订阅。';

/** Subscribes, or ends that. It stays busy until the channel is loaded anew. */
function useFollowing(channel: Channel, reload: () => Promise<unknown>) {
  const { id, title, is_subscribed, is_public } = channel;
  // The title of a failure is picked by the state before the press: a subscribed viewer was trying
  // to unsubscribe, and the other way round.
  return useBusy(
    async () => {
      // Asks only when leaving a private channel, since the viewer could not come back on their
      // own. Declining ends the run before anything is tracked or sent.
      if (is_subscribed && is_public === false && !(await confirm('取消订阅？', ONLY_FOLLOWERS))) return;
      // Subscribing needs an account, so the run stops here unless the viewer is signed in by the
      // end of this step.
      if (!(await signedInFirst('登录后即可订阅', '更新会出现在你的首页和资料库里。'))) return;
      // Recorded before the request, so the click counts even when the request then fails.
      tracker.trackClick(is_subscribed ? 'channel_unsubscribe' : 'channel_subscribe', {
        channel_id: id,
        title,
      });
      // The chosen function is called without channelsApi in front of it, so neither of the two
      // may depend on "this".
      await (is_subscribed ? channelsApi.unsubscribe : channelsApi.subscribe)({ channel_id: id });
      // Awaited so that the button stays busy until the new state is in; otherwise it could be
      // pressed again while still showing the old one.
      await reload();
    },
    { failed: is_subscribed ? '取消订阅失败' : '订阅失败' },
  );
}

function FetchNow({ id, onFetched }: { id: number; onFetched: () => Promise<unknown> }) {
  const navigation = useNavigation();
  const { busy, run } = useBusy(
    async () => {
      const { inserted_count, pending_count, batch_ids } = await channelsApi.fetchNow({ channel_id: id });
      // An empty or missing list of batches reads "无"; the ids 7 and 8 read "7, 8".
      const made = batch_ids?.length ? batch_ids.join(', ') : '无';
      // A fetch can outlast the visit to the page, so the result is announced only while the
      // screen is still in front. The reload below runs in either case.
      if (navigation.isFocused())
        alert('抓取结束', `新增条目 ${inserted_count}\n抓取池待发 ${pending_count}\n新期批次: ${made}`);
      const { listSourceItems, getFilterSchema, getFilterOptions } = channelsApi;
      // New items can change the source pool and the filters as well as the episodes, so all of
      // them are refreshed, side by side, before the button is free again.
      await Promise.all([
        onFetched(),
        ...[listSourceItems, getFilterSchema, getFilterOptions].map(reloadShown),
      ]);
    },
    { failed: '抓取失败' },
  );
  return (
    <Button
      kind="soft"
      icon="cloud-download-outline"
      title={busy ? '抓取中…' : '立即抓取'}
      busy={busy}
      onPress={run}
    />
  );
}

/**
 * isAbove tells that the button for a new episode holds the corner. The switch then sits 80 from
 * the bottom instead of 16, so that the two do not overlap.
 */
type SwitchProps = { on: boolean; onChange: (on: boolean) => void; isAbove: boolean };

function DraftSwitch({ on, onChange, isAbove }: SwitchProps) {
  const { primary, cardBackground, border, text } = usePalette();
  // White is for the filled background of the switched-on state; on the plain card colour the
  // usual text colour is used.
  const color = on ? '#ffffff' : text;
  return (
    <Tap
      label={on ? '隐藏草稿' : '显示草稿'}
      onPress={() => onChange(!on)}
      style={[
        styles.drafts,
        { bottom: isAbove ? 80 : 16, borderColor: border, backgroundColor: on ? primary : cardBackground },
      ]}
    >
      <Icon name={on ? 'eye-outline' : 'eye-off-outline'} size={15} color={color} />
      <ThemedText style={[styles.draftsText, { color }]}>{on ? '草稿可见' : '显示草稿'}</ThemedText>
    </Tap>
  );
}

/**
 * The switch floats over the list, and the deep padding at the list's end lets the last episode
 * scroll clear of it.
 */
const styles = StyleSheet.create({
  list: { paddingBottom: 140 },
  line: { paddingVertical: 40, textAlign: 'center' },
  more: { alignItems: 'center', gap: 8, paddingVertical: 12 },
  end: { paddingVertical: 16, textAlign: 'center', fontSize: 12 },
  drafts: {
    position: 'absolute',
    right: 16,
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    borderRadius: 18,
    borderWidth: 1,
    paddingHorizontal: 12,
    boxShadow: '0 4px 12px rgba(15, 23, 42, 0.15)',
  },
  draftsText: { fontSize: 13, fontWeight: '600' },
});

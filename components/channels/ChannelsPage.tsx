/*
 * Lets a learner switch between followed channels, their own, and public ones to discover. The
 * first two come from a single list that is split by ownership on the device, while the public
 * ones arrive page by page and can be searched. A learner who has made no channel yet sees public
 * ones as suggestions in their place. The tab and the keyword live at the top, and the lists below
 * load their own data.
 */
import { useEffect, useRef, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import {
  FloatingButton,
  ListFoot,
  Loaded,
  Screen,
  SearchField,
  Segments,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { type Channel, channelsApi } from '@/lib/api/channels';
import { sortByLastUpdateDesc } from '@/lib/channels/texts';
import { useVisible } from '@/lib/hidden-content';
import { useCursorPages, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { ChannelRow } from './ChannelRow';

/**
 * Kept as constants so that the type of the tab state can be read from these values.
 */
const TABS = [
  { value: 'subscribed', label: '已订阅' },
  { value: 'mine', label: '我创建的' },
  { value: 'discover', label: '发现' },
] as const;

/** The channels that a learner follows or has opened, and those of everybody. */
export function ChannelsPage() {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('subscribed');
  // Held above the tabs, so a search is still there after a visit to another tab. It is trimmed on
  // its way to the request, not in the field, so that blanks can still be typed.
  const [keyword, setKeyword] = useState('');
  return (
    <Screen title="频道">
      <View style={styles.head}>
        <Segments options={TABS} value={tab} onChange={setTab} />
        {tab === 'discover' ? (
          <SearchField placeholder="搜索频道…" value={keyword} onChange={setKeyword} />
        ) : null}
      </View>
      {tab === 'discover' ? (
        <PublicChannels
          keyword={keyword.trim()}
          empty={keyword.trim() ? '没有匹配的公开频道' : '暂无可发现的频道'}
        />
      ) : (
        <>
          <OwnChannels key={tab} mode={tab} />
          <FloatingButton icon="add" label="新建频道" onPress={() => openPath('/channel/new')} />
        </>
      )}
    </Screen>
  );
}

/**
 * The parent gives it the tab as its key, so each tab mounts a list of its own and no scroll
 * position carries over.
 */
function OwnChannels({ mode }: { mode: 'subscribed' | 'mine' }) {
  // While the person is still undefined the loader is given false instead of parameters; any other
  // value, null included, gives it an empty set of them.
  const load = useLoad(channelsApi.list, usePerson() !== undefined && {});
  const refreshControl = usePullToRefresh(load.reload);
  return (
    <Loaded load={load}>
      {(all) => {
        // A missing is_owner counts as not owned, so each channel falls under exactly one of the
        // two tabs.
        const own = all.filter(({ is_owner }) => Boolean(is_owner) === (mode === 'mine'));
        // Having created nothing is treated as a reason to suggest public channels; an empty list
        // of subscriptions only shows a hint.
        if (mode === 'mine' && !own.length)
          return <PublicChannels empty="暂无创建的频道" head={<NoneYet />} />;
        return (
          <FlatList
            data={sortByLastUpdateDesc(own)}
            keyExtractor={({ id }) => String(id)}
            renderItem={({ item }) => <ChannelRow channel={item} mode={mode} />}
            refreshControl={refreshControl}
            ListEmptyComponent={
              <ThemedText type="hint" style={styles.empty}>
                暂无订阅，可到「发现」里找找
              </ThemedText>
            }
            contentContainerStyle={styles.list}
          />
        );
      }}
    </Loaded>
  );
}

const NoneYet = () => (
  <View style={styles.none}>
    <ThemedText style={styles.noneTitle}>暂无创建的频道</ThemedText>
    <ThemedText type="hint">为你推荐一些公开频道，可订阅或参考</ThemedText>
  </View>
);

/**
 * The keyword is left out where there is nothing to search for, and head is an optional
 * introduction above the channels.
 */
type PublicProps = { keyword?: string; empty: string; head?: React.ReactElement };

function PublicChannels({ keyword = '', empty, head }: PublicProps) {
  // The keyword is part of the request, so a new one looks up other channels, in pages of 24.
  const pages = useCursorPages(channelsApi.discover, { keyword, limit: 24 }, { keep: true });
  // Empty until the list has been mounted, which is why the scroll below checks for it first.
  const list = useRef<FlatList<Channel>>(null);
  // What is found stands at the top, however far down the learner was.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it moves when something else is looked for.
  useEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [keyword]);
  const visible = useVisible();
  const refreshControl = usePullToRefresh(pages.reload);
  // Reaching the end loads more by itself, but not after a failure; otherwise a learner resting at
  // the bottom could set off one failing request after another.
  const { hasMore, more, moreFailed } = pages;
  return (
    <Loaded load={pages}>
      {(all: Channel[]) => {
        // Hidden channels are taken out after loading, so a page can show fewer than were fetched.
        // The head goes by what is left: with nothing to suggest, only the empty text appears.
        const shown = visible(all, 'channel');
        return (
          <FlatList
            ref={list}
            data={shown}
            keyExtractor={({ id }) => String(id)}
            renderItem={({ item }) => <ChannelRow channel={item} mode="discover" />}
            refreshControl={refreshControl}
            keyboardShouldPersistTaps="handled"
            onEndReached={() => hasMore && !moreFailed && more()}
            onEndReachedThreshold={0.35}
            ListHeaderComponent={shown.length ? head : null}
            ListEmptyComponent={
              <ThemedText type="hint" style={styles.empty}>
                {empty}
              </ThemedText>
            }
            ListFooterComponent={<ListFoot load={pages} />}
            contentContainerStyle={styles.list}
          />
        );
      }}
    </Loaded>
  );
}

const styles = StyleSheet.create({
  head: { gap: 10, padding: 16, paddingBottom: 10 },
  list: { gap: 10, paddingHorizontal: 16, paddingBottom: 88 },
  empty: { paddingVertical: 40, textAlign: 'center' },
  none: { gap: 4, paddingVertical: 8 },
  noneTitle: { fontSize: 15, fontWeight: '600' },
});

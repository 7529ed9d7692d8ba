/*
 * Lets the learner narrow a paged feed of public items by kind, by category in a sidebar and by
 * part of that category. The raw choice is kept in state, but what counts is looked up again in
 * each render among the categories that the present kind leaves. From that the feed's query is
 * built, and what comes back is freed of hidden items before it reaches the list. The foot of the
 * list tells loading, failure, further pages and the end apart.
 */
import { useState } from 'react';
import { FlatList, ScrollView, StyleSheet, Text, View } from 'react-native';
import {
  ChipRow,
  ListFoot,
  Spinner,
  Tap,
  ThemedErrorBanner,
  ThemedText,
  usePullToRefresh,
  WaitingCards,
} from '@/components/ui';
import {
  type DiscoverCategory,
  type DiscoverFeedItem,
  getDiscoverLearningCategories,
} from '@/lib/api/discover';
import {
  branchCountForSidebarKind,
  DISCOVER_KINDS,
  type DiscoverKind,
  filterDiscoverSidebarByKind,
  WHOLE,
} from '@/lib/discover/categories';
import { discoverFeed, keyOf, onceEach, reportedAs } from '@/lib/discover/feed';
import { useVisible } from '@/lib/hidden-content';
import { useCursorPages, useLoad } from '@/lib/load';
import { usePerson } from '@/lib/person';
import { usePalette } from '@/lib/theme/use-theme';
import { DiscoverCreateSection, DiscoverEmptyState } from './CreateSection';
import { MarketCard } from './MarketCard';

/** What others have made public, by kind and by subject. */
export function StudyDiscoverPanel({ initialKind }: { initialKind: DiscoverKind }) {
  const person = usePerson();
  // Read at mounting only; a later change of the prop has no effect unless the parent gives the
  // panel a new key, as DiscoverPage does.
  const [kind, setKind] = useState(initialKind);
  // Just the keys are kept, not the categories themselves, as those can load anew or be filtered
  // away while a choice stands.
  const [picked, pick] = useState({ category: WHOLE, inside: '' });
  const categories = useLoad(getDiscoverLearningCategories);
  // Empty until the categories are there, which leaves the choice unresolved and lets the feed
  // start with WHOLE.
  const shown = filterDiscoverSidebarByKind(categories.data?.items ?? [], kind);
  // What is left of a choice once the categories have changed.
  const category = shown.find(({ key }) => key === picked.category);
  // Parts with nothing of this kind get no chip. Without a resolved category there are no parts,
  // and so no inside either.
  const parts = (category?.children ?? []).filter((part) => branchCountForSidebarKind(kind, part) > 0);
  const inside = parts.find(({ key }) => key === picked.inside);

  // The narrowest choice wins: part, then category, then WHOLE. If the picked category isn't among
  // those shown, all three lookups come up empty and the feed asks for WHOLE; the pick itself
  // stays in state and counts again once a kind brings the category back. While the person is
  // undefined the hook gets false in place of a query, whereas null does make one, with viewer
  // null.
  const feed = useCursorPages(
    discoverFeed,
    person !== undefined && {
      kind,
      category_key: inside?.key ?? category?.key ?? WHOLE,
      viewer: person?.id ?? null,
    },
  );
  const visible = useVisible();
  // FlatList needs a key of its own for each row, so repeats across pages have to go before keyOf
  // is used on them. Until the first page is there, this is an empty list.
  const items = visible(onceEach(feed.data ?? []), reportedAs);

  // Scrolling to the end asks for more only if there is more and the last attempt didn't fail;
  // after a failure the foot takes over. usePullToRefresh is a hook called within the JSX, so no
  // early return may be put above it.
  return (
    <View style={styles.page}>
      <View style={styles.kinds}>
        <ChipRow
          options={DISCOVER_KINDS}
          value={kind}
          inset={16}
          onChange={(next) => {
            setKind(next);
            // The category is kept over a change of kind but the part is dropped. For channel the
            // chips of parts aren't drawn, so a part left standing would narrow the feed with no
            // way to see or undo it.
            pick({ ...picked, inside: '' });
          }}
        />
      </View>
      <View style={styles.below}>
        <Sidebar
          load={categories}
          categories={shown}
          value={category?.key ?? WHOLE}
          onChange={(category) => pick({ category, inside: '' })}
        />
        <View style={styles.main}>
          {parts.length && kind !== 'channel' ? (
            <View style={styles.parts}>
              <ChipRow
                filled
                inset={12}
                options={[
                  { value: '', label: '不限' },
                  ...parts.map(({ key, label }) => ({ value: key, label })),
                ]}
                value={inside?.key ?? ''}
                onChange={(inside) => pick({ ...picked, inside })}
              />
            </View>
          ) : null}
          <FlatList
            keyboardShouldPersistTaps="handled"
            data={items}
            windowSize={7}
            // A slow phone draws no ten cards between two frames.
            maxToRenderPerBatch={3}
            keyExtractor={keyOf}
            renderItem={({ item }) => <MarketCard item={item} />}
            refreshControl={usePullToRefresh(feed.reload)}
            onEndReached={() => feed.hasMore && !feed.moreFailed && feed.more()}
            onEndReachedThreshold={1}
            ListFooterComponent={<Foot feed={feed} kind={kind} hasNone={!items.length} />}
            contentContainerStyle={styles.list}
          />
        </View>
      </View>
    </View>
  );
}

type Feed = ReturnType<typeof useCursorPages<unknown, DiscoverFeedItem>>;

/**
 * Goes through the states in order, and the order matters: hasNone is also true before the first
 * page has come, so it may be asked about only after the checks above it.
 */
function Foot({ feed, kind, hasNone }: { feed: Feed; kind: DiscoverKind; hasNone: boolean }) {
  const { data, error, reload, hasMore, moreFailed } = feed;
  // Nothing loaded yet: either the error with a retry or placeholder cards. Once there is data, an
  // error no longer replaces the foot.
  if (!data)
    return error ? (
      <ThemedErrorBanner message="内容加载失败，请检查网络后重试" onRetry={reload} />
    ) : (
      <WaitingCards isInset heights={[112, 112, 112]} />
    );
  // Comes before the empty state, because a first page whose items are all hidden says nothing
  // about the pages after it.
  if (moreFailed || hasMore) return <ListFoot load={feed} />;
  return hasNone ? <DiscoverEmptyState kind={kind} /> : <DiscoverCreateSection kind={kind} />;
}

type SidebarProps = {
  load: { data: unknown; error: Error | null; reload: () => unknown };
  categories: DiscoverCategory[];
  value: string;
  onChange: (key: string) => void;
};

function Sidebar({ load, categories, value, onChange }: SidebarProps) {
  const { cardBackground, pageBackground, accentText, text } = usePalette();
  // The spinner shows while there is neither data nor error, and the retry only if an error came
  // with no data. Categories that were loaded before thus stay usable when a reload fails.
  return (
    <ScrollView role="tablist" style={[styles.sidebar, { backgroundColor: cardBackground }]}>
      {load.data || load.error ? null : <Spinner style={styles.more} />}
      {load.error && !load.data ? (
        <Tap onPress={load.reload} style={styles.category}>
          <ThemedText type="link">重试</ThemedText>
        </Tap>
      ) : null}
      {categories.map(({ key, label }) => {
        const isPicked = key === value;
        return (
          <Tap
            key={key}
            role="tab"
            aria-selected={isPicked}
            onPress={() => onChange(key)}
            style={[styles.category, isPicked && { backgroundColor: pageBackground }]}
          >
            <Text
              numberOfLines={2}
              style={[styles.label, { color: isPicked ? accentText : text }, isPicked && styles.picked]}
            >
              {label}
            </Text>
          </Tap>
        );
      })}
    </ScrollView>
  );
}

/**
 * The list's lower padding of 88 leaves room to scroll the last card clear of the button that
 * DiscoverPage floats over it.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  kinds: { paddingHorizontal: 16, paddingVertical: 10 },
  below: { flex: 1, flexDirection: 'row' },
  sidebar: { flexGrow: 0, width: 76 },
  category: { minHeight: 46, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
  label: { fontSize: 13, textAlign: 'center' },
  picked: { fontWeight: '700' },
  main: { flex: 1 },
  parts: { paddingHorizontal: 12, paddingBottom: 8 },
  list: { paddingHorizontal: 12, paddingBottom: 88 },
  more: { padding: 16 },
});

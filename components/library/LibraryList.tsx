/*
 * Draws the library's rows as one FlatList, either by recency or with pinned kinds first. Rows
 * pass through the tab's kind, then the chosen filter, then the ordering, and come out as lines,
 * in which a string is a heading. No filter is kept here: the chips call onShow with a new Shown,
 * and the next render works from that. Fixed heights let layoutOf reckon where each line stands
 * without measuring it.
 */
import type { ReactNode } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { ChipRow, EmptyState, Icon, Tap, ThemedErrorBanner, usePullToRefresh } from '@/components/ui';
import { getFormatLabel } from '@/lib/library/formats';
import type { Shown } from '@/lib/library/opening';
import {
  formatOptions,
  ofFormat,
  ofTab,
  RECENT_TIME_LABELS,
  type LibraryRow as Row,
  recentLines,
  sortAllTabRowsWithPinnedKinds,
  timeOptions,
} from '@/lib/library/rows';
import { useNow } from '@/lib/use-now';
import { ACCENT } from './accent';
import { LibraryRow, ROW_HEIGHT } from './LibraryRow';

/**
 * Used by layoutOf and by the heading's style alike; if the two differed, the list would reckon
 * with wrong positions.
 */
const HEADING_HEIGHT = 34;

type Props = {
  rows: Row[];
  shown: Shown;
  onShow: (shown: Shown) => void;
  /** Kinds of rows that couldn't be loaded. */
  missing: string[];
  /**
   * Serves both the pull to refresh and the retry in the error banner.
   */
  onReload: () => Promise<unknown>;
  onOpen: (row: Row) => void;
  /** Without it nothing can be taken out. */
  onRemoved?: (row: Row) => void;
  /** Whether the view can be changed. */
  canSwitch: boolean;
  /** Said of a list that no filter emptied. */
  empty?: string;
  /** Stands over the list and scrolls with it. */
  head?: ReactNode;
};

/** One long list: what stands above the rows scrolls away with them. */
export function LibraryList({
  rows,
  shown,
  onShow,
  missing,
  onReload,
  onOpen,
  onRemoved,
  canSwitch,
  empty,
  head,
}: Props) {
  const refreshControl = usePullToRefresh(onReload);
  const now = useNow();
  const isRecent = shown.view === 'recent';
  const tab = ofTab(rows, shown.kind);
  // Made from the tab's rows before any filtering, so choosing one chip doesn't take the others
  // away.
  const options = isRecent ? timeOptions(tab, now) : formatOptions(tab);
  const chosen = isRecent ? shown.time : shown.format;
  // Falls back to all when the choice isn't among the options: with pdf chosen and no pdf option
  // left, the list shows everything instead of nothing. shown still holds pdf, so the choice
  // applies again once the option returns.
  const filter = options.some(({ value }) => value === chosen) ? chosen : 'all';
  const lines = isRecent
    ? recentLines(tab, filter, now)
    : sortAllTabRowsWithPinnedKinds(ofFormat(tab, filter));
  const layout = layoutOf(lines);
  // A single option leaves nothing to choose. Outside the recent view, chips appear only for the
  // kinds all and material.
  const hasFilter = options.length > 1 && (isRecent || shown.kind === 'all' || shown.kind === 'material');

  // Headings are keyed by their own text, so two alike would clash; rows by kind and id, as an id
  // may repeat across kinds. An index beyond the layout gets a length of 0 instead of failing.
  return (
    <FlatList
      data={lines}
      keyExtractor={(line) => (typeof line === 'string' ? line : `${line.kind}-${line.id}`)}
      getItemLayout={(_, index) => layout[index] ?? { index, length: 0, offset: 0 }}
      windowSize={7}
      refreshControl={refreshControl}
      contentContainerStyle={styles.list}
      ListHeaderComponent={
        <>
          <ThemedErrorBanner
            message={missing.length ? `${missing.join('、')}加载失败` : ''}
            onRetry={onReload}
          />
          <View style={styles.head}>
            {head}
            {canSwitch ? (
              <SortChip
                picked={isRecent}
                onPress={() =>
                  onShow({ ...shown, view: isRecent ? 'all' : 'recent', format: 'all', time: 'all' })
                }
              />
            ) : null}
            {hasFilter ? (
              <ChipRow
                options={options}
                value={filter}
                accent={ACCENT}
                inset={16}
                onChange={(value) =>
                  onShow({ ...shown, ...(isRecent ? { time: value } : { format: value }) })
                }
              />
            ) : null}
          </View>
        </>
      }
      ListEmptyComponent={missing.length ? null : <Empty isRecent={isRecent} filter={filter} empty={empty} />}
      renderItem={({ item }) =>
        typeof item === 'string' ? (
          <Text role="heading" style={styles.heading}>
            {item}
          </Text>
        ) : (
          <LibraryRow row={item} view={shown.view} onOpen={onOpen} onRemoved={onRemoved} />
        )
      }
    />
  );
}

/** Where each line stands, so that a long way down the list is one step. */
function layoutOf(lines: (Row | string)[]) {
  // Sums the heights as it goes: a heading and two rows start at 0, 34 and 34 + ROW_HEIGHT.
  let offset = 0;
  return lines.map((line, index) => {
    const length = typeof line === 'string' ? HEADING_HEIGHT : ROW_HEIGHT;
    offset += length;
    // The sum already counts this line, so its own length is taken off again to get its top.
    return { index, length, offset: offset - length };
  });
}

/**
 * Shows the state it is given and holds none. Its press switches the view and sets format and time
 * back to all, so a filter from one view doesn't linger in the other.
 */
const SortChip = ({ picked, onPress }: { picked: boolean; onPress: () => void }) => (
  <Tap
    role="checkbox"
    aria-checked={picked}
    onPress={onPress}
    style={[styles.sort, picked && { borderColor: ACCENT, backgroundColor: '#eef2ff' }]}
  >
    <Icon name="time-outline" size={15} color={picked ? ACCENT : '#64748b'} />
    <Text style={{ fontSize: 13, color: picked ? ACCENT : '#64748b' }}>按最近排序</Text>
  </Tap>
);

/**
 * Left out when some kinds failed to load: the banner speaks then, and the list can't truly be
 * called empty.
 */
function Empty({ isRecent, filter, empty }: { isRecent: boolean; filter: string; empty?: string }) {
  // filter is a time in this view, and the cast relies on its being a key of RECENT_TIME_LABELS.
  if (isRecent && filter !== 'all')
    return (
      <EmptyState
        title="该时间段内没有内容"
        description={`当前筛选：${RECENT_TIME_LABELS[filter as keyof typeof RECENT_TIME_LABELS]}，可切换上方时间筛选`}
      />
    );
  if (isRecent) return <EmptyState title="暂无最近文件" description="云端工作区生成内容会显示在这里" />;
  // The recent view has returned above, so filter is a format from here on.
  if (filter !== 'all')
    return <EmptyState title="暂无该类型文件" description={`当前筛选：${getFormatLabel(filter)}`} />;
  return <EmptyState title="暂无内容" description={empty} />;
}

/**
 * ChipRow is given an inset of 16, the same as the side padding of head; change the two together.
 */
const styles = StyleSheet.create({
  list: { paddingVertical: 12 },
  head: { gap: 12, paddingHorizontal: 16, marginBottom: 12 },
  sort: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 32,
    paddingHorizontal: 12,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: '#e2e8f0',
    backgroundColor: '#ffffff',
  },
  heading: {
    height: HEADING_HEIGHT,
    paddingTop: 8,
    paddingHorizontal: 16,
    fontSize: 13,
    fontWeight: '700',
    color: '#64748b',
  },
});

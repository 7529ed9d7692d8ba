/*
 * Shows the changelog grouped by day, either as a bare list for embedding or as a full page with a
 * heatmap and a table of contents. Both fetch the notes in pages, group them with daysOf, and
 * report the newest loaded id as read. On the full page each day records its vertical position as
 * it is laid out, and picking a day in the contents sheet scrolls to that position. Days not
 * loaded yet are therefore missing from the contents too.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  BottomSheet,
  Button,
  IconButton,
  ListRow,
  Loaded,
  Screen,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { type ChangelogDay, type ChangelogItem, changelogApi } from '@/lib/api/changelog';
import { daysOf, getNotes } from '@/lib/changelog';
import { beside, reloadShown, useLoad, usePages } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';
import { ContributionHeatmap } from './ContributionHeatmap';
import { EntryBlock } from './EntryBlock';

/**
 * Counts notes, not days, so the last day loaded may be incomplete until the next page arrives.
 */
const PAGE = 80;

/** The same without the days to jump to, for a page that shows them beside other things. */
export function ChangelogNotes() {
  // Grouping happens on each render over all loaded notes, so a day that is split between two
  // pages is joined once both are there.
  const notes = usePages(getNotes, { limit: PAGE });
  const refreshControl = usePullToRefresh(notes.reload);
  useMarkRead(notes.data);
  return (
    <Loaded load={{ ...notes, data: notes.data && daysOf(notes.data) }} empty="暂无功能更新">
      {(days) => (
        <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
          {days.map((day) => (
            <View key={day.date_iso}>
              <Day day={day} />
            </View>
          ))}
          <Foot notes={notes} what="更新" />
        </ScrollView>
      )}
    </Loaded>
  );
}

/** What has changed in the app, day by day. Whoever has seen it is told of it no more. */
export function ChangelogPage() {
  // Asks for the same notes with the same limit as ChangelogNotes, but shows them together with
  // the heatmap.
  const notes = usePages(getNotes, { limit: PAGE });
  const heatmap = useLoad(changelogApi.getHeatmap);
  // The days stand below the map, and come with it.
  const both = beside(notes, heatmap);
  // Undefined until both loads have data, which also keeps the contents button disabled.
  const days = both.data && daysOf(both.data);
  const refreshControl = usePullToRefresh(both.reload);
  const [hasContents, showContents] = useState(false);
  // Closes the sheet when the screen loses focus, so it isn't left open over another one.
  useCloseOnBlur(() => showContents(false));
  useMarkRead(notes.data);

  const scroll = useRef<ScrollView>(null);
  // Top edge of each day, by its date. It is a ref because the positions are read on a jump and
  // never drawn, so storing them needn't cause a render.
  const places = useRef(new Map<string, number>());
  const jumpTo = ({ date_iso }: ChangelogDay) => {
    showContents(false);
    // Stops 12 short of the day to leave some space above it: a day at 500 scrolls to 488. The
    // lower bound of 0 covers a day near the top as well as one that hasn't been measured.
    scroll.current?.scrollTo({ y: Math.max(0, (places.current.get(date_iso) ?? 0) - 12) });
  };

  return (
    <Screen
      title="更新日志"
      right={
        <IconButton
          icon="list"
          label="打开目录"
          disabled={!days?.length}
          onPress={() => showContents(true)}
        />
      }
    >
      <ScrollView ref={scroll} refreshControl={refreshControl} contentContainerStyle={styles.page}>
        <View>
          <ThemedText type="link" style={styles.over}>
            CHANGELOG
          </ThemedText>
          <ThemedText style={styles.title}>更新日志</ThemedText>
          <ThemedText type="hint">了解最近发生了什么 — 新功能、调整、下线，都写在这里。</ThemedText>
        </View>
        <ContributionHeatmap heatmap={heatmap.data} />
        <Loaded load={{ ...both, data: days }}>
          {(shown) => (
            <>
              {shown.map((day) => (
                <View
                  key={day.date_iso}
                  onLayout={({ nativeEvent: { layout } }) => {
                    // Runs again when the layout moves, for instance as the heatmap above changes
                    // its height, which keeps the stored positions current.
                    places.current.set(day.date_iso, layout.y);
                  }}
                >
                  <Day day={day} />
                </View>
              ))}
              <Foot notes={notes} />
            </>
          )}
        </Loaded>
      </ScrollView>
      <BottomSheet visible={hasContents} onClose={() => showContents(false)} title="目录">
        <Contents days={days ?? []} onPick={jumpTo} />
      </BottomSheet>
    </Screen>
  );
}

/**
 * Tells the server how far the user has read, and then refreshes the latest note wherever it is
 * shown. The default empty list covers the time before the notes have arrived.
 */
function useMarkRead(notes: { note: ChangelogItem }[] = []) {
  // The highest id stands for all below it, wherever it is in the list: 41, 44 and 43 give 44. The
  // leading 0 keeps Math.max from returning -Infinity for an empty list.
  const newest = Math.max(0, ...notes.map(({ note }) => note.id));
  // Depends on the highest id alone, so loading older notes or rendering again sends nothing new.
  // A failure is ignored, as the notes can be read all the same.
  useEffect(() => {
    if (!newest) return;
    changelogApi
      .markRead({ last_read_id: newest })
      .then(() => reloadShown(changelogApi.getLatest))
      .catch(() => {});
  }, [newest]);
}

/**
 * Returns a fragment without a wrapper of its own; both callers put it into a View, which on the
 * full page is the one that gets measured.
 */
function Day({ day: { date_display, weekday_zh, items } }: { day: ChangelogDay }) {
  const { border } = usePalette();
  return (
    <>
      <ThemedText style={styles.day}>
        {date_display}{' '}
        <ThemedText type="hint">
          {weekday_zh} · {items.length} 项
        </ThemedText>
      </ThemedText>
      {items.map((item) => (
        <View key={item.id} style={[styles.item, { borderColor: border }]}>
          <EntryBlock item={item} />
        </View>
      ))}
    </>
  );
}

/**
 * Typed with unknown items, because the foot needs just their number and the paging state.
 */
type FootProps = { notes: ReturnType<typeof usePages<unknown, unknown>>; what?: string };

/**
 * Ends the list with the button for more or the closing line, and the counts. The button stays
 * after a failed attempt, so it serves as the retry.
 */
function Foot({ notes, what = '记录' }: FootProps) {
  // Until the first page is there, total and data fall back to 0 and an empty list, which hides
  // the closing line and the counts. With 200 notes in total and 80 loaded, both numbers are
  // shown; once all are loaded, the total stands alone.
  const { total = 0, data = [], hasMore, more, loadingMore, moreFailed } = notes;
  return (
    <View style={styles.foot}>
      {moreFailed ? <ThemedText type="hint">加载更多失败，请重试</ThemedText> : null}
      {hasMore ? <Button kind="soft" title="加载更多" busy={loadingMore} onPress={more} /> : null}
      {!hasMore && data.length ? (
        <ThemedText type="hint" style={styles.end}>
          — 已显示全部 —
        </ThemedText>
      ) : null}
      {total ? (
        <ThemedText type="hint" style={styles.end}>
          共 {total} 条已发布{what}
          {data.length < total ? ` · 已加载 ${data.length} 条` : ''}
        </ThemedText>
      ) : null}
    </View>
  );
}

/**
 * onPick gets the whole day, from which jumpTo takes the date.
 */
type ContentsProps = { days: ChangelogDay[]; onPick: (day: ChangelogDay) => void };

/** The days that are there, month by month. */
function Contents({ days, onPick }: ContentsProps) {
  // Keeps the first seven characters: "2026-03-14" gives "2026-03". The year is part of it, so the
  // same month of two years stays apart.
  const monthOf = ({ date_iso }: ChangelogDay) => date_iso.slice(0, '2026-03'.length);
  return (
    <ScrollView>
      <ThemedText type="hint" style={styles.month}>
        共 {days.length} 天 · 点击跳转
      </ThemedText>
      {days.map((day, place) => {
        // Undefined for the first day, which thus always gets a month heading. Later days get one
        // when their month differs from the day before, so days of one month have to be adjacent,
        // or its heading would appear twice.
        const before = days[place - 1];
        // Number drops the leading zero: "2026-03" becomes 2026 and 3.
        const [year, month] = monthOf(day).split('-').map(Number);
        return (
          <View key={day.date_iso}>
            {before && monthOf(before) === monthOf(day) ? null : (
              <ThemedText style={[styles.month, styles.monthName]}>
                {year} 年 {month} 月
              </ThemedText>
            )}
            <ListRow
              title={`${day.date_display} ${day.weekday_zh}`}
              right={<ThemedText type="hint">{day.items.length} 项</ThemedText>}
              onPress={() => onPick(day)}
            />
          </View>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 16, padding: 16 },
  over: { fontSize: 12, fontWeight: '700', letterSpacing: 1 },
  title: { fontSize: 26, lineHeight: 36, fontWeight: '700' },
  day: { fontSize: 18, lineHeight: 26, fontWeight: '700', paddingBottom: 8 },
  item: { borderTopWidth: StyleSheet.hairlineWidth },
  foot: { gap: 8 },
  end: { textAlign: 'center' },
  month: { paddingHorizontal: 16, paddingTop: 10 },
  monthName: { fontWeight: '700' },
});

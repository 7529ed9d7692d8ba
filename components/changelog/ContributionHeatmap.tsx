/*
 * Turns the release-note counts of each day into a card that unfolds when its head is tapped. The
 * heatmap and the current time go through buildHeatmap, and the resulting run of days feeds
 * everything below: the three figures, the grid and the legend. The totals in the head come
 * straight from the heatmap instead. Only the open state lives here, so the grid and legend are
 * not built while the card is closed. The code relies on the days being in time order with today
 * last.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Card, Icon, Tap, ThemedText } from '@/components/ui';
import type { ChangelogHeatmap } from '@/lib/api/changelog';
import { buildHeatmap, type HeatDay, LEVEL_COLORS, levelOf, weeksOf } from '@/lib/changelog';
import { usePalette } from '@/lib/theme/use-theme';
import { useNow } from '@/lib/use-now';

/**
 * Starts from 0, so an empty slice adds up to 0 instead of throwing.
 */
const sum = (days: HeatDay[]) => days.reduce((total, { count }) => total + count, 0);
/**
 * The literal serves only for its length of five: a key such as 2025-03-09 becomes 03-09, whatever
 * its year.
 */
const monthDay = (key: string) => key.slice('2026-'.length);
/**
 * One entry per row of the grid. 一 stands at index 1, so index 0 is Sunday; the blank entries
 * still take up a row and keep the others level with their squares.
 */
const WEEKDAYS = ['', '一', '', '三', '', '五', ''];

/** How many release notes came out on each day. */
export function ContributionHeatmap({ heatmap }: { heatmap: ChangelogHeatmap | undefined }) {
  const { mutedIcon, border } = usePalette();
  const [isOpen, setOpen] = useState(false);
  const { days, earliest } = buildHeatmap(heatmap, useNow());
  // Without a heatmap both numbers fall back to 0, so the head can be drawn before there is any
  // data.
  const total = heatmap?.total_entries ?? 0;
  const active = heatmap?.cells.length ?? 0;
  // Takes the last day as today. A count of 0 hides the line at the foot of the card.
  const today = days.at(-1)?.count ?? 0;
  // Quiet days count too: 45 notes over 30 days give 1.5. Below 10 the figure keeps one decimal,
  // from there on it is a whole number, so 12.4 is shown as 12.
  const average = total / days.length;
  const window = earliest ? `自 ${earliest} 起` : `近 ${days.length} 天`;
  return (
    <Card style={styles.card}>
      <Tap
        label={`${isOpen ? '收起' : '展开'}功能更新热力图`}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.head}
      >
        <View style={styles.words}>
          <ThemedText type="heading">功能更新热力图</ThemedText>
          <ThemedText type="hint">
            {window} 共 {total} 项更新 · 活跃 {active} 天
          </ThemedText>
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <>
          <View style={[styles.figures, { borderColor: border }]}>
            <Figure name="近 30 天更新" value={sum(days.slice(-30))} unit="项" />
            <Figure name="近 7 天更新" value={sum(days.slice(-7))} unit="项" />
            <Figure
              name="平均每天"
              value={average < 10 ? (Math.round(average * 10) / 10).toFixed(1) : Math.round(average)}
              unit={`项 · ${earliest ? `自 ${monthDay(earliest)}` : `近 ${days.length} 天`}`}
            />
          </View>
          <Grid days={days} />
          <Legend days={days} />
        </>
      ) : null}
      {today ? <ThemedText type="hint">今天已发布 {today} 项更新</ThemedText> : null}
    </Card>
  );
}

const Figure = ({ name, value, unit }: { name: string; value: string | number; unit: string }) => (
  <View style={styles.figure}>
    <ThemedText type="hint">{name}</ThemedText>
    <ThemedText style={styles.value}>{value}</ThemedText>
    <ThemedText type="hint">{unit}</ThemedText>
  </View>
);

/**
 * Draws one column per week beside a column of weekday names. A place in the week without a day
 * still gets its square, only without colour, so the days after it stay in their proper row.
 */
const Grid = ({ days }: { days: HeatDay[] }) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false}>
    <View style={styles.weekdays}>
      {WEEKDAYS.map((label, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never move.
        <ThemedText key={place} type="hint" style={styles.label}>
          {label}
        </ThemedText>
      ))}
    </View>
    {weeksOf(days).map(({ key, label, days: week }) => (
      <View key={key} style={styles.week}>
        <ThemedText type="hint" style={[styles.label, styles.month]}>
          {label}
        </ThemedText>
        {week.map((day, place) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: a weekday is its place.
            key={place}
            style={[styles.day, day && { backgroundColor: LEVEL_COLORS[levelOf(day.count)] }]}
          />
        ))}
      </View>
    ))}
  </ScrollView>
);

function Legend({ days }: { days: HeatDay[] }) {
  // The strict comparison keeps the earliest day when several share the highest count. There is no
  // starting value, so the list must hold at least one day. A peak of 0 leaves the peak text out.
  const peak = days.reduce((best, day) => (day.count > best.count ? day : best));
  return (
    <View style={styles.legend}>
      <ThemedText type="hint">少</ThemedText>
      {LEVEL_COLORS.map((backgroundColor) => (
        <View key={backgroundColor} style={[styles.sample, { backgroundColor }]} />
      ))}
      <ThemedText type="hint">多</ThemedText>
      {peak.count ? (
        <ThemedText type="hint" style={styles.peak}>
          峰值 {peak.count} 项 · {monthDay(peak.key)}
        </ThemedText>
      ) : null}
    </View>
  );
}

/**
 * The grid depends on sizes that agree: a day of 12 plus its margin of 3 equals the label height
 * of 15, and the top padding of 18 equals the height of the month line. Change one and the weekday
 * names drift away from their rows. A month label is 30 wide in a week of 15, so it reaches over
 * the next column.
 */
const styles = StyleSheet.create({
  card: { gap: 12, padding: 14 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { flex: 1 },
  figures: {
    flexDirection: 'row',
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 10,
    paddingVertical: 10,
  },
  figure: { flex: 1, alignItems: 'center' },
  value: { fontSize: 20, lineHeight: 28, fontWeight: '700' },
  weekdays: { width: 15, paddingTop: 18 },
  label: { height: 15, fontSize: 10, lineHeight: 12 },
  month: { width: 30, height: 18 },
  week: { width: 15 },
  day: { width: 12, height: 12, marginBottom: 3, borderRadius: 2 },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  sample: { width: 10, height: 10, borderRadius: 2 },
  peak: { marginLeft: 'auto' },
});

/*
 * Shows the key figures of the chosen range and, for the day alone, the daily goal with its
 * progress bar. The card keeps no range of its own: `kind` comes from the parent, and a tap on the
 * segments goes back through `onKind`, after which the parent passes in new figures. The goal is
 * read from the signed-in person rather than from the props, and is changed here through a dialog,
 * a request to the server and then an update of the account kept on the device.
 */
import { StyleSheet, View } from 'react-native';
import { Card, Segments, Tap, ThemedText } from '@/components/ui';
import { keepChanged } from '@/lib/account';
import { authApi } from '@/lib/api/account';
import type { StudyOverview } from '@/lib/api/study-records';
import { percent } from '@/lib/percent';
import { usePerson } from '@/lib/person';
import { choose } from '@/lib/platform/dialog';
import { type figuresOf, formatDuration, goalProgress, type RangeKind } from '@/lib/study/statistics';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

/**
 * `as const` keeps the values as the literals 'day', 'week' and 'month' instead of plain strings,
 * so that they fit `RangeKind`. A further range needs an entry here and one in `HINTS`.
 */
const RANGES = [
  { value: 'day', label: '日' },
  { value: 'week', label: '周' },
  { value: 'month', label: '月' },
] as const;
const HINTS = { day: '今日', week: '本周', month: '本月' };

type Props = {
  /**
   * Tied to what `figuresOf` returns, so a change to its result shows up here as a type error. The
   * import is for types alone; the calculation is done by the parent.
   */
  figures: ReturnType<typeof figuresOf>;
  /** The minutes studied today. */
  today: number;
  /**
   * Read only for the day, where its completion takes the place of the daily average. With a
   * `total` of 0 there is nothing to divide by, and a dash is shown instead of a percentage; 3
   * completed out of 4 gives 75%.
   */
  schedule: StudyOverview['schedule'];
  kind: RangeKind;
  onKind: (kind: RangeKind) => void;
};

/** How often and how long, in the range that the learner looks at. */
export function OverviewCard({ figures, today, schedule, kind, onKind }: Props) {
  const { times, minutes, average } = figures;
  const { total, completed } = schedule;
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <View>
          <ThemedText type="heading">学习概览</ThemedText>
          <ThemedText type="hint">{HINTS[kind]}</ThemedText>
        </View>
        <Segments options={RANGES} value={kind} onChange={onKind} style={styles.ranges} />
      </View>
      {kind === 'day' ? <Goal minutes={today} /> : null}
      <View style={styles.figures}>
        <Figure name="次数" value={String(times)} />
        <Figure name="时长" value={formatDuration(minutes)} />
        {kind === 'day' ? (
          <Figure name="日程完成" value={total ? `${percent(completed, total)}%` : '—'} />
        ) : (
          <Figure name="日均" value={formatDuration(average)} />
        )}
      </View>
    </Card>
  );
}

/**
 * Takes text that is already formatted, so that counts, durations and percentages share one look.
 * A long value is shrunk to stay on its single line, since three of these stand side by side in
 * equal widths.
 */
function Figure({ name, value }: { name: string; value: string }) {
  const { pageBackground } = usePalette();
  return (
    <View style={[styles.figure, { backgroundColor: pageBackground }]}>
      <ThemedText type="hint">{name}</ThemedText>
      <ThemedText numberOfLines={1} adjustsFontSizeToFit style={styles.value}>
        {value}
      </ThemedText>
    </View>
  );
}

/**
 * Minutes a day, used while no person is loaded or the person has no goal set.
 */
const USUAL_GOAL = 30;

/** How far the learner is today, and the way to another goal. */
function Goal({ minutes }: { minutes: number }) {
  const { primary, softBackground } = usePalette();
  // Read anew on each render, so the row, the bar and the line below it all work with the same
  // goal. `??` falls back only on null or undefined.
  const goal = usePerson()?.daily_study_goal_minutes ?? USUAL_GOAL;
  // Runs from the tap on the goal row through `changing.run`. The dialog, the request and the
  // local update form one task, so a failure in any of them rejects the whole and falls under the
  // one message given below.
  const changing = useBusy(
    async () => {
      const chosen = await choose<number | null>({
        title: '每日学习目标',
        message: '选择每日学习时长目标（分钟）',
        choices: [
          { label: '取消', value: null, cancel: true },
          ...[15, 30, 45, 60].map((value) => ({ label: String(value), value })),
        ],
      });
      // Cancelling yields null and ends the task without a request. A plain falsy test is enough
      // because the real choices, 15 to 60, are all above zero.
      if (!chosen) return;
      // The server comes first: if this request throws, the next line isn't reached and the device
      // doesn't keep a goal that the server never took.
      await authApi.updateProfile({ daily_study_goal_minutes: chosen });
      await keepChanged({ daily_study_goal_minutes: chosen });
    },
    { failed: '保存失败' },
  );
  return (
    <View style={styles.goal}>
      <Tap label={`每日目标，${goal} 分钟`} onPress={changing.run} style={styles.goalRow}>
        <ThemedText>每日目标</ThemedText>
        <ThemedText type="link">{goal} 分钟 ›</ThemedText>
      </Tap>
      <View style={[styles.track, { backgroundColor: softBackground }]}>
        <View style={[styles.fill, { width: `${goalProgress(minutes, goal)}%`, backgroundColor: primary }]} />
      </View>
      <ThemedText type="hint">
        今日 {Math.round(minutes)} / {goal} 分钟
      </ThemedText>
    </View>
  );
}

/**
 * `track` clips its content, so the fill can't stick out of the rounded ends. The width of the
 * fill is a percentage of the track, set where it is drawn.
 */
const styles = StyleSheet.create({
  card: { gap: 12, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  ranges: { width: 150 },
  figures: { flexDirection: 'row', gap: 8 },
  figure: {
    flex: 1,
    alignItems: 'center',
    gap: 4,
    borderRadius: 12,
    paddingVertical: 12,
    paddingHorizontal: 4,
  },
  value: { fontSize: 17, fontWeight: '700' },
  goal: { gap: 6 },
  goalRow: { flexDirection: 'row', justifyContent: 'space-between' },
  track: { height: 8, borderRadius: 4, overflow: 'hidden' },
  fill: { height: 8, borderRadius: 4 },
});

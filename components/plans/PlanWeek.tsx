/*
 * Draws the weeks of a plan as a grid of tabs and, below it, one week with its phases and its
 * tasks grouped by day. The grid keeps no state: the caller owns the picked place and gets a new
 * one through onPick. The only state is whether a day is folded. A course id is passed down
 * through week and day to the task, where it helps to find what a tap opens.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Icon, Tap, ThemedText } from '@/components/ui';
import type { StudyPlanTask, StudyPlanWeek } from '@/lib/api/study-plans';
import { targetOf } from '@/lib/calendar/targets';
import { doneOf, itemStatusZh, minutesText, studyMinutes } from '@/lib/plans/texts';
import { groupTasksByWeekDay } from '@/lib/plans/weeks';
import { usePalette } from '@/lib/theme/use-theme';

/** "40 分钟" stays in one line, where the whole takes two. */
const unbroken = (time: string) =>
  time.replace(/ (小|分)(时|钟)/g, (_, first, second) => `\u00a0${first}\u2060${second}`);

type GridProps = {
  weeks: StudyPlanWeek[];
  /**
   * An index into weeks, as are current and what onPick is given. It need not match week_no, which
   * is only a name and key.
   */
  place: number;
  /** The place of the week that today lies in. */
  current: number;
  onPick: (place: number) => void;
};

/** The weeks side by side, to pick one. */
export function WeekGrid({ weeks, place, current, onPick }: GridProps) {
  const { cardBackground, border, primary, accentText, softBackground } = usePalette();
  // Chinese text may break between any two characters, so in these narrow tiles "40 分钟" could
  // split inside the unit. unbroken puts a no-break space after the number and a word joiner
  // between 分 and 钟, which leaves 约 and the gap between hours and minutes as places to break.
  return (
    <View role="tablist" style={styles.grid}>
      {weeks.map(({ week_no, tasks }, at) => {
        const isPicked = at === place;
        // Weeks before the current one are dimmed unless picked. With a current of -1 no index is
        // smaller, so none is dimmed.
        return (
          <Tap
            key={week_no}
            role="tab"
            aria-selected={isPicked}
            label={`第 ${week_no} 周${at === current ? '，本周' : ''}`}
            onPress={() => onPick(at)}
            style={[
              styles.week,
              {
                backgroundColor: isPicked ? softBackground : cardBackground,
                borderColor: isPicked ? primary : border,
              },
              at < current && !isPicked && styles.past,
            ]}
          >
            <ThemedText style={[styles.weekName, isPicked && { color: accentText }]}>
              第 {week_no} 周
            </ThemedText>
            <ThemedText type="hint" style={styles.small}>
              {tasks.length ? `${doneOf(tasks)}/${tasks.length} 任务` : '无任务'}
            </ThemedText>
            <ThemedText type="hint" style={styles.small}>
              {studyMinutes(tasks) ? `约 ${unbroken(minutesText(studyMinutes(tasks)))}` : '暂无预估时长'}
            </ThemedText>
            {at === current ? (
              <ThemedText type="link" style={styles.small}>
                本周
              </ThemedText>
            ) : null}
          </Tap>
        );
      })}
    </View>
  );
}

/**
 * The fallback course goes unused here and is only handed on to the tasks.
 */
type WeekProps = { week: StudyPlanWeek; isCurrent: boolean; fallbackCourseId?: number };

/** What there is to do in a week, day by day. */
export function PlanWeek({ week, isCurrent, fallbackCourseId }: WeekProps) {
  const { week_no, phases, tasks } = week;
  // Zero minutes are treated as no estimate, and a text says so.
  const minutes = studyMinutes(tasks);
  // Empty parts are filtered out before joining, so a week that isn't current ends without a loose
  // dot: "本周累计学习：暂无预估时长 · 2 阶段 · 1/5 任务". The note about an empty week needs both phases and tasks
  // to be missing.
  return (
    <Card style={styles.card}>
      <View>
        <ThemedText type="heading">第 {week_no} 周</ThemedText>
        <ThemedText type="hint">
          {[
            `本周累计学习：${minutes ? minutesText(minutes) : '暂无预估时长'}`,
            `${phases.length} 阶段`,
            `${doneOf(tasks)}/${tasks.length} 任务`,
            isCurrent ? '当前进度周' : '',
          ]
            .filter(Boolean)
            .join(' · ')}
        </ThemedText>
      </View>
      {phases.map(({ id, title, description, status }) => (
        <View key={id}>
          <ThemedText type="label">{title}</ThemedText>
          {description?.trim() ? <ThemedText type="hint">{description.trim()}</ThemedText> : null}
          <ThemedText type="hint">阶段标记 · {itemStatusZh(status)}</ThemedText>
        </View>
      ))}
      {phases.length || tasks.length ? null : <ThemedText type="hint">本周暂无具体任务</ThemedText>}
      {groupTasksByWeekDay(tasks).map((group) => (
        <Day key={group.day} {...group} fallbackCourseId={fallbackCourseId} />
      ))}
    </Card>
  );
}

/**
 * Day and tasks come straight from a group made by groupTasksByWeekDay, spread into the props, so
 * their names must match its fields.
 */
type DayProps = { day: number; tasks: StudyPlanTask[]; fallbackCourseId?: number };

function Day({ day, tasks, fallbackCourseId }: DayProps) {
  const { mutedIcon, border } = usePalette();
  // Kept per day and open at first, so folding one day leaves the others alone. It lasts as long
  // as the component stays mounted.
  const [isOpen, setOpen] = useState(true);
  // With 0 the head shows the count alone, without a dot or a time.
  const minutes = studyMinutes(tasks);
  return (
    <View style={[styles.day, { borderColor: border }]}>
      <Tap
        label={`第 ${day} 天`}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.dayHead}
      >
        <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={16} color={mutedIcon} />
        <ThemedText style={styles.dayName}>第 {day} 天</ThemedText>
        <ThemedText type="hint">
          {doneOf(tasks)}/{tasks.length} 项{minutes ? ` · ${minutesText(minutes)}` : ''}
        </ThemedText>
      </Tap>
      {isOpen
        ? tasks.map((task) => <Task key={task.id} task={task} fallbackCourseId={fallbackCourseId} />)
        : null}
    </View>
  );
}

function Task({ task, fallbackCourseId }: { task: StudyPlanTask; fallbackCourseId?: number }) {
  const { primary, mutedIcon } = usePalette();
  const { title, description, est_minutes, suggested_count, status } = task;
  // May be missing. The task is then plain text: a tap does nothing, and both the link line and
  // the arrow are left out, so nothing promises a way on.
  const target = targetOf(task, fallbackCourseId);
  // Shows the minutes for one go and the number of goes, without multiplying them: 25 and 3 read
  // "25 分钟/次 × 3 次". A missing estimate counts as 0 and a missing count as 1.
  return (
    <Tap label={title} onPress={target?.open} style={styles.task}>
      <View style={[styles.dot, { backgroundColor: primary }]} />
      <View style={styles.words}>
        <ThemedText style={styles.taskTitle}>{title}</ThemedText>
        <ThemedText type="hint">
          {est_minutes ?? 0} 分钟/次 × {suggested_count ?? 1} 次 · {itemStatusZh(status)}
        </ThemedText>
        {description?.trim() ? <ThemedText type="hint">{description.trim()}</ThemedText> : null}
        {target ? (
          <ThemedText type="link" style={styles.leads}>
            {target.hint}
          </ThemedText>
        ) : null}
      </View>
      {target ? <Icon name="chevron-forward" size={16} color={mutedIcon} /> : null}
    </Tap>
  );
}

/**
 * Tiles start at 22% of the width and grow, but not beyond 32%, so a single one left in the last
 * row doesn't stretch across the screen.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  week: {
    flexGrow: 1,
    flexBasis: '22%',
    maxWidth: '32%',
    alignItems: 'center',
    gap: 2,
    borderWidth: 1,
    borderRadius: 12,
    paddingHorizontal: 4,
    paddingVertical: 10,
  },
  past: { opacity: 0.8 },
  weekName: { fontSize: 13, fontWeight: '700' },
  small: { fontSize: 12, lineHeight: 17, textAlign: 'center' },
  card: { gap: 12, padding: 14 },
  day: { borderTopWidth: StyleSheet.hairlineWidth },
  dayHead: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
  dayName: { flex: 1, fontSize: 14, fontWeight: '600' },
  task: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 8 },
  dot: { alignSelf: 'flex-start', width: 8, height: 8, marginTop: 7, borderRadius: 4 },
  words: { flex: 1, gap: 2 },
  leads: { fontSize: 12, lineHeight: 17 },
  taskTitle: { fontSize: 15, lineHeight: 22 },
});

/*
 * Draws a month as a grid of days, with a bar for planned entries and dots for exams, and a legend
 * below. It holds no state: the picked day, the month and the data come in as props, while taps go
 * back out through onDay and onMonth. The days of the grid are built once per render, then used
 * both for the cells and for the totals in the legend. Entries and exams are independent of each
 * other, so either can be left out.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button, Card, IconButton, Tap, ThemedText } from '@/components/ui';
import type { ExamCalendarDay } from '@/lib/api/exam-calendar';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { EXAM_BUCKETS } from '@/lib/calendar/exams';
import { buildMonthDays, countByStatus, examDots, type Month, monthTitle } from '@/lib/calendar/month';
import { parseIsoLocal, WEEKDAYS } from '@/lib/days';
import { usePalette } from '@/lib/theme/use-theme';
import { monthDay } from '@/lib/time';

/**
 * Fixed colours, shared by the bars in the cells and the legend, which therefore have to change
 * together. The third status, scheduled, takes the palette's primary colour instead.
 */
const DONE = '#16a34a';
const LATE = '#ef4444';

type Props = {
  /**
   * May differ from the month of the picked day, in which case no cell, or just a faded one, is
   * shown as picked.
   */
  month: Month;
  /** The one that is looked at. */
  day: string;
  /**
   * Compared as a string with the dates of the grid, as is the picked day, so both need the same
   * format as those dates.
   */
  today: string;
  /** Neither stands there where it isn't to be seen; null while the entries are on their way. */
  entries?: Map<string, ScheduleEntry[]> | null;
  /**
   * Left undefined, it removes the exam labels from the legend as well as the dots. An empty list
   * keeps the labels.
   */
  exams?: ExamCalendarDay[];
  onDay: (day: string) => void;
  /**
   * Takes a step relative to the month shown: -1 for the one before, 1 for the one after.
   */
  onMonth: (by: number) => void;
};

/** A month at a glance: what is planned on each day, and what happens to exams. */
export function MonthCard({ month, day, today, entries, exams, onDay, onMonth }: Props) {
  const { primary } = usePalette();
  // Includes days of the neighbouring months. The cells wrap by width alone, a seventh of the row
  // each, so the first day has to fall on the weekday with which WEEKDAYS begins, or the columns
  // stand under the wrong names.
  const days = buildMonthDays(month);
  // The faded days show their own bars but are left out here, so that the totals cover this month
  // alone. A day without entries adds an empty list.
  const ofMonth = days.flatMap(({ date, isCurrentMonth }) => (isCurrentMonth && entries?.get(date)) || []);
  // Stays null while the entries are loading, and the legend then shows "…" in place of each
  // number. With undefined entries those three legends aren't drawn at all.
  const totals = entries && countByStatus(ofMonth);
  // Looked up by date for each cell. Without exams the map is empty, and examDots gets undefined
  // for every day.
  const marks = new Map(exams?.map((exam) => [exam.date, exam]));
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <IconButton icon="chevron-back" label="上个月" onPress={() => onMonth(-1)} />
        <ThemedText type="heading">{monthTitle(month)}</ThemedText>
        <IconButton icon="chevron-forward" label="下个月" onPress={() => onMonth(1)} />
      </View>
      <View style={styles.row}>
        {WEEKDAYS.map((weekday) => (
          <ThemedText key={weekday} type="hint" style={styles.weekday}>
            {weekday}
          </ThemedText>
        ))}
      </View>
      <View style={styles.grid}>
        {days.map(({ date, day: number, isCurrentMonth }) => (
          <DayCell
            key={date}
            date={date}
            number={number}
            isFaded={!isCurrentMonth}
            isPicked={date === day}
            isToday={date === today}
            entries={entries?.get(date) ?? []}
            dots={examDots(marks.get(date))}
            onPress={() => onDay(date)}
          />
        ))}
      </View>
      <View style={styles.legend}>
        {entries !== undefined ? (
          <>
            <Legend color={DONE} text={`已完成 ${totals?.completed ?? '…'}`} />
            <Legend color={primary} text={`待学习 ${totals?.scheduled ?? '…'}`} />
            <Legend color={LATE} text={`已逾期 ${totals?.overdue ?? '…'}`} />
          </>
        ) : null}
        {exams
          ? Object.values(EXAM_BUCKETS).map(({ color, label }) => (
              <Legend key={label} color={color} text={label} />
            ))
          : null}
        <Button small title="今天" onPress={() => onDay(today)} style={styles.today} />
      </View>
    </Card>
  );
}

/**
 * What one cell needs, already worked out by MonthCard, so that a cell knows nothing of the month
 * or of the other days.
 */
type CellProps = {
  date: string;
  number: number;
  /** Of the month before or after. */
  isFaded: boolean;
  isPicked: boolean;
  isToday: boolean;
  /**
   * Empty both for a day with nothing planned and while the entries are still loading, so a cell
   * can't tell these apart.
   */
  entries: ScheduleEntry[];
  /**
   * Colours, which also serve as React keys, so one day must not list the same colour twice.
   */
  dots: string[];
  onPress: () => void;
};

function DayCell({ date, number, isFaded, isPicked, isToday, entries, dots, onPress }: CellProps) {
  const { primary, text } = usePalette();
  const { overdue, scheduled } = countByStatus(entries);
  // Read out as the label of the cell. The fallback to the current date satisfies the type when a
  // date can't be parsed, which the dates of the grid aren't expected to need.
  const name = monthDay(parseIsoLocal(date) ?? new Date());
  // The most urgent status wins: one overdue entry among three scheduled ones gives a red bar, and
  // green appears when none is overdue or scheduled. On a picked day the bar is white instead, to
  // stand out from the filled circle.
  const bar = overdue ? LATE : scheduled ? primary : DONE;
  return (
    <Tap
      label={entries.length ? `${name}，${entries.length} 项安排` : name}
      chosen={isPicked}
      onPress={onPress}
      style={[styles.cell, isFaded && styles.faded]}
    >
      <View
        style={[
          styles.circle,
          isToday && { borderWidth: 1.5, borderColor: primary },
          isPicked && { backgroundColor: primary },
        ]}
      >
        <Text
          style={[
            styles.number,
            { color: isPicked ? '#ffffff' : isToday ? primary : text },
            (isPicked || isToday) && styles.strong,
          ]}
        >
          {number}
        </Text>
        {entries.length ? (
          <View style={[styles.bar, { backgroundColor: isPicked ? '#ffffff' : bar }]} />
        ) : null}
      </View>
      <View style={styles.dots}>
        {dots.map((color) => (
          <View key={color} style={[styles.dot, { backgroundColor: color }]} />
        ))}
      </View>
    </Tap>
  );
}

const Legend = ({ color, text }: { color: string; text: string }) => (
  <View style={styles.legendItem}>
    <View style={[styles.dot, { backgroundColor: color }]} />
    <ThemedText type="hint" style={styles.legendText}>
      {text}
    </ThemedText>
  </View>
);

/**
 * The bar is positioned absolutely, so it doesn't push the number off centre, and the row of dots
 * keeps its height when empty, so that cells with and without exams line up.
 */
const styles = StyleSheet.create({
  card: { gap: 6, padding: 12 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  row: { flexDirection: 'row' },
  weekday: { flex: 1, textAlign: 'center' },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { width: `${100 / 7}%`, alignItems: 'center', paddingVertical: 2 },
  faded: { opacity: 0.45 },
  circle: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  number: { fontSize: 15, lineHeight: 20, fontWeight: '500' },
  strong: { fontWeight: '700' },
  bar: { position: 'absolute', bottom: 5, width: 14, height: 3, borderRadius: 2 },
  dots: { height: 7, flexDirection: 'row', alignItems: 'center', gap: 3 },
  dot: { width: 5, height: 5, borderRadius: 3 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  legendItem: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  legendText: { fontSize: 12 },
  today: { marginLeft: 'auto' },
});

import type { ExamCalendarDay } from '@/lib/api/exam-calendar';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { daysAfter, formatDateKeyLocal, getMondayLocal, parseIsoLocal, WEEKDAYS } from '@/lib/days';
import { grouped } from '@/lib/grouped';
import { EXAM_BUCKETS, type ExamBucket } from './exams';

export type Month = { year: number; month: number };

/** Months count from 1. */
export const monthOf = (day: string): Month => ({
  year: Number(day.slice(0, 4)),
  month: Number(day.slice(5, 7)),
});
export const shiftMonth = ({ year, month }: Month, by: number): Month =>
  monthOf(formatDateKeyLocal(new Date(year, month - 1 + by, 1)));

const MONTHS = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十', '十一', '十二'];
export const monthTitle = ({ year, month }: Month) => `${year}年${MONTHS[month - 1]}月`;

/** "12月17日 星期四" */
export function formatSelectedDateText(day: string) {
  const date = parseIsoLocal(day);
  return date
    ? `${date.getMonth() + 1}月${date.getDate()}日 星期${WEEKDAYS[(date.getDay() + 6) % 7]}`
    : '当天任务';
}

/** "2026年12月5日" */
export const formatCnDate = (day: string) => {
  const date = parseIsoLocal(day);
  return date ? `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日` : day;
};

/** "上午 07:30" */
export const formatTimePeriodLabel = (time: string) =>
  `${time < '12' ? '上午' : time < '18' ? '下午' : '晚上'} ${time.trim()}`;

type Placed = Pick<ScheduleEntry, 'scheduled_date' | 'start_time' | 'sort_order'>;

/** In the order in which they are to be done: all-day entries come after those with a time. */
const byTime = (one: Placed, other: Placed) =>
  (one.sort_order ?? 0) - (other.sort_order ?? 0) ||
  (one.start_time || '99').localeCompare(other.start_time || '99');

export function groupSchedulesByDate<Entry extends Placed>(entries: Entry[]) {
  const days = grouped(entries, ({ scheduled_date }) => scheduled_date);
  for (const [day, list] of days) days.set(day, list.toSorted(byTime));
  return days;
}

export const countByStatus = (entries: ScheduleEntry[]) => ({
  scheduled: entries.filter(({ status }) => status === 'scheduled').length,
  completed: entries.filter(({ status }) => status === 'completed').length,
  overdue: entries.filter(({ status }) => status === 'overdue').length,
});

/** The weeks that a month touches, from Monday on. */
export function buildMonthDays({ year, month }: Month) {
  const first = getMondayLocal(new Date(year, month - 1, 1));
  const last = new Date(year, month, 0);
  const days: { date: string; day: number; isCurrentMonth: boolean }[] = [];
  for (let date = first; date <= last || days.length % 7; date = daysAfter(date, 1))
    days.push({
      date: formatDateKeyLocal(date),
      day: date.getDate(),
      isCurrentMonth: date.getMonth() === month - 1,
    });
  return days;
}

const SHOWN: ExamBucket[] = ['register_open', 'register_close', 'exam', 'score'];
/** The colours of what happens on a day of exams; an announcement only where there is nothing else. */
export function examDots(day: ExamCalendarDay | undefined) {
  if (!day) return [];
  const dots = SHOWN.filter((mark) => day[mark]);
  return (dots.length ? dots : (['other'] as const)).map((mark) => EXAM_BUCKETS[mark].color);
}

/** Whole days from today, below 0 for the past. */
export function diffDays(day: string, now: Date) {
  const date = parseIsoLocal(day);
  return date ? Math.round((date.getTime() - daysAfter(now, 0).getTime()) / 86_400_000) : 0;
}
export function daysToGo(day: string, now: Date) {
  const days = diffDays(day, now);
  if (!days) return '今天';
  return days > 0 ? `还有 ${days} 天` : `已过 ${-days} 天`;
}

const clock = (time: string) => time.slice(0, '08:30'.length);
export function formatTimeRange({ start_time, end_time }: ScheduleEntry) {
  if (!start_time) return '全天';
  return end_time ? `${clock(start_time)} - ${clock(end_time)}` : `${clock(start_time)} 起`;
}
export const titleOf = ({ title, node_title }: ScheduleEntry) => title || node_title || '学习任务';

/** What tells an entry from the others of its plan: "第二章 循环系统」" of "主管护师：学习「内科护理：第二章 循环系统」". */
export const endOfTitle = (title: string) =>
  /(?<=.[：「])[^：「]{2,}(?:」：[^：「]+)?$/.exec(title)?.[0] ?? '';

import type { StudyCount } from '@/lib/api/study-records';
import { daysAfter, formatDateKeyLocal, getMondayLocal, WEEKDAYS } from '@/lib/days';
import { percent } from '@/lib/percent';

export type RangeKind = 'day' | 'week' | 'month';
/** Days by their names, both included. */
type StatsRange = { start: string; end: string };

export function buildStatsRange(kind: RangeKind, now: Date): StatsRange {
  const monday = getMondayLocal(now);
  const [start, end] = {
    day: [now, now],
    week: [monday, daysAfter(monday, 6)],
    month: [
      new Date(now.getFullYear(), now.getMonth(), 1),
      new Date(now.getFullYear(), now.getMonth() + 1, 0),
    ],
  }[kind] as [Date, Date];
  return { start: formatDateKeyLocal(start), end: formatDateKeyLocal(end) };
}

/** The first day that any of the figures needs. */
export const firstCountedDay = (now: Date) =>
  [formatDateKeyLocal(daysAfter(getMondayLocal(now), -7)), buildStatsRange('month', now).start].sort()[0] ??
  '';

const sum = (counts: StudyCount[], of: 'count' | 'seconds') =>
  counts.reduce((total, one) => total + one[of], 0);
/** With the seconds as a part of one: a short round is more than nothing. */
const minutesOf = (counts: StudyCount[]) => sum(counts, 'seconds') / 60;

const TAGS: Record<StudyCount['type'], string> = {
  flashcard: '闪卡',
  quiz: '思维导图题',
  cloze: '核心问题',
  question_bank: '题库',
};
const MOST_STUDIED = 3;

/** What was studied most often, courses before banks where it was as often. */
function topOf(counts: StudyCount[]) {
  const things = new Map<string, { title: string; tag: string; count: number }>();
  const isBank = ({ type }: StudyCount) => type === 'question_bank';
  for (const one of counts.toSorted((a, b) => Number(isBank(a)) - Number(isBank(b)))) {
    if (!one.id) continue;
    const kind = isBank(one) ? '题库' : '课程';
    const key = kind + one.id;
    const before = things.get(key) ?? {
      title: one.title || `${kind} #${one.id}`,
      tag: TAGS[one.type] ?? one.type,
      count: 0,
    };
    things.set(key, { ...before, count: before.count + one.count });
  }
  return [...things.values()].sort((one, other) => other.count - one.count).slice(0, MOST_STUDIED);
}

/** What was studied in a range: how often, how long, at which hours, and what most. */
export function figuresOf(studied: StudyCount[], kind: RangeKind, now: Date) {
  const { start, end } = buildStatsRange(kind, now);
  const counts = studied.filter(({ day }) => day >= start && day <= end);
  const minutes = minutesOf(counts);
  const passed = { day: 1, week: ((now.getDay() + 6) % 7) + 1, month: now.getDate() }[kind];
  const hours = Array.from({ length: 24 }, (_, hour) =>
    sum(
      counts.filter((one) => one.hour === hour),
      'count',
    ),
  );
  return {
    times: sum(counts, 'count'),
    minutes,
    average: minutes / passed,
    hours,
    top: topOf(counts),
  };
}

/** The minutes of last week and this one, day by day. */
export function twoWeeksOf(studied: StudyCount[], now: Date) {
  const first = daysAfter(getMondayLocal(now), -7);
  const today = formatDateKeyLocal(now);
  return Array.from({ length: 14 }, (_, place) => {
    const date = daysAfter(first, place);
    const key = formatDateKeyLocal(date);
    return {
      key,
      date,
      minutes: minutesOf(studied.filter(({ day }) => day === key)),
      weekday: WEEKDAYS[place % 7] ?? '',
      isFuture: key > today,
      isToday: key === today,
    };
  });
}

export const goalProgress = (minutes: number, goal: number) =>
  Math.min(100, percent(minutes, Math.max(1, goal)));

/** "2小时5分", with a gap before a unit that stands alone. */
export function formatDuration(minutes: number, gap = '') {
  const whole = Math.max(0, Math.round(minutes));
  if (!whole && minutes > 0) return `不到${gap}1${gap}分`;
  const [hours, rest] = [Math.floor(whole / 60), whole % 60];
  if (!hours) return `${rest}${gap}分`;
  return rest ? `${hours}小时${rest}分` : `${hours}${gap}小时`;
}

const SCALES = [5, 10, 15, 20, 30, 45, 60, 90, 120, 180, 240, 300, 360, 480, 600];

/** Where a scale of minutes ends that has room for so many. */
export const niceCeil = (minutes: number) =>
  minutes <= 0 ? 30 : (SCALES.find((top) => top >= minutes) ?? Math.ceil(minutes / 60) * 60);

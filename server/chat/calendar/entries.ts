import { EXAM_NAMES } from '@/lib/discover/exam-names';
import { grouped } from '@/lib/grouped';
import { inChina } from '../../china-time';
import { now } from '../../clock';
import { dayAfter, today } from '../../schedules/schedules';
import type { Entry } from '../records';
import { clockAt, dateInWords, dayInWords, minuteOf } from './in-words';
import { datesOf, type Hour, isThen, type Slots } from './slots';
import { UNNAMED } from './standing';
import { A_DAY, USUAL_MINUTES } from './times';

const HALF_A_DAY = A_DAY / 2;
/** Whoever is awake before still calls it tonight. */
const MORNING = 5 * 60;

export const minuteNow = () => minuteOf(inChina(now()).clock);
const isGone = (date: string, clock: number) => date < today() || (date === today() && clock < minuteNow());
/** Without an hour, something is over with its day. */
export const isOver = ({ date, timeStart = '23:59' }: Entry) => isGone(date, minuteOf(timeStart));

/** By when it is, and by which name. */
export const placeOf = ({ title, date, timeStart }: Entry) => `${date} ${timeStart} ${title}`;
/** Once each, the earliest first. */
export const inOrder = <One extends Entry>(entries: One[]) =>
  [...new Map(entries.map((one) => [placeOf(one), one])).values()].sort((one, other) =>
    placeOf(one).localeCompare(placeOf(other)),
  );
/** "护士资格考试", "考科三", and "二建" on some day */
export const isExam = ({ title, timeStart }: Pick<Entry, 'title' | 'timeStart'>) =>
  /考试?$|[笔面]试$|^考(?![前完虑勤核])/.test(title) || (!timeStart && EXAM_NAMES.flat().includes(title));

/** "12月25日 周五 15:00": of what takes as long as most, only when it begins. */
export function whenInWords({ date, timeStart, timeEnd, minutes }: Entry) {
  if (!timeStart) return `${dateInWords(date)}（全天）`;
  const end = !timeEnd || minutes === USUAL_MINUTES ? '' : `–${timeEnd < timeStart ? '次日 ' : ''}${timeEnd}`;
  return `${dateInWords(date)} ${timeStart}${end}`;
}
const MOST_LISTED = 14;
/** The first of some entries, each in a line, with the day from which it has moved; a card has them all. */
export function listOf(entries: Entry[], was?: Map<Entry, Entry>) {
  const lines = entries.slice(0, MOST_LISTED).map((one) => {
    const { date = one.date } = was?.get(one) ?? {};
    return `- ${whenInWords(one)} ${one.title}${date === one.date ? '' : `（原来在${dateInWords(date)}）`}`;
  });
  const rest = entries.length - lines.length;
  const last = dateInWords(entries.at(-1)?.date ?? today());
  return `${lines.join('\n')}${rest ? `\n\n后面还有 ${rest} 项，排到${last}。` : ''}`;
}

/** Whether two things are at the same time; what goes on over midnight ends there. */
export function isMet(one: Entry, other: Entry) {
  // What was written by hand may have no end.
  const endOf = ({ timeStart = '', timeEnd, minutes = USUAL_MINUTES }: Entry) => {
    const end = timeEnd ?? clockAt(minuteOf(timeStart) + minutes);
    return end > timeStart ? end : '24:00';
  };
  return (
    !!one.timeStart &&
    !!other.timeStart &&
    one.date === other.date &&
    one.timeStart < endOf(other) &&
    other.timeStart < endOf(one)
  );
}
/** On the same day after whatever is at the same time, where there is still time. */
export function behind(one: Entry, others: Entry[]): Entry {
  const met = others.find((other) => isMet(one, other));
  const { minutes = USUAL_MINUTES } = one;
  const start = minuteOf(met?.timeEnd ?? '24:00');
  const isThere = start > minuteOf(one.timeStart ?? '24:00') && start + minutes < A_DAY;
  if (!isThere) return one;
  return behind({ ...one, timeStart: clockAt(start), timeEnd: clockAt(start + minutes) }, others);
}
/** What is at the same time as something, in words. */
export function clashes(entries: Entry[], others: Entry[]) {
  const first = others.find((other) => entries.some((one) => isMet(one, other)));
  return first ? `注意：和${whenInWords(first)} 的「${first.title}」撞了时间。` : '';
}

/** Which minute of a day is meant, where only some of it was told. */
function minuteOn(date: string, { clock, isOpen, from }: Hour) {
  // "9点", said at ten in the morning, is in the evening.
  const isLater = isOpen && clock < HALF_A_DAY && isGone(date, clock) && !isGone(date, clock + HALF_A_DAY);
  if (isLater) return clock + HALF_A_DAY;
  const isTonight = date === today() && clock >= A_DAY && minuteNow() < MORNING;
  if (isTonight && !isGone(date, clock - A_DAY)) return clock - A_DAY;
  // "今晚", said in the evening
  const soon = 60 * (Math.floor(minuteNow() / 60) + 1);
  return from !== undefined && date === today() && isGone(date, clock) && soon < A_DAY ? soon : clock;
}

/** "开会，提前十分钟提醒我" tells when that is, too. */
const reminds = (date: string, clock?: number) =>
  `提前提醒，时间是${dayInWords(date)}${clock === undefined ? '' : ` ${clockAt(clock)}`}`;

/** What stands in the calendar when all that was said of something is so. */
export function entriesOf(slots: Slots): Entry[] {
  const { title = UNNAMED, days: { dates, on, from, until } = {}, hours, ahead = 0, never = [] } = slots;
  const minutesOf = (hour?: Hour) => (ahead ? undefined : (hour?.minutes ?? slots.minutes)) ?? USUAL_MINUTES;
  const at = (date: string, clock: number | undefined, minutes: number): Entry => {
    const minute = (clock ?? 0) - ahead;
    const start = ((minute % A_DAY) + A_DAY) % A_DAY;
    return {
      title,
      date: dayAfter(date, Math.floor(minute / A_DAY)),
      minutes,
      ...(clock !== undefined && { timeStart: clockAt(start), timeEnd: clockAt(start + minutes) }),
      ...(slots.isPlan && until && { until }),
      ...(ahead && { description: reminds(date, ahead < A_DAY ? clock : undefined) }),
    };
  };
  const all = (hours ?? [undefined]).flatMap((hour) => {
    // Without a day, or on each, it begins tomorrow where today's hour is over.
    const isLate = !!hour && isGone(today(), minuteOn(today(), { ...hour, from: undefined }));
    const tomorrow = isLate && !from && !slots.isPlan ? { from: dayAfter(today(), 1) } : {};
    return datesOf({ ...slots, days: { ...slots.days, ...tomorrow } }).map((date) => {
      const day = isLate && on && date === today() ? dayAfter(date, 7) : date;
      const clock = hour && minuteOn(day, dates ? hour : { ...hour, from: undefined });
      return at(day, clock, minutesOf(hour));
    });
  });
  const isOff = (one: Entry) => never.some((when) => when.hours && isThen(when)(one));
  // Whoever is at work at that hour learns at another.
  const { timeStart: _start, timeEnd: _end, ...open } = all[0] ?? { title, date: '' };
  const isBusy = slots.isPlan && never.some(({ hours }) => hours?.some(({ minutes }) => minutes));
  return inOrder(all).flatMap((one) => (isOff(one) ? (isBusy ? { ...open, date: one.date } : []) : one));
}

/** Something that was offered or stands there, with its entries where these are more than was said. */
export type Thing = { slots: Slots; own: Entry[] };

/**
 * What some entries would have been told as: what is called the same and at the same hour on several days is one thing, and
 * so is what a plan has on them.
 */
export function thingsFrom(entries: Entry[], plan = ''): Thing[] {
  const titleOf = ({ title, subject = plan }: Entry) => (plan ? subject : title);
  const kindOf = (one: Entry) => JSON.stringify([titleOf(one), one.timeStart, one.minutes]);
  return [...grouped(entries, kindOf).values()].flatMap((own) => {
    const [first] = own;
    if (!first) return [];
    const { timeStart, minutes } = first;
    const hours = timeStart ? [{ clock: minuteOf(timeStart), minutes }] : undefined;
    // What is put off comes before the exam, or not at all.
    const days = { dates: own.map(({ date }) => date), ...(first.until && { until: first.until }) };
    return { slots: { title: titleOf(first), days, hours, minutes, isPlan: !!plan }, own };
  });
}

/** The entries of something that was changed: what was noted on them stays, and lessons keep their order. */
export const placed = ({ slots, own }: Thing): Entry[] =>
  entriesOf(slots).map((one, place) => {
    const was = slots.isPlan
      ? own[place]
      : (own.find(({ date }) => date === one.date) ?? own[place] ?? own[0]);
    return { ...was, ...one, ...(slots.isPlan && was && { title: was.title }) };
  });

import { grouped } from '@/lib/grouped';
import { inChina } from '../../china-time';
import { now } from '../../clock';
import { dayAfter, today } from '../../schedules/schedules';
import type { Entry } from '../records';
import { clockAt, dayInWords, minuteOf } from './in-words';
import { datesOf, type Hour, isThen, type Slots } from './slots';
import { type Standing, UNNAMED } from './standing';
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
/** "护士资格考试", "考科三" */
export const isExam = ({ title }: Pick<Entry, 'title'>) => /考试?$|[笔面]试$|^考(?![前完虑勤核])/.test(title);

/** What is at the same time as something, in words. */
export function clashes(entries: Entry[], others: Entry[]) {
  const endOf = ({ timeStart = '', timeEnd = '' }: Entry) => (timeEnd > timeStart ? timeEnd : '24:00');
  const isMet = (one: Entry, other: Entry) =>
    !!one.timeStart &&
    !!other.timeStart &&
    one.date === other.date &&
    one.timeStart < endOf(other) &&
    other.timeStart < endOf(one);
  const first = others.find((other) => entries.some((one) => isMet(one, other)));
  return first ? `注意：和${dayInWords(first.date)} ${first.timeStart} 的「${first.title}」撞了时间。` : '';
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

const REMINDS = /^提前提醒，时间是.* (\d\d:\d\d)$/;
/** "开会，提前十分钟提醒我" tells when that is, too. */
const reminds = (date: string, clock?: number) =>
  `提前提醒，时间是${dayInWords(date)}${clock === undefined ? '' : ` ${clockAt(clock)}`}`;

/** What stands in the calendar when all that was said of something is so. */
export function entriesOf(slots: Slots): Entry[] {
  const { title = UNNAMED, days: { dates, on, from } = {}, hours, ahead = 0, never = [] } = slots;
  const minutesOf = (hour?: Hour) => (ahead ? undefined : (hour?.minutes ?? slots.minutes)) ?? USUAL_MINUTES;
  const at = (date: string, clock: number | undefined, minutes: number): Entry => {
    const minute = (clock ?? 0) - ahead;
    const start = ((minute % A_DAY) + A_DAY) % A_DAY;
    return {
      title,
      date: dayAfter(date, Math.floor(minute / A_DAY)),
      minutes,
      ...(clock !== undefined && { timeStart: clockAt(start), timeEnd: clockAt(start + minutes) }),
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
export type Thing = { slots: Slots; own: Standing[] };

/** What some entries would have been told as: what is at the same hours on several days is one thing. */
export function thingsFrom(entries: Standing[]): Thing[] {
  const days = grouped(entries, ({ title, date }) => `${date} ${title}`).values();
  const hoursOf = (ofDay: Standing[]) =>
    JSON.stringify(ofDay.map(({ title, timeStart, minutes }) => [title, timeStart, minutes]));
  return [...grouped(days, hoursOf).values()].map((alike) => {
    const [[first] = []] = alike;
    const [, event] = REMINDS.exec(first?.description ?? '') ?? [];
    const ahead =
      event && first?.timeStart ? (minuteOf(event) - minuteOf(first.timeStart) + A_DAY) % A_DAY : 0;
    const hours = alike[0]?.flatMap(({ timeStart, minutes }) =>
      timeStart ? { clock: minuteOf(timeStart) + ahead, minutes } : [],
    );
    const dates = alike.flatMap(([one]) => one?.date ?? []);
    const { title, minutes, tasks } = first ?? {};
    const slots = {
      title,
      days: { dates },
      minutes,
      ...(hours?.length && { hours }),
      ...(ahead && { ahead }),
    };
    return { slots: tasks ? { ...slots, isPlan: true } : slots, own: alike.flat() };
  });
}

/** The entries of something that was changed: what was noted on them stays, and lessons keep their order. */
export const placed = ({ slots, own }: Thing): Standing[] =>
  entriesOf(slots).map((one, place) => ({
    ...((slots.isPlan ? undefined : own.find(({ date }) => date === one.date)) ?? own[place] ?? own[0]),
    ...one,
  }));

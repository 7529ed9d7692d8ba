import { grouped } from '@/lib/grouped';
import { sum } from '@/lib/sum';
import { dayAfter, today } from '../../schedules/schedules';
import type { Entry } from '../records';
import { entriesOf, isOver } from './entries';
import { clockAt, minuteOf } from './in-words';
import { endOfDay, type Limits } from './limits';
import { datesOf, given, type Slots } from './slots';
import { A_DAY, EVENING, type Time, timesIn, USUAL_MINUTES } from './times';

/** In minutes. */
const A_FEW_HOURS = 3 * 60;
export const SHORTEST_LESSON = 20;

const EACH_SO_LONG = /各[^\s，。]{0,4}(?:小时|钟头|分钟|刻钟)/;
/** "语文和数学每天各半小时" and "语文半小时，数学40分钟" are learnt one after the other, as far as an evening goes. */
export function oneByOne(said: string, slots: Slots[]): Slots[] {
  const [{ hours: [first] = [{ clock: EVENING }] } = {}, ...others] = slots;
  const lengths = slots.map(({ minutes = USUAL_MINUTES }) => minutes);
  const areEach = EACH_SO_LONG.test(said) || timesIn(said).filter(isLength).length >= slots.length;
  const areAlike = others.every((one) => one.hours === slots[0]?.hours && one.title !== slots[0]?.title);
  if (!areEach || !first || !others.length || !areAlike || sum(lengths) > A_FEW_HOURS) return slots;
  return slots.map((one, place) => ({
    ...one,
    hours: [{ ...first, clock: first.clock + sum(lengths.slice(0, place)) }],
  }));
}
const isLength = ({ minutes }: Time) => !!minutes;

/** "先药理后病理，各一周": the second begins where the first has ended. */
export function oneAfterTheOther(said: string, slots: Slots[], areTimed: boolean): Slots[] {
  const [one, other] = slots.map(({ title = '' }) => said.indexOf(title));
  const { from = dayAfter(today(), 1), lasts, until } = slots[0]?.days ?? {};
  const isInOrder =
    other !== undefined && /先/.test(said.slice(0, one)) && /[再后]|接着/.test(said.slice(one, other));
  if (!isInOrder || !(lasts || until) || slots.some(({ days }) => days?.dates)) return slots;
  const isEach = areTimed || /各/.test(said);
  const end = lasts ? dayAfter(from, lasts - 1) : until;
  let begin = from;
  return slots.map(({ days, ...one }, place) => {
    const ends = isEach && lasts ? {} : { lasts: undefined, until: end };
    const all = datesOf({ ...one, isPlan: true, days: { ...days, from: begin, ...ends } });
    const dates = isEach && lasts ? all : all.slice(0, Math.ceil(all.length / (slots.length - place)));
    begin = dayAfter(dates.at(-1) ?? begin, 1);
    return { ...one, days: given({ dates, until }) };
  });
}

const minutesOf = (some: Entry[]) => sum(some.map(({ minutes = USUAL_MINUTES }) => minutes));
/** What there is on an evening begins when that did, or as early as it takes to be over in time, and goes on without gaps. */
function withoutGaps(some: Entry[], start: string, limits: Limits) {
  const begin = minuteOf(start);
  const isNear = ({ timeStart }: Entry) => !!timeStart && minuteOf(timeStart) - begin < A_FEW_HOURS;
  let clock = Math.min(begin, endOfDay(limits, begin) - minutesOf(some.filter(isNear)));
  return some.map((one) => {
    if (!isNear(one)) return one;
    const timeStart = clockAt(Math.max(0, clock));
    clock += minutesOf([one]);
    return { ...one, timeStart };
  });
}

/**
 * What is to be learnt at the same time takes turns, as long as its own exam is ahead, and so does all of one day that is more
 * than there may be. `there`: what is learnt on these days already.
 */
export function inTurns(slots: Slots[], limits: Limits, there: Entry[]) {
  const { most = A_DAY, isOneADay } = limits;
  const sessions = new Map(slots.map(({ title = '' }) => [title, [] as Entry[]]));
  const placeOf = ({ date, timeStart }: Entry) => `${date} ${timeStart}`;
  const all = slots
    .flatMap((one) => entriesOf({ ...one, title: one.title ?? '' }))
    .filter((one) => !isOver(one))
    .sort((one, other) => placeOf(one).localeCompare(placeOf(other)));
  const countOf = ({ title }: Entry) => sessions.get(title)?.length ?? 0;
  const areLimited = Object.keys(limits).length > 0;
  for (const rivals of grouped(all, areLimited ? ({ date }) => date : placeOf).values()) {
    const [first] = rivals;
    const learnt = there.filter(({ date, subject }) => subject && date === first?.date);
    // The evening before an exam is for that.
    const isLast = ({ date, until }: Entry) => Number(date === until);
    const chosen: Entry[] = [];
    for (const one of rivals.sort(
      (one, other) => isLast(other) - isLast(one) || countOf(one) - countOf(other),
    )) {
      const minutes = Math.min(minutesOf([one]), most - minutesOf([...learnt, ...chosen]));
      const isTaken = chosen.some(
        ({ title, timeStart }) => timeStart === one.timeStart || (isOneADay && title !== one.title),
      );
      if (!isTaken && minutes >= Math.min(SHORTEST_LESSON, minutesOf([one])))
        chosen.push({ ...one, minutes });
    }
    for (const one of areLimited && first?.timeStart ? withoutGaps(chosen, first.timeStart, limits) : chosen)
      sessions.get(one.title)?.push(one);
  }
  return { sessions, areShared: [...sessions.values()].flat().length < all.length };
}

import { grouped } from '@/lib/grouped';
import { dayAfter, weekdayOf } from '../../schedules/schedules';
import { read, type Told } from '../learnt/read';
import type { Entry } from '../standing';
import { clockAt, minuteOf } from './in-words';
import { A_DAY, isBegin, type Time, timesIn, USUAL_MINUTES } from './times';
import { changed, IS_BEFORE, isEnd, NEVER, whensIn } from './whens';

const WEEK = 7;
/** In minutes. */
const SHORTEST = 10;
const MOVES = /[改换挪移调]|推[迟后]|延[迟后]|提[前早到]|[往向][前后]/;
/** "除了周四都改到9点" */
const EXCEPT = /除了?[^，,。；;]*$/;
/** "其他天都改成7点", after some were changed, but not "其他不变" */
const OTHERS = /(?:其[他余它]|别的|剩下)(?!.{0,4}不)/;
/** "多学半小时" */
const LONGER = /(?:[多加]|延长)[^\s，,]?$/;
const SHORTER = /(?:[少减]|缩短)[^\s，,]?$/;
const CLAUSES = /[\s，,。；;！!]/;

/** What becomes of a plan where a message speaks of some of its days; nothing is `now` there what can't be told. */
export type OfDays = { left: Entry[]; now?: Entry[] };

const isOn =
  ({ date }: Entry) =>
  ({ day, on, every = on, lasts = 1, others = [] }: Time) =>
    every?.includes(weekdayOf(date)) ??
    (others.includes(date) || (!!day && date >= day && date < dayAfter(day, lasts)));

/** In the same week, or on the day itself. */
function dayFor(date: string, { day = date, on }: Pick<Time, 'day' | 'on'>) {
  const sinceMonday = (weekday: number) => (weekday + WEEK - 1) % WEEK;
  return on ? dayAfter(date, sinceMonday(on[0] ?? 0) - sinceMonday(weekdayOf(date))) : day;
}

/** All of one day from another minute on, and so many times as long: what follows one after the other still does. */
function placed(ofDay: Entry[], date: string, begin: number, longer = 1): Entry[] {
  const start = minuteOf(ofDay[0]?.timeStart ?? '00:00');
  const at = (time = '00:00') => clockAt(Math.round(begin + (minuteOf(time) - start) * longer));
  return ofDay.map((one) => ({
    ...one,
    date,
    timeStart: at(one.timeStart),
    timeEnd: at(one.timeEnd),
    minutes: one.minutes && Math.round(one.minutes * longer),
  }));
}

/** How long it is to take, where a message says so. */
function lengthAfter(said: string, to: Time[], old: number) {
  const { minutes, index = 0 } = to.find(({ minutes }) => minutes) ?? {};
  const before = said.slice(0, index);
  if (minutes && LONGER.test(before)) return old + minutes;
  return minutes && SHORTER.test(before) ? old - minutes : minutes;
}

function movedTo(said: string, to: Time[], date: string, ofDay: Entry[]) {
  const [start, end] = [ofDay[0]?.timeStart, ofDay.at(-1)?.timeEnd].map((time) => minuteOf(time ?? '00:00'));
  const old = { clock: start ?? 0, minutes: (end ?? 0) - (start ?? 0) || USUAL_MINUTES };
  const [when = NEVER] = whensIn(said, to);
  const { clocks, shift = 0 } = changed({ ...NEVER, clocks: [old] }, when);
  const { clock, minutes = old.minutes } = clocks[0] ?? old;
  const begin = clock + shift;
  return placed(
    ofDay,
    dayAfter(dayFor(date, when.days[0] ?? {}), Math.floor(begin / A_DAY)),
    ((begin % A_DAY) + A_DAY) % A_DAY,
    Math.max(SHORTEST, lengthAfter(said, to, old.minutes) ?? minutes) / old.minutes,
  );
}

/** What is put on a day with others, without an hour of its own, comes after them. */
function beside(there: Entry[], ofDay: Entry[]) {
  const [{ date = '', timeStart = '' } = {}] = ofDay;
  const until = there.findLast((one) => one.date === date)?.timeEnd ?? '';
  return until > timeStart ? placed(ofDay, date, minuteOf(until)) : ofDay;
}

const daysIn = (entries: Entry[]) => [...grouped(entries, ({ date }) => date)];

/** Other things to learn on the same days, at the same hours. */
export function inPlaceOf(old: Entry[], entries: Entry[]) {
  const all = daysIn(entries);
  return daysIn(old).flatMap(([date, [first]], place) =>
    placed(all[place]?.[1] ?? [], date, minuteOf(first?.timeStart ?? '00:00')),
  );
}

function ofOnce(entries: Entry[], told: Told, isWritten: boolean): OfDays | undefined {
  const said = told.said.normalize('NFKC');
  const times = timesIn(said);
  const verb = said.search(MOVES);
  const isTo = ({ end, clock, minutes, shift }: Time) =>
    verb < 0 ? clock !== undefined || !!minutes || !!shift : end > verb;
  const first = times.findIndex(isTo);
  const [from, to] = first < 0 ? [times, []] : [times.slice(0, first), times.slice(first)];
  const days = from.filter(({ day, every }) => day || (every && every.length < WEEK));
  const isOfWhole = (time: Time) =>
    isEnd(said, time) || IS_BEFORE.test(said.slice(time.end)) || (isBegin(said, time) && verb < 0);
  const { wish, parts, takesAway } = told;
  const names = parts.some(({ is }) => is === 'thing');
  const isRepeated =
    to.some(({ every, lasts }) => lasts || (every && every.length < WEEK)) ||
    to.filter(({ day }) => day).length > (days.length ? 1 : 0);
  // "都改到晚上9点" leaves the days and what is learnt on each.
  const isOfAll = !days.length && isWritten && to.length > 0 && !names;
  if (days.some(isOfWhole) || isRepeated || !(days.length || isOfAll) || (verb < 0 && !isWritten)) return;

  const isExcept = EXCEPT.test(said.slice(0, days[0]?.index));
  if (OTHERS.test(said) && isWritten) return { left: entries };
  const begins = days.find((time) => isBegin(said, time))?.day;
  const all = entries.filter(
    (one) => isOfAll || (begins ? one.date >= begins : days.some(isOn(one)) !== isExcept),
  );
  // "周二晚上我有事，挪到早上7点" tells why, and that is only once.
  const reason = from.reduce(
    (rest, { index, end }) => rest.replace(said.slice(index, end), ''),
    said.slice(0, verb),
  );
  const isOnce = !!days[0]?.on && CLAUSES.test(reason) && reason.length > 2;
  const meant = isOnce ? all.filter(({ date }) => date === all[0]?.date) : all;
  const left = entries.filter((one) => !meant.includes(one));
  if (wish === 'adds') return meant.length ? { left: entries } : undefined;
  const isAtHour = to.some(({ clock, part }) => clock !== undefined || part);
  if (to.length)
    return {
      left,
      now: daysIn(meant).flatMap(([date, ofDay]) => {
        const moved = movedTo(said, to, date, ofDay);
        return isAtHour ? moved : beside(left, moved);
      }),
    };
  if (verb >= 0 || names) return { left: entries };
  if (takesAway || wish === 'entry' || parts.some(({ is }) => is === 'never')) return { left, now: [] };
  return days.length === 1 && days[0]?.on ? { left: entries } : undefined;
}

/** Before the second day of "周四改到9点，周五改到10点", but not of "周四有事，改到周五". */
const NEXT = /[,，。；;]\s*$/;

/**
 * What a message changes of some days of a plan: "周四改到晚上9点", "周二晚上我有事，挪到早上7点", "周三不学了". All
 * others stay as they are.
 */
export function ofSomeDays(entries: Entry[], told: Told, isWritten: boolean): OfDays | undefined {
  const said = told.said.normalize('NFKC');
  const [, ...next] = timesIn(said).filter(({ day, every }) => day || every);
  const from = next.flatMap(({ index }) => (NEXT.test(said.slice(0, index)) ? index : []));
  if (!from.length || !isWritten) return ofOnce(entries, told, isWritten);
  let now = entries;
  for (const [place, begin] of [0, ...from].entries()) {
    const one = ofOnce(now, read(said.slice(begin, from[place]), 'plan'), isWritten);
    if (!one?.now) return { left: entries };
    now = [...one.left, ...one.now];
  }
  return {
    left: entries.filter((one) => now.includes(one)),
    now: now.filter((one) => !entries.includes(one)),
  };
}

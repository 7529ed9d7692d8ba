import { grouped } from '@/lib/grouped';
import { dayAfter, daysBetween, today, weekdayOf } from '../../schedules/schedules';
import { clockAt, minuteOf } from './in-words';
import { daysOf } from './occasions';
import type { Standing } from './standing';
import { A_DAY, EVERY_DAY, type Time } from './times';
import { hasDay, hasHour, hoursAfter, isThen, type When, whensIn } from './whens';

const A_WEEK = 7;
/** In minutes. */
const SHORTEST = 10;
const LONGER = /(?:(?<![最顶至不])多|加|延长)[^\s，,到成]{0,2}$/;
const SHORTER = /(?:[少减]|缩短)[^\s，,到成]?$/;

/** The days on which something is, once they were said anew. */
function datesAfter(old: string[], when: When, isUsual: boolean): string[] {
  const { days, begins, step, times, until, lasts = 0 } = when;
  const [first = today(), last = first] = [old[0], old.at(-1)];
  const isSeries = old.length > 1;
  const named = days.slice(begins ? 1 : 0).flatMap(({ on = [] }) => on);
  // "周六有空，学三周", "下周开始，周二周四"
  const isWeekly = named.length > 0 && (lasts >= A_WEEK || !!until || !!begins);
  // "每晚八点" is on the same days as before.
  const isOfEach =
    when.every === EVERY_DAY && (isSeries && !isUsual ? hasHour(when) || !!when.minutes : named.length > 0);
  const every = isWeekly ? named : isOfEach ? undefined : when.every;
  const isAnew = every || begins || step || times || until || (lasts && !days.length);
  if (!isAnew) {
    if (!days.length) return old;
    const [{ day = '', again } = {}] = days;
    if (isUsual)
      return days.flatMap(({ day = '' }) =>
        Array.from({ length: days.length > 1 ? 1 : lasts || 1 }, (_, place) => dayAfter(day, place)),
      );
    // "周日吧" is in the week where it was.
    if (again || isSeries) {
      const all = old.flatMap((date) => named.map((weekday) => inWeekOf(date, weekday)));
      if (all.length) return [...new Set(all)].sort();
    }
    if (days.length > 1 || !isSeries) return days.map(({ day = '' }) => day);
    const shift = daysBetween(first, day);
    return old.map((date) => dayAfter(date, shift));
  }
  const from = (isWeekly && !begins ? days.find(({ on }) => !on) : days[0])?.day || first;
  const weekdays = [...new Set(old.map(weekdayOf))];
  const span = daysBetween(first, last) + 1;
  // What is on each day of a few comes on as many, and not only on these days of the week.
  const isRun = span === old.length && span !== 2 && !(span === 5 && weekdayOf(first) === 1);
  const length = until
    ? daysBetween(from, until) + 1
    : lasts || (isRun ? span : Math.ceil(span / A_WEEK) * A_WEEK);
  const pattern = every ?? (isRun || !isSeries ? EVERY_DAY : weekdays);
  // "每周三五" ends with no week.
  const isOpen = isUsual ? pattern.length < A_WEEK && !times : !isSeries;
  return daysOf({ ...when, every: pattern, lasts: isOpen && !lasts && !until ? undefined : length }, from);
}

/** Weeks begin on Monday; what is over there is in the next. */
function inWeekOf(date: string, weekday = 0) {
  const sinceMonday = (day: number) => (day + A_WEEK - 1) % A_WEEK;
  const day = dayAfter(date, sinceMonday(weekday) - sinceMonday(weekdayOf(date)));
  return day < today() ? dayAfter(day, A_WEEK) : day;
}

/** One day's entries on another, and at the hours that were said. */
function hoursOn(date: string, ofDay: Standing[], when: When, longer: number): Standing[] {
  const old = ofDay.flatMap(({ timeStart, minutes }) =>
    timeStart === undefined ? [] : [{ clock: minuteOf(timeStart), minutes }],
  );
  const hours = hoursAfter(old, when);
  return Array.from({ length: Math.max(hours.length, ofDay.length) }, (_, place): Standing => {
    const one = ofDay[place] ?? (ofDay[0] as Standing);
    const { clock, minutes = when.minutes ?? one.minutes ?? 0 } = hours[place] ?? {};
    const lasts = Math.max(SHORTEST, (when.minutes && !longer ? when.minutes : minutes) + longer);
    if (clock === undefined)
      return { ...one, date: dayAfter(date, Math.round((when.shift ?? 0) / A_DAY)), minutes: lasts };
    const { shift = 0, edge } = when;
    const begin = clock + (edge === 'end' ? 0 : shift);
    const day = dayAfter(date, Math.floor(begin / A_DAY));
    const start = ((begin % A_DAY) + A_DAY) % A_DAY;
    const until =
      when.endsAt && hoursAfter([{ clock: start }], { days: [], clocks: [when.endsAt] })[0]?.clock;
    const left = edge ? Math.max(SHORTEST, edge === 'end' ? lasts + shift : lasts - shift) : lasts;
    const length = until !== undefined && until > start ? until - start : left;
    return {
      ...one,
      date: day,
      minutes: length,
      timeStart: clockAt(start),
      timeEnd: clockAt(start + length),
    };
  });
}

/** How much longer or shorter than before: "多学半小时". */
function longerBy(said: string, next: Time[]) {
  const { minutes = 0, index = 0 } = next.find(({ minutes }) => minutes) ?? {};
  const before = said.slice(0, index);
  return LONGER.test(before) ? minutes : SHORTER.test(before) ? -minutes : 0;
}

const daysIn = (entries: Standing[]) => [...grouped(entries, ({ date }) => date)];

/** Of what is on many days, those of which a message says only how they are to be: "周末每天两小时", "从下周一开始改到十点". */
function spokenOf(all: Standing[], when: When, longer: number) {
  const { minutes, shift, every, begins, days, clocks } = when;
  const isShifted = !!shift && !clocks.length;
  const isOfSome = begins
    ? isShifted ||
      !!longer ||
      ((hasHour(when) || !!minutes) && all.some(({ of }) => of?.status === 'confirmed'))
    : isShifted || (!!minutes && !hasHour(when) && (days.length > 0 || every !== EVERY_DAY));
  // "明天晚上的推迟一小时" tells the hour at which it is now.
  return isOfSome ? all.filter(isThen(isShifted ? when : { ...when, clocks: [], part: undefined })) : [];
}

/** For how many days something is to go on after its last: "再加一周", "延长两天". */
export const moreDays = ([first, ...others]: Time[], said: string) =>
  !others.length && !first?.day && LONGER.test(said.slice(0, first?.index)) ? (first?.lasts ?? 0) : 0;

/** The same entries when it was said anew when they are to be; in a usual week, one day means that alone. */
export function movedTo(entries: Standing[], next: Time[], said: string, until?: string, isAnyWeek = false) {
  const longer = longerBy(said, next);
  const more = moreDays(next, said);
  if (more) {
    const end = dayAfter(entries.at(-1)?.date ?? today(), -more);
    const last = entries.filter(({ date }) => date > end);
    return [...entries, ...last.map((one) => ({ ...one, date: dayAfter(one.date, more) }))];
  }
  const whens = whensIn(said, next, daysIn(entries).length > 1);
  // "周四七点，周五九点，各半小时，学两周"
  const { minutes, lasts = 0, until: end } = whens.at(-1) ?? {};
  const areAlike = whens.length < 2 || !hasDay(whens.at(-1) as When) || /各|都|每次/.test(said);
  const ofAll = { minutes: areAlike ? minutes : undefined, until: end, ...(lasts >= A_WEEK && { lasts }) };
  return whens.reduce<Standing[]>((all, when, place) => {
    const isUsual = isAnyWeek && !place;
    // "12月31日开始 晚上八点 每天", "下周一三五晚上八点 就下周"
    if (isAnyWeek && place && !hasHour(when) && !when.minutes) return all;
    const some = isUsual ? [] : spokenOf(all, when, longer);
    if (some.length)
      return all.flatMap((one) => (some.includes(one) ? hoursOn(one.date, [one], when, longer) : one));
    const days = daysIn(all);
    const dates = datesAfter(
      daysIn(isAnyWeek ? entries : all).map(([date]) => date),
      { ...ofAll, ...when, until: when.until ?? end ?? ((when.lasts ?? 0) < A_WEEK ? until : undefined) },
      isUsual,
    );
    const anew = dates.flatMap((date, at) =>
      hoursOn(date, days[at % days.length]?.[1] ?? [], { ...ofAll, ...when }, longer),
    );
    const isThere = ({ date }: Standing) => anew.some((one) => one.date === date);
    return place ? [...all.filter((one) => !isThere(one)), ...anew] : anew;
  }, entries);
}

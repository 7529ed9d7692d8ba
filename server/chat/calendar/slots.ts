import { dayAfter, daysBetween, today, weekdayOf } from '../../schedules/schedules';
import { minuteOf } from './in-words';
import { A_DAY, EVENING, EVERY_DAY, isBegin, type Time, USUAL_MINUTES } from './times';

/** `from`: only a part of the day was told, which begins then. */
export type Hour = { clock: number; isOpen?: boolean; minutes?: number; from?: number };

/**
 * What is to stand in the calendar, as far as it was said: what, on which days, at which hours, how long, until when, and
 * when not. Each message fills some of it, and what it fills anew counts (`filled`).
 */
export type Slots = {
  title?: string;
  /** On these days, which may have been told by their names: "周二和周四" … */
  dates?: string[];
  on?: number[];
  /** … or on these of each week, or on each second day */
  every?: number[];
  step?: number;
  from?: string;
  until?: string;
  /** On how many days, one after the other, and how often */
  lasts?: number;
  times?: number;
  hours?: Hour[];
  minutes?: number;
  /** So much longer than it was: "每天多学十分钟" */
  longer?: number;
  /** So many minutes later than it was, or than what was told before */
  shift?: number;
  /** So early it is called to mind: "提前十分钟提醒我" */
  ahead?: number;
  /** At the hour of what was told before */
  isSame?: boolean;
  never?: Slots[];
  /** It is learnt, on each day of the next week where nobody says more. */
  isPlan?: boolean;
};

const HALF_A_DAY = A_DAY / 2;
const LEADS_TO_END = /(?<![改挪移换推调排放加签报])[到至~～—-]\s*$/;
const ENDS = /^(?:左右|多)?(?:就|才)?(?:结束|为止|截止|[下散]课|散会|完事)(?![之以]?后)/;
/** Whether a time only ends what another began: "到周五", "大概九点结束", but not "改到周五". */
export const isEnd = (said: string, { index, end }: Pick<Time, 'index' | 'end'>) =>
  LEADS_TO_END.test(said.slice(0, index)) || ENDS.test(said.slice(end));

const isAll = (every?: number[]) => every?.length === EVERY_DAY.length;
const hasDay = ({ dates, every }: Slots) => !!dates || !!every;

/** What one more time tells of the days. */
function daysWith(one: Slots, time: Time, said: string): Slots {
  const { day, others = [], on, every, lasts, step, times, isWeekly } = time;
  const [only, ...more] = one.dates ?? [];
  /** "明天开始连着三天", "明天晚上八点，每天都要" */
  const since = only && !more.length && !one.on ? { from: only, dates: undefined } : {};
  if (day !== undefined) {
    // "12月31日开始1月15日结束", but "报名1月6日截止" is then.
    const hasBegun = !!(one.from ?? one.every ?? one.dates) || LEADS_TO_END.test(said.slice(0, time.index));
    if (isEnd(said, time) && hasBegun)
      return { until: day, ...since, every: one.every ?? (only ? EVERY_DAY : undefined) };
    if (isBegin(said, time)) return { from: day };
    // "下周", "国庆三天"
    if (lasts && !on) return { from: day, lasts, every: every ?? one.every ?? EVERY_DAY };
    const isByName = on && (!one.dates || one.on);
    return {
      dates: [...(one.dates ?? []), day, ...others],
      on: isByName ? [...(one.on ?? []), ...on] : undefined,
    };
  }
  if (step) return { every, step };
  if (lasts)
    return { lasts, ...since, every: one.every ?? every ?? (only && !one.on ? EVERY_DAY : undefined) };
  if (times) return { times };
  // "周一周三练字，每周都要"
  if (isWeekly)
    return {
      ...since,
      every: one.on ?? one.every ?? one.dates?.map(weekdayOf),
      dates: undefined,
      on: undefined,
    };
  // "下周六和周日，每天一小时": each of these
  if (!every || (isAll(every) && (more.length || one.every))) return {};
  return { ...since, every: one.every && !isAll(one.every) ? [...one.every, ...every] : every };
}

/** In minutes: "晚上睡前" is one part of the day, and "早晚" are two. */
const APART = 6 * 60;
const LONGER = /(?<![最顶至不])(?:多|加|延长|少|减|缩短)[^\s，,到成]?$/;
/** What one more time tells of the hours. */
function hoursWith(one: Slots, time: Time, said: string): Slots {
  const { clock, clocks, isOpen, part, minutes } = time;
  const parts = one.hours?.filter(({ from }) => from !== undefined) ?? [];
  const told = one.hours?.filter((hour) => !parts.includes(hour)) ?? [];
  const last = told.at(-1);
  if (clock !== undefined && isEnd(said, time)) {
    if (!last) return {};
    // "早班6点到14点"
    const isLater = last.isOpen && (clock - last.clock + A_DAY) % A_DAY > HALF_A_DAY;
    const begun = isLater ? (last.clock + HALF_A_DAY) % A_DAY : last.clock;
    const lasts = (clock - begun + A_DAY) % A_DAY || A_DAY;
    return { hours: [...told.slice(0, -1), { ...last, clock: begun, minutes: lasts }] };
  }
  if (clock !== undefined) return { hours: [...told, { clock, isOpen }] };
  if (clocks) return { hours: [...told, ...clocks.map((clock) => ({ clock }))] };
  if (part && !told.length) {
    const from = 60 * part.from;
    const others = parts.filter((other) => Math.abs(Number(other.from) - from) >= APART);
    return { hours: [...others, { clock: part.usual ?? EVENING, from }] };
  }
  const [by] = LONGER.exec(said.slice(0, time.index)) ?? [];
  return !minutes ? {} : by ? { longer: /[少减缩]/.test(by) ? -minutes : minutes } : { minutes };
}

/** Whatever comes again and again is on its days of the week: "周六有空，学三周". */
export const weekly = ({ dates, on, every, ...more }: Slots): Slots =>
  on ? { ...more, every: on } : { ...more, dates, every };

const given = (slots: Slots): Slots =>
  Object.fromEntries(Object.entries(slots).filter(([, value]) => value !== undefined));

/** What some times of a message tell together: "明天和后天三点" is one, "明天三点，后天五点" are two. */
export function slotsIn(said: string, times: Time[]): Slots[] {
  const all: Slots[] = [{}];
  for (const time of times) {
    const last = all.at(-1) ?? {};
    const isDay = (time.day !== undefined || !!time.every) && !isAll(time.every) && !time.lasts;
    const isOther = (isDay || !!time.on) && !isEnd(said, time) && !isBegin(said, time);
    const one = isOther && hasDay(last) && (last.hours || last.minutes) ? {} : (all.pop() ?? {});
    const { shift = one.shift, isSame = one.isSame } = time;
    all.push({ ...one, ...daysWith(one, time, said), ...hoursWith(one, time, said), shift, isSame });
  }
  // "周四七点，周五九点，学两周" holds for both.
  const { from, until, lasts, times: often } = Object.assign({}, ...all.map(given)) as Slots;
  const areOften = !!(from || until || often || (lasts ?? 0) > 1);
  return all.map((one, place) => {
    const whole = given({ ...one, from, until, lasts, times: often });
    // "每天半小时，周末三小时"
    const others = isAll(one.every)
      ? all.slice(place + 1).map(({ dates, on, every }) => ({ dates, on, every }))
      : [];
    return { ...(areOften ? given(weekly(whole)) : whole), ...(others.length > 0 && { never: others }) };
  });
}

/** Of the evening is what begins within so many minutes of when an evening usually begins. */
const AROUND = 4 * 60;
/** Whether something at some day and hour is then: "周三", "早上那次", "下周的". */
export const isThen =
  ({ dates, on, every, from = '', until = '9', lasts, hours }: Slots) =>
  ({ date, timeStart }: { date: string; timeStart?: string }) => {
    const last = lasts && from ? dayAfter(from, lasts - 1) : until;
    const weekdays = on ?? every;
    const isDay = on || !dates ? date >= from && date <= last : dates.includes(date);
    const start = timeStart === undefined ? undefined : minuteOf(timeStart);
    const isHour = ({ clock, isOpen, minutes = 1, from }: Hour) => {
      if (start === undefined) return minutes === 1;
      if (from !== undefined) return Math.abs(start - clock) <= AROUND;
      const isIn = (since: number) => (start - since + 2 * A_DAY) % A_DAY < minutes;
      return isIn(clock) || (!!isOpen && isIn(clock + HALF_A_DAY));
    };
    return isDay && weekdays?.includes(weekdayOf(date)) !== false && (!hours || hours.some(isHour));
  };

const A_WEEK = 7;
/** What comes again without an end is put into so many days. */
const DAYS_AHEAD = 28;
const MOST = 200;
/** The days on which something is. */
export function datesOf(slots: Slots): string[] {
  const { dates, every, step = 1, isPlan, until = '9', lasts, times, never = [] } = slots;
  const isFree = (date: string) => !never.some((when) => !when.hours && isThen(when)({ date }));
  if (dates) return dates.filter(isFree);
  const { from = dayAfter(today(), isPlan ? 1 : 0) } = slots;
  const usual = every ? DAYS_AHEAD : isPlan ? A_WEEK : 1;
  const ahead = lasts ?? (times ? MOST : until === '9' ? usual : daysBetween(from, until) + 1);
  return Array.from({ length: Math.max(0, Math.min(MOST, ahead)) }, (_, days) => dayAfter(from, days))
    .filter((date, days) => date <= until && days % step === 0 && every?.includes(weekdayOf(date)) !== false)
    .filter(isFree)
    .slice(0, times);
}

/** What is on several days, as it goes on: each time on these days of the week, and as often. */
export function asSeries(slots: Slots): Slots {
  const { dates, on: _on, ...more } = slots;
  const [from, ...others] = dates ?? [];
  if (!from) return slots;
  return others.length
    ? { ...more, every: [...new Set(dates?.map(weekdayOf))], from, times: dates?.length }
    : { ...more, from };
}

/** Weeks begin on Monday. */
const sinceMonday = (weekday: number) => (weekday + 6) % 7;
const inWeekOf = (date: string, weekday: number) =>
  dayAfter(date, sinceMonday(weekday) - sinceMonday(weekdayOf(date)));

/** The days after they were said anew. */
function daysAfter(old: Slots, next: Slots): Slots {
  const { dates, on, every, step, from, until, lasts, times, shift = 0 } = next;
  const days = Math.trunc(shift / A_DAY);
  if (days) {
    const {
      every: _every,
      step: _step,
      from: _from,
      until: _until,
      lasts: _lasts,
      times: _times,
      ...more
    } = old;
    return { ...more, on: undefined, dates: datesOf(old).map((date) => dayAfter(date, days)) };
  }
  const ends = given({ from, until, lasts, times });
  const { isPlan, dates: [first, ...others] = [] } = old;
  const isOnce = !!first && !others.length;
  if (every || step) return { ...asSeries(old), every, step, ...ends };
  if (dates && on && isOnce) {
    // "周日吧" is in the week where it was.
    const days = on.slice(0, dates.length).map((weekday) => inWeekOf(first, weekday));
    return { ...old, dates: days.every((day, place) => day >= (dates[place] ?? '')) ? days : dates };
  }
  // "只要周三和周五", of each day
  const left = isPlan ? [] : (old.dates ?? []).filter((date) => isThen({ dates, on })({ date }));
  if (dates && others.length && left.length) return { ...old, dates: left };
  if (dates && on && hasDay(old)) return { ...asSeries(old), every: on, step };
  if (dates && (dates.length > 1 || isOnce || !hasDay(old)))
    return { ...old, dates, on, every, step, from, until, lasts, times };
  // "后天吧", of what is each day
  if (dates) return { ...asSeries(old), from: dates[0] };
  if (isOnce && from && !lasts && !until) return { ...old, dates: [from] };
  if (isOnce && (lasts || until)) return { ...asSeries(old), every: EVERY_DAY, ...ends };
  return Object.keys(ends).length ? { ...asSeries(old), ...ends } : old;
}

/** Nobody moves to the night what isn't there already. */
const MORNING = 5 * 60;
/** That hour of the half of a day which begins then: "早上的", after "六点". */
const within = (clock: number, from: number) =>
  from + ((((clock - from) % HALF_A_DAY) + HALF_A_DAY) % HALF_A_DAY);

/** The hours after they were said anew: "八点半" is in the evening, too, where it was nine in the evening. */
function hoursAfter(old: Slots, next: Slots): Slots {
  const { shift = 0, longer = 0, hours } = next;
  const [first, ...others] = old.hours ?? [];
  const long = longer ? (first?.minutes ?? old.minutes ?? USUAL_MINUTES) + longer : old.minutes;
  const minutes = next.minutes ?? long;
  const isAsLong = minutes === old.minutes;
  const lasting = (one: Hour) => (isAsLong ? one : { ...one, minutes: undefined });
  if (!first) return { minutes, hours };
  if (!hours) {
    const later = [first, ...others].map((one) => ({ ...lasting(one), clock: one.clock + (shift % A_DAY) }));
    return { minutes, hours: later };
  }
  const [part] = hours;
  if (part?.from !== undefined && hours.length === 1 && first.from === undefined) {
    const moved = within(first.clock, part.from);
    return {
      minutes,
      hours: [Math.abs(moved - part.clock) > AROUND ? part : { ...first, clock: moved, isOpen: false }],
    };
  }
  const least = first.clock < MORNING ? 0 : MORNING;
  const from = Math.max(least, Math.min(HALF_A_DAY, first.clock - HALF_A_DAY / 2));
  const read = hours.map((one) => ({
    ...one,
    clock: one.isOpen ? within(one.clock, from) : one.clock,
    isOpen: false,
    minutes: one.minutes ?? lasting(first).minutes,
  }));
  // "改成九点半" leaves what is in the morning.
  const [moved] = read;
  if (!moved || read.length > 1) return { minutes, hours: read };
  const away = ({ clock }: Hour) => Math.abs(clock - moved.clock);
  const closest = Math.min(...[first, ...others].map(away));
  return { minutes, hours: [first, ...others].map((one) => (away(one) === closest ? moved : one)) };
}

/** The same after some more was said of it. */
export const filled = (old: Slots, next: Slots): Slots =>
  given({
    ...daysAfter(old, next),
    ...hoursAfter(old, next),
    title: next.title ?? old.title,
    ahead: next.ahead ?? old.ahead,
    never: next.never ? [...(old.never ?? []), ...next.never] : old.never,
  });

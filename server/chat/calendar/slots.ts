import { dayAfter, daysBetween, mondayOf, sinceMonday, today, weekdayOf } from '../../schedules/schedules';
import { minuteOf } from './in-words';
import { A_DAY, EVENING, EVERY_DAY, earliestFor, isBegin, type Time, USUAL_MINUTES } from './times';

export type Days = {
  /** These, which may have been told by their names: "周二和周四" … */
  dates?: string[];
  on?: number[];
  /** … or these of each week, or each second day */
  every?: number[];
  step?: number;
  from?: string;
  until?: string;
  /** So many, one after the other, and how often */
  lasts?: number;
  times?: number;
};
/** `from`: only a part of the day was told, which begins then. */
export type Hour = { clock: number; isOpen?: boolean; minutes?: number; from?: number };

/**
 * What is to stand in the calendar, as far as it was said: what, on which days, at which hours, how long, until when, and
 * when not. Each message fills some of it, and what it fills anew counts (`filled`).
 */
export type Slots = {
  title?: string;
  days?: Days;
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

/** Without what wasn't told. */
export const given = <Of extends object>(of: Of) =>
  Object.fromEntries(Object.entries(of).filter(([, value]) => value !== undefined)) as Of;
export const hasDay = ({ dates, every }: Days = {}) => !!(dates ?? every);
export const saysDay = ({ days }: Slots) => hasDay(days) || !!days?.from;
export const saysWhen = (slots: Slots) => saysDay(slots) || !!slots.hours;

const HALF_A_DAY = A_DAY / 2;
const A_WEEK = 7;
const LEADS_TO_END = /(?<![a-z改挪移换推调排放加签报迟收前延拖补])[到至~～—-]\s*$/;
const ENDS = /^(?:左右|多)?(?:就|才)?(?:结束|为止|截止|[下散]课|散会|完事)(?![之以]?后)/;
/** Whether a time only ends what another began: "到周五", "大概九点结束", but not "改到周五". */
const isEnd = (said: string, { index, end, day }: Pick<Time, 'index' | 'end' | 'day'>) =>
  LEADS_TO_END.test(said.slice(0, index)) ||
  ENDS.test(said.slice(end)) ||
  // "每天一小时，排到1月5号"
  (!!day && /排[到至]\s*$/.test(said.slice(0, index)));

const SIDE = /^\s*[及和跟与]?([以之往]?)([后前])面?(?![后前天])/;
/** "6号以后" or "7号之前", of what stands there, as so many days; whoever says "以后" may mean the day itself, too. */
function ofSide(said: string, { index, end, day, lasts = 1 }: Time): Time | undefined {
  const [, by, side] = SIDE.exec(said.slice(end)) ?? [];
  if (!day || !side) return;
  const yesterday = dayAfter(today(), -1);
  if (side === '前') return { index, end, day: yesterday, lasts: Math.max(1, daysBetween(yesterday, day)) };
  return { index, end, day: by === '之' ? dayAfter(day, lasts) : day, lasts: MOST };
}

const isAll = (every?: number[]) => every?.length === EVERY_DAY.length;
export const isEachDay = ({ every, step }: Days = {}) => isAll(every) && !step;

/** What one more time tells of the days. */
function daysWith(told: Days, time: Time, said: string): Days {
  const { dates = [], on: names, every: weekdays } = told;
  const { day, others = [], on, every, lasts, step, times, isWeekly } = time;
  const [only, ...more] = dates;
  /** "明天开始连着三天", "明天晚上八点，每天都要" */
  const since = only && !more.length && !names ? { ...told, dates: undefined, from: only } : told;
  const usual = only && !names ? EVERY_DAY : undefined;
  if (day !== undefined) {
    // "12月31日开始1月15日结束", but "报名1月6日截止" is then.
    const hasBegun = saysDay({ days: told }) || LEADS_TO_END.test(said.slice(0, time.index));
    if (isEnd(said, time) && hasBegun) {
      // "12月28日到1月3日", said on the 30th, has begun.
      const from = since.from && since.from > day ? undefined : since.from;
      return { ...since, from, lasts: undefined, until: day, every: weekdays ?? usual };
    }
    if (isBegin(said, time)) return { ...told, from: day };
    // "下周", "国庆三天"
    if (lasts && !on) return { ...told, from: day, lasts, every: every ?? weekdays ?? EVERY_DAY };
    const isByName = on && (names || !only);
    return {
      ...told,
      dates: [...dates, day, ...others],
      on: isByName ? [...(names ?? []), ...on] : undefined,
    };
  }
  if (step) return { ...told, every, step };
  if (lasts) return { ...since, lasts, every: weekdays ?? every ?? usual };
  if (times) return { ...told, times };
  // "周一周三练字，每周都要"
  if (isWeekly && only)
    return { ...told, dates: undefined, on: undefined, every: names ?? dates.map(weekdayOf) };
  // "下周六和周日，每天一小时": each of these
  if (!every || (isAll(every) && (more.length || weekdays))) return told;
  return { ...since, every: weekdays && !isAll(weekdays) ? [...weekdays, ...every] : every };
}

/** In minutes: "晚上睡前" is one part of the day, and "早晚" are two. */
const APART = 6 * 60;
const LONGER = /(?<![最顶至不])(?:多|加|延长|少|减|缩短)[^\s，,到成]?$/;
/** What one more time tells of the hours. */
function hoursWith(one: Slots, time: Time, said: string): Slots {
  const { clock, isOpen, part, minutes } = time;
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
  if (part && !told.length) {
    const from = 60 * part.from;
    const others = parts.filter((other) => Math.abs(Number(other.from) - from) >= APART);
    return { hours: [...others, { clock: part.usual ?? EVENING, from }] };
  }
  const [by] = LONGER.exec(said.slice(0, time.index)) ?? [];
  return !minutes ? {} : by ? { longer: /[少减缩]/.test(by) ? -minutes : minutes } : { minutes };
}

/** Whatever comes again and again is on its days of the week: "周六有空，学三周". */
export const weekly = (slots: Slots): Slots =>
  slots.days?.on
    ? { ...slots, days: { ...slots.days, dates: undefined, on: undefined, every: slots.days.on } }
    : slots;

/** Of the evening is what begins within so many minutes of when an evening usually begins. */
const AROUND = 4 * 60;
const TOGETHER = /^(?:[\s，,、/~～—-]|和|跟|及|还有|再|各?一?[次片粒滴回])*$/;
/** What some times of a message tell together: "明天和后天三点" is one, "明天三点，后天五点" are two. */
export function slotsIn(said: string, times: Time[]): Slots[] {
  const all: Slots[] = [{}];
  for (const [place, time] of times.entries()) {
    const last = all.at(-1) ?? {};
    // "九点考试，八点提醒我出门": where something is said between two hours, the later counts.
    const before = times.slice(0, place).findLast(({ clock }) => clock !== undefined);
    const isAnew =
      before &&
      time.clock !== undefined &&
      !TOGETHER.test(said.slice(before.end, time.index)) &&
      !isEnd(said, time);
    // "7点半背半小时，晚上9点学一小时" and "早班8点到16点，夜班16点到24点" are two.
    const areBoth = (!!last.minutes && !!times[place + 1]?.minutes) || !!last.hours?.at(-1)?.minutes;
    const isOther = isAnew && !!last.hours && areBoth;
    if (isAnew && !isOther) last.hours = undefined;
    // "上午考试，前一天晚上提醒我"
    const isDayBefore = !!time.shift && time.shift % A_DAY === 0;
    if (isDayBefore && times.slice(place + 1).some(({ clock, part }) => part ?? clock))
      last.hours = undefined;
    const isDay = (time.day !== undefined || !!time.every) && !isAll(time.every) && !time.lasts;
    // "周日下午两小时，我周日下午3点有空" is one.
    const isAgain = !before && !!time.day && !!last.days?.dates?.includes(time.day);
    const isNext = (isDay || !!time.on) && !isEnd(said, time) && !isBegin(said, time) && !isAgain;
    // "晚上8点以后，周末上午": a day right before another hour has that one.
    const then = times[place + 1];
    const hasOwnHour =
      (then?.part ?? then?.clock) !== undefined && /^[的改成到]*$/.test(said.slice(time.end, then?.index));
    const isWhole = isNext && (hasDay(last.days) || hasOwnHour) && (last.hours || last.minutes);
    const one = isOther || isWhole ? {} : (all.pop() ?? {});
    const days = isAgain ? { ...one.days } : given(daysWith(one.days ?? {}, time, said));
    const { shift = one.shift, isSame = one.isSame } = time;
    const isOfDay = Object.keys(days).length > 0;
    all.push({
      ...one,
      ...(isOfDay && { days }),
      ...hoursWith(one, time, said),
      ...given({ shift, isSame }),
    });
  }
  // "每天中午一点，周末也要" says nothing new.
  const isNew = ({ hours, minutes, shift }: Slots, place: number) =>
    !!(hours || minutes || shift) || !all.slice(0, place).some(({ days }) => isEachDay(days));
  // "周四七点，周五九点，学两周" holds for both.
  const { from, until, lasts, times: often } = Object.assign({}, ...all.map(({ days }) => days)) as Days;
  const shared = given({ from, until, lasts, times: often });
  const areOften = !!(from || until || often || (lasts ?? 0) > 1);
  return all.filter(isNew).map((one, place, told) => {
    // "明天三点，后天也是"
    const hours = one.hours ?? (one.minutes || one.shift ? undefined : told[place - 1]?.hours);
    const timed = hours ? { ...one, hours } : one;
    // "周末两天都学，排三周"
    const { dates = [], on = dates.length > 1 && (lasts ?? 0) > A_WEEK ? dates.map(weekdayOf) : undefined } =
      one.days ?? {};
    const whole = areOften ? weekly({ ...timed, days: given({ ...one.days, ...shared, on }) }) : timed;
    // "每天半小时，周末三小时", "改成8点半，周末上午9点", but not "8点以后有空，周末上午也行"
    const isUsual = !place && !hasDay(one.days) && !one.isSame && !/[也还再]/.test(said);
    const others =
      isAll(one.days?.every) || isUsual
        ? told.slice(place + 1).flatMap(({ days }) => (hasDay(days) ? { days } : []))
        : [];
    return others.length ? { ...whole, never: others } : whole;
  });
}

/** When something is that stands there already. */
export const whichIn = (said: string, times: Time[]) =>
  slotsIn(
    said,
    times.map((time) => ofSide(said, time) ?? time),
  ).filter((one) => Object.keys(one).length > 0);

/** Whether something at some day and hour is then: "周三", "早上那次", "下周的". */
export function isThen({ days = {}, hours }: Slots) {
  const { dates, on, every, from = '', until = '9', lasts } = days;
  const last = lasts && from ? dayAfter(from, lasts - 1) : until;
  const weekdays = on ?? every;
  return ({ date, timeStart }: { date: string; timeStart?: string }) => {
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
}

/** What comes again without an end is put into so many days. */
const DAYS_AHEAD = 28;
const MOST = 366;
/** The days on which something is. */
export function datesOf({ days = {}, isPlan, never = [] }: Slots): string[] {
  const {
    dates,
    every,
    step = 1,
    from = dayAfter(today(), isPlan ? 1 : 0),
    until = '9',
    lasts,
    times,
  } = days;
  const isFree = (date: string) => !never.some((when) => !when.hours && isThen(when)({ date }));
  if (dates) return dates.filter(isFree);
  const usual = every ? DAYS_AHEAD : isPlan ? A_WEEK : 1;
  const ahead = lasts ?? (times ? MOST : until === '9' ? usual : daysBetween(from, until) + 1);
  return Array.from({ length: Math.max(0, Math.min(MOST, ahead)) }, (_, days) => dayAfter(from, days))
    .filter((date, days) => date <= until && days % step === 0 && every?.includes(weekdayOf(date)) !== false)
    .filter(isFree)
    .slice(0, times);
}

/** What is on several days, as it goes on: each time on these days of the week, and as often. */
export function asSeries({ dates = [], on: _on, ...more }: Days): Days {
  const [from, ...others] = dates;
  const pattern = { every: [...new Set(dates.map(weekdayOf))], times: dates.length };
  return from ? { ...more, from, ...(others.length && pattern) } : more;
}

const inWeekOf = (date: string, weekday: number) => dayAfter(mondayOf(date), sinceMonday(weekday));

/** The days after they were said anew. */
function daysAfter(old: Slots, { days, shift = 0 }: Slots): Days | undefined {
  const by = Math.trunc(shift / A_DAY);
  if (by) return { dates: datesOf(old).map((date) => dayAfter(date, by)) };
  if (!days) return old.days;
  const { days: was = {}, isPlan } = old;
  const [first, ...others] = was.dates ?? [];
  const isOnce = !!first && !others.length;
  const { dates, on, every, step, ...ends } = days;
  // "5月29号考", of what was for a month
  const series = ends.until ? { ...asSeries(was), lasts: undefined, times: undefined } : asSeries(was);
  if (every || step) return { ...series, every, step, ...ends };
  if (!dates) return { ...series, ...ends };
  if (on && isOnce) {
    // "周日吧" is in the week where it was.
    const inWeek = on.slice(0, dates.length).map((weekday) => inWeekOf(first, weekday));
    return { dates: inWeek.every((day, place) => day >= (dates[place] ?? '')) ? inWeek : dates };
  }
  // "只要周三和周五", of each day
  const left = isPlan ? [] : (was.dates ?? []).filter((date) => isThen({ days })({ date }));
  if (others.length && left.length) return { dates: left };
  if (!hasDay(was)) return { ...was, ...days };
  if (on) return { ...asSeries(was), every: on, step: undefined };
  // "后天吧", of what is each day
  return isOnce ? days : { ...asSeries(was), from: dates[0] };
}

/** Nobody moves to the night what isn't there already. */
const MORNING = 5 * 60;
/** That hour of the half of a day which begins then: "早上的", after "六点". */
const within = (clock: number, from: number) =>
  from + ((((clock - from) % HALF_A_DAY) + HALF_A_DAY) % HALF_A_DAY);

/** The hours after they were said anew: "八点半" is in the evening, too, where it was nine in the evening. */
function hoursAfter(old: Hour[], hours: Hour[] | undefined, title = ''): Hour[] | undefined {
  const [first] = old;
  // "明天叫我起床" – "五点四十"
  const earliest = earliestFor(title);
  if (!first && earliest)
    return hours?.map((one) => (one.isOpen ? { ...one, clock: within(one.clock, 60 * earliest) } : one));
  if (!first) return hours;
  if (!hours) return old;
  const [part] = hours;
  if (part?.from !== undefined && hours.length === 1 && first.from === undefined) {
    const clock = within(first.clock, part.from);
    return [Math.abs(clock - part.clock) > AROUND ? part : { ...first, clock, isOpen: false }];
  }
  const least = first.clock < MORNING ? 0 : MORNING;
  const from = Math.max(least, Math.min(HALF_A_DAY, first.clock - HALF_A_DAY / 2));
  const read = hours.map(({ clock, isOpen, minutes = first.minutes, ...one }) => ({
    ...one,
    clock: isOpen ? within(clock, from) : clock,
    minutes,
  }));
  // "改成九点半" leaves what is in the morning.
  const [moved] = read;
  if (!moved || read.length > 1) return read;
  const away = ({ clock }: Hour) => Math.abs(clock - moved.clock);
  const closest = Math.min(...old.map(away));
  return old.map((one) => (away(one) === closest ? moved : one));
}

/** The same after some more was said of it. */
export function filled(old: Slots, next: Slots): Slots {
  const { longer, shift = 0 } = next;
  const was = old.hours?.[0]?.minutes ?? old.minutes;
  const minutes = next.minutes ?? (longer && (was ?? USUAL_MINUTES) + longer);
  // A plan without any hour is of the evening.
  const usual = old.isPlan && next.hours ? [{ clock: EVENING, from: EVENING }] : [];
  const hours = (old.hours ?? usual).map((one) => (minutes ? { ...one, minutes: undefined } : one));
  // "六点关门，提前半小时"
  const later = (one: Hour) => ({ ...one, clock: one.clock + (shift % A_DAY) });
  return given({
    title: next.title ?? old.title,
    days: daysAfter(old, next),
    hours: hoursAfter(hours, next.hours, old.title)?.map(later),
    minutes: minutes ?? old.minutes,
    ahead: next.ahead ?? old.ahead,
    never: next.never ? [...(old.never ?? []), ...next.never] : old.never,
    isPlan: old.isPlan,
  });
}

import { grouped } from '@/lib/grouped';
import { dayAfter, daysBetween, today, weekdayOf } from '../../schedules/schedules';
import { read, type Told } from '../learnt/read';
import {
  type Around,
  hasObject,
  isPlanned,
  onceOf,
  pointedAt,
  type Spoken,
  seriesIn,
  takesAway,
} from '../pointing';
import { isNamed, planIn, type Standing } from '../standing';
import { clockAt, minuteOf } from './in-words';
import { daysOf, inOrder } from './occasions';
import { A_DAY, EVERY_DAY, isBegin, type Time, timesIn } from './times';
import { corrected, isAlike } from './titles';
import { hasDay, hasHour, hoursAfter, isEnd, isThen, type When, whensIn } from './whens';

/** What some words of a message say of something that stands there: which it is, and how it is to be instead. */
type Change = Spoken & { next: Time[]; title: string };

const [A_WEEK, WORKDAYS] = [7, 5];
/** In minutes. */
const SHORTEST = 10;
const BREAK = /[\s，,。；;！!]/;
/** Beside "那个" and "的" */
const SAYS = /[^\s，,。；;！!的那这个次节趟把都也就还是和跟与及、]/;
/** "平时不变", "早上药照吃" */
const STAYS = /不[动变改]|照[旧常吃打跑做去洗]|别[动删]|还是?要|留[着下]|保留/;
const ONLY = /只[有要能留剩上去学]|就[要留]|留下|留着.*(?:别的|其[他它余]|剩下)|[就光](?=周|工作日|每)/;
const OTHERS = /别的|其[他它余]|剩下/;
/** "后面的改到五点" tells more than that the hour doesn't suit. */
const MOVES = /[改换推挪移调提延到成吧加减]|[多少早晚](?!上)/;
/** "钟点不变" */
const ONLY_DAYS = /日子|哪天|[点间]不变/;
/** "周三的", "四点那个", but not "晚上的哈" */
const POINTS = /^(?:的(?![哈啊吧呢呀哦嘛了\s，。]|时候|$)|[那这][个次节趟])/;
/** "这两天", "二四" */
const NO_TITLE = /^(?:.?|[这那].*|[一二三四五六日天]+)$/;
const SWAPS = /对调|互换|调换|交换|换[一个]?下|换换|换个/;
/** "这俩换一下 先写作业" */
const OF_BOTH = /[两俩].*(?:对调|换)/;
const LONGER = /(?:(?<![最顶至不])多|加|延长)[^\s，,到成]?$/;
const SHORTER = /(?:[少减]|缩短)[^\s，,到成]?$/;

const isHour = ({ clock }: Time) => clock !== undefined;
/** "十点才睡 挪到十点十分吧": of several hours, the one to which it is moved. */
function lastHour(next: Time[], said: string) {
  const hours = next.filter(isHour);
  const last = hours.findLast(({ index }) => /[到成是]$/.test(said.slice(0, index)));
  return last && hours.every(({ end }) => end <= last.end && !/^[到至和、]/.test(said.slice(end)))
    ? next.filter((time) => time === last || !isHour(time))
    : next;
}

/** "周日休息 时间也改到九点" */
const endsOff = (between: string) =>
  /^[^\s，,。；;！!]*(?:休息|不[学上去要])[^\s，,。；;！!]*[\s，,。；;！!]/.test(between);
/** The parts of a message that each speak of something else. */
function changesIn({ said, untimed, parts, names }: Told, isOpen: boolean): Change[] {
  const changes: (Change & { from: number; end: number })[] = [];
  const begin = (from: number) => {
    const change = { text: '', words: '', names: [], now: [], next: [], title: '', from, end: from };
    changes.push(change);
    return change as (typeof changes)[number];
  };
  for (const { is, text, time, index, end } of parts) {
    const [clause = ''] = said.slice(said.slice(0, index).search(/[^\s，,。；;！!]*$/)).split(BREAK);
    // "这两天" are those that were told.
    const isTheSame =
      !!time?.lasts && !time.day && /[这那]/.test(said.slice(Math.max(0, index - 1), index + 1));
    const isOnce = !!time?.times && /[这那]/.test(said.slice(Math.max(0, index - 1), end));
    if (is === 'until' || isTheSame || isOnce || STAYS.test(clause)) continue;
    // "四点的晚半小时"
    const refers = /never|wrong/.test(is) || (!!time && POINTS.test(said.slice(end)));
    let last = changes.at(-1);
    const between = said.slice(last?.end, index);
    const clauseBefore = between.slice(between.search(/[^\s，,。；;！!]*$/));
    const isOther = !!time && BREAK.test(between) && (hasObject(clauseBefore) || endsOff(between));
    // "从下周一开始瑜伽改到八点" says when before it says what.
    const isFirst = !!last && !last.names.length && !last.now.length && !BREAK.test(between);
    const isTold =
      !!last &&
      ((last.next.length > 0 && !isFirst) || !!last.title || (BREAK.test(between) && SAYS.test(between)));
    // "是周五不是周四"
    if (!last || (refers && isTold && !/不是\s*$/.test(between)) || isOther)
      last = begin(last ? index - between.length + between.search(/[^\s，,。；;！!]*$/) : 0);
    if (time) last[refers ? 'now' : 'next'].push(time);
    else if (is === 'wrong') last.names.push(text);
    // "周六别排学习了 要陪孩子" tells why.
    else if (
      isOpen ||
      !(last.now.length || last.next.length) ||
      !BREAK.test(between) ||
      /[是叫成]/.test(between)
    )
      last.title += NO_TITLE.test(text.trim()) ? '' : text;
    last.end = end;
  }
  if (!changes.length) begin(0);
  return changes.map((one, place) => {
    const [clause = ''] = untimed.slice(one.end).split(BREAK);
    const text = said.slice(one.from, changes[place + 1]?.from);
    const known = one.names.length
      ? []
      : names.filter((name) => text.includes(name) && !one.title.includes(name));
    return {
      ...one,
      text,
      names: [...one.names, ...known],
      words: one.end ? untimed.slice(one.from, one.end) + clause : untimed,
      next: lastHour(one.next, said),
    };
  });
}

/** "周一的挪周二", "三点那个改四点半": what is there at the first of these times is to be at the other. */
function withNow(change: Change, around: Around, said: string): Change {
  const found = pointedAt(change, around, said);
  const time = change.next.find((time) => {
    if (isBegin(said, time)) return false;
    const [when] = whensIn(said, [time]);
    const isOne = !time.every && (time.on?.length ?? 1) === 1;
    const isLength = !!time.minutes && change.next.some((other) => other !== time && other.minutes);
    if (isLength) return around.all.some(({ minutes }) => minutes === time.minutes);
    const isSo = (one: Standing) =>
      !!when && (hasHour(when) ? one.timeStart !== undefined : hasDay(when)) && isThen(when)(one);
    return isOne && (found.length ? found : around.all).some(isSo);
  });
  const next = change.next.filter((one) => one !== time);
  return time && (next.length || change.title) ? { ...change, now: [...change.now, time], next } : change;
}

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
  return daysOf({ ...when, every: pattern, lasts: isSeries || lasts || until ? length : undefined }, from);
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
    if (clock === undefined) return { ...one, date, minutes: lasts };
    const begin = clock + (when.shift ?? 0);
    const day = dayAfter(date, Math.floor(begin / A_DAY));
    const start = ((begin % A_DAY) + A_DAY) % A_DAY;
    const until =
      when.endsAt && hoursAfter([{ clock: start }], { days: [], clocks: [when.endsAt] })[0]?.clock;
    const length = until !== undefined && until > start ? until - start : lasts;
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

/**
 * Of what is on many days, those of which a message says only how they are to be: "周末每天两小时", and "从下周一开始改到
 * 早上十点", which leaves what is before. None where it says when they are to be; what was only offered may begin later.
 */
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

/** The same entries when it was said anew when they are to be; in a usual week, one day means that alone. */
function movedTo(entries: Standing[], next: Time[], said: string, until?: string, isAnyWeek = false) {
  const longer = longerBy(said, next);
  // "不对 还是周日吧" is the next one.
  const isBack = ({ index }: Time) => said.slice(0, index).endsWith('还是');
  const whens = whensIn(
    said,
    next.map((time) => (isBack(time) ? { ...time, again: undefined } : time)),
    daysIn(entries).length > 1,
  );
  // "周四七点，周五九点，各半小时，学两周"
  const { minutes, lasts = 0, until: end } = whens.at(-1) ?? {};
  const ofAll = { minutes, until: end, ...(lasts >= A_WEEK && { lasts }) };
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

/** Two things, or two days, take each other's times. */
function swapped(entries: Standing[], { names, now, next }: Change, said: string): Standing[] {
  const groups =
    names.length > 1
      ? names.map((name) => entries.filter(({ title }) => isAlike(title, name)))
      : [...now, ...next].length > 1
        ? [...now, ...next].map((time) => entries.filter(isThen(whensIn(said, [time])[0] as When)))
        : seriesIn(entries);
  const [some = [], others = []] = groups;
  const placeOf = (one: Standing) => others[some.indexOf(one)] ?? some[others.indexOf(one)];
  return entries.map((one) => {
    const { date, timeStart, timeEnd, minutes } = placeOf(one) ?? one;
    const isSameDay = one.title === placeOf(one)?.title && one.timeStart !== timeStart;
    if (ONLY_DAYS.test(said)) return { ...one, date };
    return { ...one, timeStart, timeEnd, minutes, ...(!isSameDay && { date }) };
  });
}

const untilIn = ({ said, parts }: Told) => {
  const last = parts.findLast(({ is }) => is === 'until');
  const { day, lasts } = last?.time ?? {};
  // "还有三十天考试"
  const due = day ?? (lasts && dayAfter(today(), lasts));
  return last && due ? dayAfter(due, isEnd(said, last, true) ? 0 : -1) : undefined;
};

/** A usual week after the first message that says when there is time. */
export function weekAfter(week: Standing[], told: Told): Standing[] | undefined {
  const { said, parts } = told;
  const timesOf = (role: string) => parts.flatMap(({ is, time }) => (is === role && time ? time : []));
  const [next, never] = [timesOf('then'), timesOf('never')];
  const until = untilIn(told);
  if (!next.length && !never.length && !until) return;
  const moved = next.length || until ? movedTo(week, next, said, until, true) : week;
  // "五点到七点要做饭" takes nothing away that has no hour yet, nor "周一到周五上班" the evenings.
  const isOfEvening = whensIn(said, next).some(hasHour);
  const busy = whensIn(said, never).filter(
    (when) => hasDay(when) && !(isOfEvening && !hasHour(when) && when.every?.length === WORKDAYS),
  );
  return inOrder(moved).filter((one) => !busy.some((when) => isThen(when)(one)));
}

type Step = Change & { isOff: boolean };
const refers = ({ names, now }: Change) => names.length > 0 || now.length > 0;

/** What a message does, part by part, and what it only tells beside: "那天要出车". */
function stepsIn(told: Told, around: Around): { steps: Step[]; reason?: Change } {
  const { all, last } = around;
  const { said, wish, names } = told;
  const isOpen = all.some((one) => one.of === last && !isNamed(one));
  const isOfPlan = last ? !!planIn(last) : all.every(({ of }) => !of);
  // "周末让我多睡会儿", of what is on all days, tells when it isn't to be.
  function isSo({ words, title, next, ...one }: Change) {
    if (title || !next.length || /[改换推挪移调提延到成]/.test(words)) return false;
    const areDays = next.every(
      (time) => time.day && !(time.clock ?? time.minutes ?? time.every ?? time.shift) && !isBegin(said, time),
    );
    const all = areDays ? pointedAt({ ...one, words }, around, said) : [];
    const some = areDays ? pointedAt({ ...one, words, now: [...one.now, ...next] }, around, said) : [];
    return some.length > 0 && some.length < all.length;
  }
  const changes = changesIn(told, isOpen).map((one) =>
    isSo(one) && !ONLY.test(one.text) ? { ...one, now: [...one.now, ...one.next], next: [] } : one,
  );
  const isAlone = changes.length === 1;
  // "一小时坐不住 每天半小时吧"
  const tells = (one: Change) =>
    !!one.title ||
    SWAPS.test(one.text) ||
    (one.next.length > 0 && (isAlone || refers(one) || MOVES.test(one.words)));
  function isOff(one: Change, place: number) {
    if (untilIn(told) || (tells(one) && !(isAlone && wish === 'declines'))) return false;
    if (isAlone && wish === 'declines') return true;
    const isLast = !changes.slice(place + 1).some(tells);
    // "周日我要休息" is enough where nothing is settled, yet.
    const some = pointedAt(one, around, said);
    const isFree = isOfPlan || last?.status === 'pending' || (some.length > 0 && some.every(isPlanned));
    if (isLast && isFree && whensIn(said, one.now).some(hasDay)) return true;
    const isRefused = isLast || /declines|entry/.test(read(one.text, 'reminder', undefined, names).wish);
    return refers(one) && takesAway(one.text) && isRefused;
  }
  const offs = changes.filter(isOff);
  const steps = changes.filter((one) => tells(one) || !!untilIn(told) || offs.includes(one));
  return {
    steps: (steps.length ? steps : changes.slice(0, 1)).map((one) => ({ ...one, isOff: offs.includes(one) })),
    reason: changes.find((one) => !steps.includes(one) && refers(one)),
  };
}

/** Which entries a step is for, and how these are to be. */
function aimOf(step: Step, reason: Change | undefined, around: Around, told: Told) {
  const { said } = told;
  // "只学到1月2号" says how long.
  const isLimited = !!untilIn(told) || whensIn(said, step.next, true).some(({ until }) => until);
  const isOnly = ONLY.test(step.text) && !isLimited;
  const isDay = (time: Time) => whensIn(said, [time]).some(hasDay) && time.every !== EVERY_DAY;
  const days = step.next.filter(isDay);
  const own: Change = isOnly
    ? { ...step, now: days.length ? days : step.now, next: step.next.filter((time) => !isDay(time)) }
    : step.isOff
      ? { ...step, now: [...step.now, ...step.next], next: [] }
      : OF_BOTH.test(step.text)
        ? { ...step, names: [], title: '', words: '' }
        : withNow(step, around, said);
  const of = (one: Change) => onceOf(pointedAt(one, around, said), one, around.all, step.isOff);
  // "孩子放学晚 改到五点", "周一要补觉 除了看牙都不去了"
  const isWhy = reason && !own.now.length;
  const because = isWhy ? of({ ...own, names: [...own.names, ...reason.names], now: reason.now }) : [];
  // Whoever calls something off and names a day, be it in passing, hardly means all others, too.
  const isOpen = step.isOff && !whensIn(said, own.now).some(hasDay);
  const named = isOpen ? timesIn(said).filter(({ day, every }) => day ?? every) : [];
  const then = named.length ? of({ ...own, now: [...own.now, ...named] }) : [];
  const some = because.length ? because : then.length ? then : of(own);
  // "熄灯是十一点 往后挪半小时" tells nothing of what it moves, and "明天就要交" when it is to be.
  const isBeside = !step.isOff && !POINTS.test(said.slice(own.now[0]?.end));
  if (some.length || !own.now.length || !isBeside) return { some, own, isOnly };
  const next = own.next.length || own.title ? own.next : own.now;
  return { some: of({ ...own, now: [] }), own: { ...own, next }, isOnly };
}

/** The same entries after a step. */
function after(meant: Standing[], change: Change, said: string, until?: string) {
  if (SWAPS.test(change.text) && !change.title) return swapped(meant, change, said);
  return [...grouped(meant, ({ of }) => of).values()].flatMap((ofCard) => {
    const titleOf = (one: Standing) =>
      isPlanned(one) || !isNamed(one)
        ? change.title || one.title
        : corrected(one.title, change.names[0] ?? '', change.title);
    const renamed = ofCard.map((one) => ({ ...one, title: titleOf(one) }));
    const news = movedTo(renamed, change.next, said, until);
    // "提前到周日", of what is on a Monday
    const isLater = news.length === 1 && (news[0]?.date ?? '') > (ofCard[0]?.date ?? '');
    return /提前/.test(change.text) && isLater
      ? news.map((one) => ({ ...one, date: dayAfter(one.date, -A_WEEK) }))
      : news;
  });
}

/** What goes where only some of it stays: "瑜伽只上周三的" leaves the dentist alone, who stands on the same card. */
function besides(some: Standing[], all: Standing[], { text, next }: Change) {
  const rest = all.filter((one) => !some.includes(one));
  if (OTHERS.test(text)) return rest;
  const ofCard = rest.filter(({ of }) => some.some((one) => one.of === of));
  const alike = ofCard.filter(({ title }) => some.some((one) => one.title === title));
  return alike.length || next.length ? alike : ofCard;
}

/** How all that stands there is after a message that changes some of it; else of what it may speak. */
export function changedBy(around: Around, told: Told): { after: Standing[] } | { among: Standing[] } {
  // "支部会别动 另外两个提前一小时": what is to stay is out of question.
  const staying = told.said.split(BREAK).filter((clause) => STAYS.test(clause));
  const stays = (name: string) => staying.some((clause) => clause.includes(name));
  const kept = around.all.filter(({ title }) =>
    told.names.some((name) => stays(name) && isAlike(title, name)),
  );
  if (kept.length && kept.length < around.all.length) {
    const others = around.all.filter((one) => !kept.includes(one));
    const without = (text: string) =>
      staying.reduce((rest, clause) => rest.replace(clause, ' '.repeat(clause.length)), text);
    const changed = changedBy(
      { ...around, all: others },
      {
        ...told,
        names: told.names.filter((name) => !stays(name)),
        said: without(told.said),
        untimed: without(told.untimed),
        parts: told.parts.filter(
          ({ index }) => without(told.said).slice(index).trim() !== '' && without(told.said)[index] !== ' ',
        ),
      },
    );
    return 'after' in changed ? { after: inOrder([...kept, ...changed.after]) } : changed;
  }
  const { steps, reason } = stepsIn(told, around);
  if (process.env.DBG)
    console.log(
      told.parts.map((p) => p.is + p.text),
      told.names,
      steps.map((s) => [s.text, s.now.length, s.next.length, s.names, s.title, s.isOff]),
    );
  const { said } = told;
  let { all } = around;
  const anew = new Set<Standing>();
  for (const [place, step] of steps.entries()) {
    const { some, own, isOnly } = aimOf(step, reason, { ...around, all }, told);
    if (!some.length && !place) return { among: all };
    const others = isOnly && some.length ? besides(some, all, own) : [];
    const isSettled = step.isOff || !some.length || (isOnly && !own.next.length);
    const news = isSettled ? [] : after(some, own, said, untilIn(told));
    // What is once isn't lost by being moved: "多玩一天 返程往后推一天".
    const isLost = !isSettled && news.length < some.length && seriesIn(some).length === some.length;
    if (isLost && steps.length === 1) return { among: some };
    if (isLost) continue;
    // "周三的改到两点 周三下午都没课" tells why.
    const gone = (isOnly ? others : step.isOff ? some : isSettled ? [] : some).filter(
      (one) => !step.isOff || !anew.has(one),
    );
    for (const one of news) anew.add(one);
    all = [...all.filter((one) => !gone.includes(one)), ...news];
  }
  return { after: inOrder(all) };
}

/** "再加一个晚上九点的", "周四也想加一节瑜伽，时间一样": like what it names, or like the last of it. */
export function addedBy(around: Around, { said, untimed, parts, names }: Told): Standing[] {
  const next = parts.flatMap(({ time }) => time ?? []);
  const title = parts.find(({ is }) => is === 'thing')?.text;
  const like = seriesIn(pointedAt({ text: '', words: untimed, names, now: [] }, around, said)).at(-1) ?? [];
  const news = movedTo(
    like.map((one) => ({ ...one, title: title && !names.includes(title) ? title : one.title })),
    next,
    said,
  );
  // "周末也要" begins in this week, where that is still ahead.
  const [first] = inOrder(news);
  const before = first && like.length > 1 && !isPlanned(first) ? dayAfter(first.date, -A_WEEK) : '';
  const sooner = news.map((one) => ({ ...one, date: dayAfter(one.date, -A_WEEK) }));
  return inOrder([
    ...sooner.filter(({ date }) => before && date > today() && date < (first?.date ?? '')),
    ...news,
  ]);
}

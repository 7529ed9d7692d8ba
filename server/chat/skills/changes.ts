import { grouped } from '@/lib/grouped';
import { dayAfter, daysBetween, today, weekdayOf } from '../../schedules/schedules';
import { type Part, saysMore, type Told } from '../learnt/read';
import { type Entry, isNamed } from '../standing';
import { knownIn } from '../subject';
import { clockAt, minuteOf } from './in-words';
import { daysOf, inOrder } from './occasions';
import { A_DAY, EVERY_DAY, isBegin, type Time } from './times';
import { corrected, isAlike } from './titles';
import { hasDay, hasHour, hoursAfter, isEnd, isThen, type When, whensIn } from './whens';

/** What a message speaks of as it is now, and how that is to be instead; where it says nothing of that, it isn't to be. */
type Change = { now: Time[]; called: string[]; next: Time[]; title: string; from: number; end: number };

const A_WEEK = 7;
const BREAK = /[\s，,。；;！!]/;
/** "是周五不是周四" */
const DENIES = /不是\s*$/;
/** Another clause, which names nothing anew */
const isApart = (between: string) => BREAK.test(between) && !/[是叫成]/.test(between);
const EXCEPT = /除了?[^\s，,。；;]*$/;
/** "其他不变", "周三不动" */
const STAYS = /^[^，,。；;]{0,3}(?:不[动变改]|照[旧常]|别动)/;
const ONLY = /就[行好]|只|留(?!着)|[就光](?=周|工作日|每)/;
const SWAPS = /对调|互换|调换|交换|换一下/;
const LONGER = /(?:(?<![最顶至不])多|加|延长)[^\s，,]?$/;
const SHORTER = /(?:[少减]|缩短)[^\s，,]?$/;
const PLACES = /(?:第([一二三四五])|(前[面一头]|头一)|(最后|后[面一]))[那一]?[个条次项]/;
/** In minutes. */
const SHORTEST = 10;

/** Which parts of a message tell of entries as they are. */
function nowIn({ said, parts, wish }: Told, all: Entry[]) {
  const ofName = all.filter(({ title }) => parts.some(({ time, text }) => !time && isAlike(title, text)));
  const entries = ofName.length ? ofName : all;
  const isSo = ({ is, time }: Part) => {
    const [when] = time ? whensIn(said, [time]) : [];
    const isOne = !time?.every && (time?.on?.length ?? 1) === 1 && !when?.begins;
    // "每周四的网课改到晚上8点"
    const areSameDays =
      !!time?.every &&
      time.every !== EVERY_DAY &&
      entries.every(({ date }) => time.every?.includes(weekdayOf(date)));
    return (
      !!when &&
      (hasDay(when) || hasHour(when)) &&
      (isOne || areSameDays || is === 'never') &&
      entries.some(isThen(when))
    );
  };
  // "做真题挪" is "做真题", too.
  const isThere = (name: string) =>
    entries.some(({ title }) => title.includes(name) || name.slice(0, -1) === title);
  // "晚上的" is when it is to be, where nothing is in the evening.
  const isAnew = !saysMore(said, parts) && parts.every((one) => one.is === 'never' && !isSo(one));
  const isSettled = entries.some(({ timeStart }) => timeStart !== undefined);
  const isOther = parts.some((one) => one.is === 'then' && !isSo(one));
  return parts.filter((one) => {
    if (isAnew) return false;
    if (one.is === 'thing') return isThere(one.text);
    // "周四改到晚上9点", where it is on Thursdays, "周三不去了", and "周三都要加班 周三就不用了"
    if (one.is === 'then')
      return (
        parts.some(({ is, text }) => is === 'never' && text === one.text) ||
        (isSettled && isOther && isSo(one)) ||
        (wish === 'declines' && !ONLY.test(said))
      );
    return true;
  });
}

function changesIn(told: Told, entries: Entry[], isUsual = false): Change[] {
  const { said, parts } = told;
  const now = nowIn(told, entries);
  const changes: Change[] = [];
  for (const part of parts) {
    const { is, text, time, index, end } = part;
    if (is === 'until') continue;
    const isNow = now.includes(part);
    let last = changes.at(-1);
    const isTold = !!last && (last.next.length > 0 || !!last.title);
    // "周日不学，每天晚上八点" tells of all days.
    const isOfAll =
      !!last?.now.length &&
      !!time &&
      !isNow &&
      (time.every === EVERY_DAY ||
        (time.lasts && !time.day) ||
        isBegin(said, time) ||
        (isUsual && !!time.day)) &&
      BREAK.test(said.slice(last.end, index));
    // "改成后天吧，明天写不完", but not "每晚八点，周日不学"
    const isOfLast =
      DENIES.test(said.slice(0, index)) ||
      (!isUsual &&
        !last?.now.length &&
        last?.next.some(
          (one) => (one.day && time?.day) || (one.clock !== undefined && time?.clock !== undefined),
        ));
    if (!last || isOfAll || (isNow && isTold && !isOfLast)) {
      last = { now: [], called: [], next: [], title: '', from: last ? last.end : 0, end };
      changes.push(last);
    }
    if (time) last[isNow ? 'now' : 'next'].push(time);
    else if (isNow) last.called.push(text);
    // "一点十分吧 还得洗碗" tells why.
    else if (
      !last.next.length ||
      !entries.length ||
      !entries.every(isNamed) ||
      !isApart(said.slice(last.end, index))
    )
      last.title += text;
    last.end = end;
  }
  return changes;
}

/** "第二个改成八点", "前面那个就行" */
function placed(entries: Entry[], said: string) {
  const [, number = '', first, last] = PLACES.exec(said) ?? [];
  const titles = [...grouped(entries, ({ title }) => title).values()];
  const all =
    titles.length > 1 ? titles : [...grouped(entries, ({ date, timeStart }) => date + timeStart).values()];
  return first ? all[0] : last ? all.at(-1) : all['一二三四五'.indexOf(number || '零')];
}

/** What has one of these names, or else at least a word of it: "背单词", of "回顾「单词」". */
function calledSo(entries: Entry[], names: string[]) {
  const alike = entries.filter(({ title }) => names.some((name) => isAlike(title, name)));
  return alike.length ? alike : entries.filter(({ title }) => names.some((name) => knownIn(name, title, 2)));
}

/** Which of them a change speaks of; none where it doesn't say so, or is of something else. */
function meantOf(
  entries: Entry[],
  { now, called, from, end }: Change,
  { said, untimed, parts }: Told,
  isUsual = false,
) {
  const whens = whensIn(said, now).filter((when) => hasDay(when) || hasHour(when));
  const titles = [...new Set(entries.map(({ title }) => title))];
  // "看牙改到三点", of "带孩子看牙" and "练瑜伽"
  const isNamed = titles.length > 1 && parts.length > 0 && !called.length;
  const name = isNamed ? knownIn(untimed.slice(from), titles.join('\n'), 2) : undefined;
  const meant = calledSo(entries, name ? [...called, name] : called);
  const ofName = meant.length ? meant : entries;
  const ofPlace = placed(ofName, said.slice(from)) ?? ofName;
  const some = whens.length ? ofPlace.filter((one) => whens.some((when) => isThen(when)(one))) : ofPlace;
  const isExcept = EXCEPT.test(said.slice(0, now[0]?.index ?? end));
  if (isExcept && !isUsual) return entries.filter((one) => !some.includes(one));
  return some.length < entries.length || meant.length ? some : [];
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
  const isRun = span === old.length && !(span === 5 && weekdayOf(first) === 1);
  const length =
    lasts || (until ? daysBetween(from, until) + 1 : isRun ? span : Math.ceil(span / A_WEEK) * A_WEEK);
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
function hoursOn(date: string, ofDay: Entry[], when: When, longer: number): Entry[] {
  const old = ofDay.flatMap(({ timeStart, minutes }) =>
    timeStart === undefined ? [] : [{ clock: minuteOf(timeStart), minutes }],
  );
  const hours = hoursAfter(old, when);
  return Array.from({ length: Math.max(hours.length, ofDay.length) }, (_, place): Entry => {
    const one = ofDay[place] ?? (ofDay[0] as Entry);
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

const daysIn = (entries: Entry[]) => [...grouped(entries, ({ date }) => date)];

type How = {
  /** Nothing was said of when until now, so that one day means that alone. */
  isUsual?: boolean;
  /** What is written already moves once, where somebody says why. */
  isWritten?: boolean;
  /** These are days of a plan, called by what is learnt then. */
  isPlan?: boolean;
};

/** The same entries when it was said anew when they are to be. */
function movedTo(entries: Entry[], { next }: Change, said: string, until: string | undefined, how: How) {
  const longer = longerBy(said, next);
  // "不对 还是周日吧" is the next one.
  const isBack = ({ index }: Time) => said.slice(0, index).endsWith('还是');
  const whens = whensIn(
    said,
    next.map((time) => (isBack(time) ? { ...time, again: undefined } : time)),
  );
  // "周四七点，周五九点，各半小时"
  const { minutes } = whens.at(-1) ?? {};
  return whens.reduce<Entry[]>((all, when, place) => {
    // "平时半小时，周末一小时", "周末每天两小时"
    const isUsual = !!how.isUsual && !place;
    const isOfSome = !isUsual && !!when.minutes && hasDay(when) && !hasHour(when) && when.every !== EVERY_DAY;
    const some = isOfSome ? all.filter(isThen(when)) : [];
    if (some.length && some.length < all.length)
      return all.map((one) => (some.includes(one) ? { ...one, minutes: when.minutes } : one));
    const days = daysIn(all);
    const dates = datesAfter(
      days.map(([date]) => date),
      { ...when, until: when.until ?? ((when.lasts ?? 0) < A_WEEK ? until : undefined) },
      isUsual,
    );
    const anew = dates.flatMap((date, at) =>
      hoursOn(date, days[at % days.length]?.[1] ?? [], { minutes, ...when }, longer),
    );
    const isThere = ({ date }: Entry) => anew.some((one) => one.date === date);
    return place ? [...all.filter((one) => !isThere(one)), ...anew] : anew;
  }, entries);
}

/** "周四和周五对调": each takes the other's day and hour, or only the hour where that tells them apart. */
function swapped(entries: Entry[], { now, next, called }: Change, said: string) {
  const groups =
    called.length > 1
      ? called.map((name) => entries.filter(({ title }) => isAlike(title, name)))
      : [...now, ...next].map((time) => entries.filter(isThen(whensIn(said, [time])[0] as When)));
  const [some = [], others = []] = groups.length === 2 ? groups : entries.map((one) => [one]);
  const inPlaceOf = (one: Entry, { date, timeStart, timeEnd, minutes }: Entry) =>
    one.title === other(one)?.title && one.timeStart !== timeStart
      ? { ...one, timeStart, timeEnd, minutes }
      : { ...one, date, timeStart, timeEnd, minutes };
  const other = (one: Entry) => others[some.indexOf(one)] ?? some[others.indexOf(one)];
  return entries.map((one) => {
    const place = other(one);
    return place ? inPlaceOf(one, place) : one;
  });
}

const untilIn = ({ said, parts }: Told) => {
  const last = parts.findLast(({ is }) => is === 'until');
  const { day, lasts } = last?.time ?? {};
  // "还有三十天考试"
  const due = day ?? (lasts && dayAfter(today(), lasts));
  return last && due ? dayAfter(due, isEnd(said, last) ? 0 : -1) : undefined;
};

/** Of what is written already, what a change is for. */
function meantNow(some: Entry[], { now, next }: Change, said: string, isNamed: boolean) {
  // "1月1号开始改成七点" leaves what is before.
  const begins = whensIn(said, next).find((when) => when.begins)?.days[0]?.day ?? '';
  const later = some.filter(({ date }) => begins && date >= begins);
  if (later.length && next.some(({ clock }) => clock !== undefined)) return later;
  // "周二晚上我有事，挪到早上7点" tells why, and that is only once.
  const isOnce =
    isNamed &&
    now.some(({ on }) => on?.length === 1) &&
    BREAK.test(said.slice(now[0]?.end, next[0]?.index).trim());
  return isOnce ? some.filter(({ date }) => date === some[0]?.date) : some;
}

/** How entries stand after a message that changes some or all of them; nothing where it doesn't say how. */
export function changedBy(entries: Entry[], told: Told, how: How = {}): Entry[] | undefined {
  const { said } = told;
  const until = untilIn(told);
  const found = changesIn(told, entries, how.isUsual);
  // "背单词改到七点，开会改到两点", of which only the first is among these
  const isOfThese = ({ called }: Change) => !called.length || calledSo(entries, called).length > 0;
  const changes =
    found.some(({ called }) => called.length) && found.some(isOfThese) ? found.filter(isOfThese) : found;
  const isMove = ({ next, title, now }: Change) => next.length > 0 || !!title || (!!until && !now.length);
  const isOfAll = !changes.length && (PLACES.test(said) || SWAPS.test(said));
  if (isOfAll || (until && !changes.some(isMove)))
    changes.unshift({ now: [], called: [], next: [], title: '', from: 0, end: said.length });
  if (!changes.length) return;
  const [first] = changes;
  if (first && SWAPS.test(said)) return inOrder(swapped(entries, first, said));
  let left = entries;
  let moved: Entry[] = [];
  for (const change of [...changes.filter(isMove), ...changes.filter((one) => !isMove(one))]) {
    const all = isMove(change) ? left : [...left, ...moved];
    // "周一到周五上班，晚上有空"
    const named = how.isUsual && isMove(change) ? [] : meantOf(all, change, told, how.isUsual);
    const then = whensIn(said, change.now).filter(hasDay);
    const ofThen = all.filter((one) => then.some((when) => isThen(when)(one)));
    const only = how.isUsual ? undefined : ONLY.exec(said.slice(change.from));
    const onlyThen = whensIn(
      said,
      change.next.filter(({ end }) => end > change.from + (only?.index ?? 0)),
    );
    const ofOnly = change.next.length
      ? all.filter((one) => onlyThen.some((when) => isThen(when)(one)))
      : named;
    const isOnly = !!only && ofOnly.length > 0 && ofOnly.length < all.length;
    if (!isMove(change) && !isOnly) {
      if (STAYS.test(said.slice(change.end))) continue;
      // "五点到七点要做饭" takes nothing away that has no hour yet.
      const isOpen = how.isUsual && change.now.some(({ clock }) => clock !== undefined);
      if (isOpen && named.every(({ timeStart }) => timeStart === undefined)) continue;
      // "把周日的都取消" may be all that there is.
      const gone = named.length ? named : ofThen;
      left = left.filter((one) => !gone.includes(one));
      moved = moved.filter((one) => !gone.includes(one));
      continue;
    }
    // "周二改成九点" speaks of none of what is on other days.
    const isOfNone = then.length > 0 && !ofThen.length && !named.length && all.length > 1;
    if (isOfNone && !isOnly && !how.isUsual) continue;
    const some = isOnly ? ofOnly : named.length ? named : [...left, ...moved];
    const meant = how.isWritten && !isOnly ? meantNow(some, change, said, named.length > 0) : some;
    left = isOnly ? [] : left.filter((one) => !meant.includes(one));
    moved = isOnly ? [] : moved.filter((one) => !meant.includes(one));
    const renamed = meant.map((one) => ({
      ...one,
      title: how.isPlan
        ? change.title || one.title
        : corrected(one.title, change.called[0] ?? '', change.title),
    }));
    moved.push(...movedTo(renamed, change, said, until, how));
  }
  return inOrder([...left, ...moved]);
}

/** "再加一个晚上九点的", "周六也要", "还有九点关煤气": like the last of them, but for what is said. */
export function addedTo(entries: Entry[], told: Told): Entry[] {
  const [{ next = [], title = '' } = {}] = changesIn(told, []);
  const last = entries.filter((one) => one.title === entries.at(-1)?.title);
  const change = { now: [], called: [], next, title, from: 0, end: 0 };
  const like = last.map((one) => ({ ...one, title: title || one.title }));
  return inOrder([...entries, ...movedTo(like, change, told.said, undefined, {})]);
}

import { dayAfter, today } from '../../schedules/schedules';
import { read, type Told } from '../learnt/read';
import {
  type Around,
  hasObject,
  isPlanned,
  OF_ALL,
  OF_ANYTHING,
  onceOf,
  PLACES,
  pointedAt,
  SOME_DAYS,
  type Spoken,
  takesAway,
} from './pointing';
import { isNamed, planIn, type Standing } from './standing';
import { A_DAY, EVERY_DAY, isBegin, type Time, timesIn } from './times';
import { hasDay, hasHour, isEnd, isThen, saysWhen, type When, whensIn } from './whens';

/** What some words of a message say of something that stands there: which it is, and how it is to be instead. */
export type Change = Spoken & { next: Time[]; title: string };

export const BREAK = /[\s，,。；;！!]/;
export const clausesIn = (said: string) =>
  [...said.matchAll(/[^\s，,。；;！!]+/g)].map(({ 0: text, index }) => ({ text, index }));
/** "平时不变", "早上药照吃" */
export const stays = (clause: string, names: string[]) =>
  read(clause, 'reminder', undefined, names).wish === 'keeps';
/** "只学周三", but not "只学1小时" */
const ONLY =
  /只[有要能留剩上去学](?!\D{0,3}[\d一二两三四五六十半]+ ?个?半?(?:小时|钟头|分钟|h))|就[要留]|留下|留着.*(?:别的|其[他它余]|剩下)|[就光](?=周|工作日|每)/;
/** "后面的改到五点" tells more than that the hour doesn't suit. */
const MOVES = /[改换推挪移调提延到成吧加减]|[多少早晚](?!上)/;
/** "周三的", "四点那个", but not "晚上的哈" */
const POINTS = /^(?:的(?![哈啊吧呢呀哦嘛了\s，。]|时候|$)|[那这][个次节趟])/;
/** "政治也跟着过去", "往后顺延" */
const ALONG = /也|跟着|一起|一块|顺延|依次/;
export const SWAPS = /对调|互换|调换|交换|换[一个]?下|换换|换个/;
export const GOES_THERE = /[挪移换调改放]过[去来]/;
const hasDate = ({ day }: Time) => !!day;
const LISTED = /^[、和跟与及]$/;
/** The parts of a message that each speak of something else. */
function changesIn({ said, untimed, parts, names }: Told, isOpen: boolean): Change[] {
  const changes: (Change & { from: number; end: number })[] = [];
  const begin = (from: number) => {
    const change = { text: '', words: '', names: [], now: [], next: [], title: '', from, end: from };
    changes.push(change);
    return change as (typeof changes)[number];
  };
  // "老孙不来了，老钱改到十点": what a clause calls off is meant, whatever else it is taken for.
  const left = clausesIn(said).flatMap((clause): Told['parts'] => {
    const isTold = parts.some(
      ({ index }) => index >= clause.index && index < clause.index + clause.text.length,
    );
    const text = names.find((name) => clause.text.includes(name));
    if (!text || isTold || !takesAway(clause.text) || stays(clause.text, names)) return [];
    const index = clause.index + clause.text.indexOf(text);
    return [{ is: 'wrong', text, index, end: index + text.length, goesOn: false }];
  });
  const all = parts.length ? [...left, ...parts].sort((one, other) => one.index - other.index) : parts;
  for (const { is, text, time, index, end } of all) {
    const [clause = ''] = said.slice(said.slice(0, index).search(/[^\s，,。；;！!]*$/)).split(BREAK);
    if (is === 'until' || stays(clause, names)) continue;
    // "四点的晚半小时"
    const refers = /never|wrong/.test(is) || (!!time && POINTS.test(said.slice(end)));
    let last = changes.at(-1);
    const between = said.slice(last?.end, index);
    const isTold = !!last && (last.next.length > 0 || BREAK.test(between));
    const isOther = !!time && BREAK.test(between) && hasObject(between.split(BREAK).at(-1) ?? '');
    // "1月1号开始背单词改到七点"
    const isOpened =
      !!last && !last.names.length && !last.title && last.next.every((one) => isBegin(said, one));
    // "是周五不是周四"
    if (!last || (refers && isTold && !isOpened && !/不是\s*$/.test(between)) || isOther)
      last = begin(last ? index - between.length + between.search(/[^\s，,。；;！!]*$/) : 0);
    if (time) last[refers ? 'now' : 'next'].push(time);
    else if (is === 'wrong') last.names.push(...(OF_ANYTHING.test(text) ? [] : [text]));
    // "第二天不行" tells its place.
    else if (is === 'never') continue;
    // "周六别排学习了 要陪孩子" tells why.
    else if (
      isOpen ||
      ![...last.now, ...last.next].length ||
      !BREAK.test(between) ||
      /[是叫成]/.test(between)
    )
      last.title += text;
    last.end = end;
  }
  if (!changes.length) begin(0);
  // "下周二晚上有空，把周三的挪过去"
  const [free, moved] = changes;
  if (free && moved && GOES_THERE.test(said.slice(moved.from)) && !free.now.length && !moved.next.length)
    changes.splice(0, 2, { ...moved, next: free.next });
  return changes.map((one, place) => {
    const [clause = ''] = untimed.slice(one.end).split(BREAK);
    const text = said.slice(one.from, changes[place + 1]?.from);
    // "大宝二宝打针都推迟一周"
    const known =
      one.names.length && !OF_ALL.test(text)
        ? []
        : names.filter(
            (name) => text.includes(name) && !one.title.includes(name) && !one.names.includes(name),
          );
    return {
      ...one,
      text,
      names: [...one.names, ...known],
      // How it is to be called doesn't tell what it is now.
      words: (one.end ? untimed.slice(one.from, one.end) + clause : untimed).replace(one.title, ''),
    };
  });
}

const ANEW = /(?:[换改调挪][成到为]|只[有能在学排]?|只能在|[就光])\s*$/;
/** Whether it names all days that something is to be on, and none on which it is now: "换成周二周四", "我只有周末有空". */
export const isAnew = ({ now, next }: Change, said: string) =>
  !now.length && next.length > 0 && ANEW.test(said.slice(0, next[0]?.index));

/** "周一的挪周二", "三点那个改四点半": what is there at the first of these times is to be at the other. */
function withNow(change: Change, around: Around, said: string): Change {
  const found = pointedAt(change, around, said);
  const time = change.next.find((time) => {
    // "周二的拆成两天，周二一小时周三一小时" has said which it is.
    if (isBegin(said, time) || (time.day && change.now.some(hasDate))) return false;
    const [when] = whensIn(said, [time]);
    const isOne = !time.every && (time.on?.length ?? 1) === 1;
    // "今晚有事，高数挪到明天上午吧"
    const isElsewhere = timesIn(said).some(
      (other) =>
        other.index < time.index &&
        !!other.day &&
        other.day !== time.day &&
        !change.next.some(({ index }) => index === other.index) &&
        found.some(isThen(whensIn(said, [other])[0] as When)),
    );
    if (time.day && isElsewhere) return false;
    const isSo = (one: Standing) =>
      !!when && (hasHour(when) ? one.timeStart !== undefined : hasDay(when)) && isThen(when)(one);
    return isOne && (found.length ? found : around.all).some(isSo);
  });
  // "周五周六可以八点半"
  const some = time ? [time] : [];
  for (const one of change.next)
    if (one.index === some.at(-1)?.end || LISTED.test(said.slice(some.at(-1)?.end, one.index)))
      if (one.day && time?.day && one !== time) some.push(one);
  const next = change.next.filter((one) => !some.includes(one));
  return time && (next.length || change.title) ? { ...change, now: [...change.now, ...some], next } : change;
}

/** By when something is to be over, as far as a message says so. */
export const untilIn = ({ said, parts }: Told) => {
  const ends = parts.filter(({ is }) => is === 'until');
  const last = ends.findLast(({ time }) => time?.day) ?? ends.at(-1);
  const { day, lasts } = last?.time ?? {};
  // "还有三十天考试"
  const due = day ?? (lasts && dayAfter(today(), lasts));
  return last && due ? dayAfter(due, isEnd(said, last, true) ? 0 : -1) : undefined;
};

/** `isAlong`: says only that it goes with what was told before it. */
export type Step = Change & { isOff: boolean; isAlong: boolean };
const refers = ({ text, names, now }: Change) => names.length > 0 || now.length > 0 || PLACES.test(text);

/** What a message does, part by part, and what it only tells beside: "那天要出车". */
export function stepsIn(told: Told, around: Around): Step[] {
  const { all, last } = around;
  const { said, wish } = told;
  const isOpen = all.some((one) => one.of === last && !isNamed(one));
  const isOfPlan = last ? !!planIn(last) : all.every(({ of }) => !of);
  const changes = changesIn(told, isOpen);
  const isAlone = changes.length === 1;
  const isAlong = ({ text, names, title }: Change) =>
    names.length > 0 && !title && ALONG.test(text) && !takesAway(text);
  // "一小时坐不住 每天半小时吧"
  const tells = (one: Change) =>
    !!one.title ||
    isAlong(one) ||
    SWAPS.test(one.text) ||
    (one.next.length > 0 && (isAlone || refers(one) || MOVES.test(one.words)));
  function isOff(one: Change, place: number) {
    if (isAlone && wish === 'declines') return true;
    // "从周三开始不去"
    const [from, ...more] = one.next;
    if (from && !more.length && !one.title && isBegin(said, from) && takesAway(said.slice(from.end)))
      return true;
    if (tells(one)) return false;
    const isLast = !changes.slice(place + 1).some(tells);
    // "周日我要休息" is enough where nothing is settled, yet.
    const some = pointedAt(one, around, said);
    const isFree = isOfPlan || last?.status === 'pending' || (some.length > 0 && some.every(isPlanned));
    if (isLast && isFree && whensIn(said, one.now).some(hasDay)) return true;
    return refers(one) && takesAway(one.text);
  }
  const offs = changes.filter(isOff);
  const steps = changes.filter((one) => tells(one) || offs.includes(one));
  return (steps.length ? steps : changes.slice(0, 1)).map((one, place) => {
    const step = { ...one, isOff: offs.includes(one), isAlong: place > 0 && isAlong(one) };
    const [{ lasts = 0, ...time } = { index: 0, end: 0 }, ...others] = [...one.now, ...one.next];
    if (!step.isOff || !lasts || SOME_DAYS.test(one.text) || others.length || time.day || time.every)
      return step;
    // "计划停三天" goes on after that, and "药停三天" is off from today.
    return pointedAt({ ...one, now: [] }, around, said).some(isPlanned)
      ? { ...step, isOff: false, now: [], next: [{ ...time, shift: lasts * A_DAY }] }
      : { ...step, now: [{ ...time, lasts, day: today() }], next: [] };
  });
}

/** Which entries a step is for, and how these are to be. */
export function aimOf(step: Step, around: Around, told: Told) {
  const { said } = told;
  // "只学到1月2号" says how long.
  const isLimited = whensIn(said, step.next, true).some(({ until }) => until);
  // The lessons of a plan go on, then, and of "只留周末的" no others stay.
  const anew = !step.isOff && isAnew(step, said) ? pointedAt(step, around, said) : [];
  const isLaid = anew.length > 0 && anew.every(({ subject }) => subject);
  const isOnly = ONLY.test(step.text) && !isLimited && !isLaid;
  const isDay = (time: Time) => whensIn(said, [time]).some(hasDay) && time.every !== EVERY_DAY;
  const days = step.next.filter(isDay);
  const own: Change = isOnly
    ? { ...step, now: days.length ? days : step.now, next: step.next.filter((time) => !isDay(time)) }
    : step.isOff
      ? { ...step, now: [...step.now, ...step.next], next: [] }
      : isLaid
        ? step
        : withNow(step, around, said);
  const of = (one: Change) => onceOf(pointedAt(one, around, said), one, around.all, step.isOff);
  // Whoever names a day, be it in passing, hardly means all others, too: "下周夜班，晚上的都改到上午".
  const isOpen = !whensIn(said, own.now).some(hasDay);
  const isNext = ({ index }: Time) =>
    !step.isOff && told.parts.some((part) => part.is === 'then' && part.index === index);
  const unnamed = told.names.reduce((rest, name) => rest.replaceAll(name, ' '.repeat(name.length)), said);
  const named = isOpen ? timesIn(unnamed).filter((time) => (time.day ?? time.every) && !isNext(time)) : [];
  const then = named.length ? of({ ...own, now: [...own.now, ...named] }) : [];
  // "除了周三 跳舞都不去了"
  const apart = whensIn(
    said,
    named.filter(({ index }) => /除了?\s*$/.test(said.slice(0, index))),
  ).filter(saysWhen);
  if (apart.length)
    return { some: of(own).filter((one) => !apart.some((when) => isThen(when)(one))), own, isOnly };
  return { some: then.length ? then : of(own), own, isOnly };
}

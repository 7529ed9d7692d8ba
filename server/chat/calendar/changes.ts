import { typedWordsOf } from '../../making/study/words';
import { dayAfter, daysBetween, sinceMonday, weekdayOf } from '../../schedules/schedules';
import type { ChatCard, Entry } from '../records';
import type { Turn } from '../turn';
import { entriesOf, inOrder, isOver, type Thing, thingsFrom, whenInWords } from './entries';
import { dateInWords, minuteOf } from './in-words';
import { type Days, filled, given, isEachDay, isThen, type Slots, saysDay } from './slots';
import { entriesIn, isNamed, planIn } from './standing';
import type { Step } from './things';
import { A_DAY, timesIn } from './times';
import { corrected } from './titles';

/** Something with the card on which it was offered, or stands there. */
export type Offered = Thing & { of: ChatCard };
/** What was said of what is offered stands on its card; whatever else is there is told from its entries. */
export function thingsOn(of: ChatCard): Offered[] {
  const told = of.status === 'pending' && (of.card_data.slots as Slots[] | undefined);
  if (told) return told.map((slots) => ({ of, slots, own: [] }));
  const ahead = inOrder(entriesIn(of)).filter((one) => !isOver(one));
  return thingsFrom(ahead, planIn(of)).map((one) => ({ ...one, of }));
}

export const entriesOn = ({ slots, own }: Thing) => (own.length ? own : entriesOf(slots));
export const isAt = (when: Slots[]) => (one: { date: string; timeStart?: string }) =>
  when.some((each) => isThen(each)(one));

/** What is then, of what a step speaks of. */
export function onlyThen(which: Slots[], { now }: Step, things: Offered[]): Slots[] {
  const isMeant = isAt(now);
  const found = things.flatMap(entriesOn).filter((one) => isAt(which)(one) && (!now.length || isMeant(one)));
  return found.length
    ? found.map(({ date }) => ({ days: { dates: [date] }, hours: which[0]?.hours }))
    : which;
}

/** Only then, as if somebody had said so. */
export const thenOf = ({ date, timeStart }: Entry): Slots => ({
  days: { dates: [date] },
  hours: timeStart ? [{ clock: minuteOf(timeStart) }] : undefined,
});

/** What the last reply has listed, and "这几天的都拿掉" means: of a long list, also what it only counts. */
export function listedIn({ talk, standing }: Turn): Entry[] {
  const said = talk.at(-1)?.content ?? '';
  const all = inOrder(standing.flatMap(entriesIn));
  const shown = all.filter((one) => said.includes(`- ${whenInWords(one)} ${one.title}`));
  const [, end] = /后面还有 \d+ 项，排到(.+?)。/.exec(said) ?? [];
  const rest = all.findLastIndex(({ date }) => dateInWords(date) === end) + 1;
  return shown.length && rest ? all.slice(all.indexOf(shown[0] as Entry), rest) : shown;
}

/** What a plan has on some day may be called by what is learnt then: "把周六的合同删掉", of a plan for 法考. */
export function byLesson(step: Step, things: Offered[]): Step {
  const isCalled = (title = '') => step.names.some((name) => title.toLowerCase().includes(name));
  if (!step.names.length || things.some(({ slots }) => isCalled(slots.title))) return step;
  const lessons = things
    .flatMap(({ own }) => own)
    .filter((one) => isCalled(one.title) && (!step.now.length || isAt(step.now)(one)));
  return lessons.length ? { ...step, names: [], now: lessons.map(thenOf) } : step;
}

const IN_TURN = /对调|互换|[调交]换一?下?/;
/** "1月5号晚上和7号晚上对调一下": each of the two gets the other's time. */
export function swapped(said: string, [step, ...others]: Step[], things: Offered[]): Step[] | undefined {
  if (!step || others.length || !IN_TURN.test(said)) return;
  const each = step.now.map((when) => things.flatMap(entriesOn).filter(isAt([when])));
  const [one, other] = each.flat();
  const areTwo = each.length === 2 && each.every(({ length }) => length === 1);
  // "3号和5号的对调", of what is the same on both, changes nothing.
  if (!one || !other || !areTwo) return step.next.length || step.wish !== 'changes' ? undefined : [];
  return [
    { ...step, now: [thenOf(one)], next: [thenOf(other)] },
    { ...step, now: [thenOf(other)], next: [thenOf(one)] },
  ];
}

/** "做题那个", "听力的那次" */
const THAT_ONE = /([\p{Script=Han}a-z]{2,8}?)的?那[个次项条节]/iu;
const MEANS_LITTLE = /复习|学习|提醒|安排|计划|任务|[的了学做看背刷练习上去]/g;
/** By which signs a message calls one that isn't called just so: "题", of "做题那个", for "刷选择题". */
function signsOf(said: string) {
  const [, called = ''] = THAT_ONE.exec(said.slice(timesIn(said).at(-1)?.end)) ?? [];
  const isThing = typedWordsOf(called).some(({ tag }) => /^[nv]/.test(tag));
  return isThing ? [...called.replace(MEANS_LITTLE, '')] : [];
}

const ALL = /[都全]|所有|[两俩三几]个|别的|其[他它余]/;
const THAT = /[这那]个/;
const ONCE = /(?<!第)一[次节回个]/;
const WHOLE = /日历|所有|清空/;
const LEARNING = /复习|学习|计划/;
/**
 * What a step speaks of: what it names, or else what was offered or spoken of last, or what is there at that time. Several
 * where that isn't clear.
 */
export function pointedAt(step: Step, every: Offered[], last: ChatCard | undefined, turn: Turn) {
  const { wish, now, next, isAside } = step;
  const areAll = ALL.test(turn.message);
  // "那个复习计划" isn't called by whatever else is 复习.
  const isOfPlan = /计划/.test(turn.message) && every.some(({ slots }) => slots.isPlan);
  const names = isOfPlan ? step.names.filter((name) => !LEARNING.test(name)) : step.names;
  const isOpen = last?.status === 'pending';
  // What was offered before that, and never taken, is meant only by its name, or where nothing else is then.
  const isLeft = ({ of }: Offered) =>
    of.status === 'pending' && of !== last && of.reply_id !== turn.proposed?.reply_id;
  const isOfTime = now.length > 0 && !every.some((one) => !isLeft(one) && entriesOn(one).some(isAt(now)));
  // "快递", of "取快递"
  const isNamed = ({ slots: { title = '' } }: Offered) => names.some((name) => title.includes(name));
  const isOnlyLeft = names.length > 0 && !every.some((one) => !isLeft(one) && isNamed(one));
  const known = isOnlyLeft || isOfTime ? every : every.filter((one) => !isLeft(one));
  // "明晚的复习" is no meeting of that evening.
  const isLearnt = ({ slots: { isPlan, title = '' } }: Offered) =>
    isPlan || ((!isOfPlan || names.length > 0) && LEARNING.test(title));
  const learnt = LEARNING.test(turn.message) ? known.filter(isLearnt) : [];
  const all = learnt.length ? learnt : known;
  const titlesOf = (things: Offered[]) => new Set(things.map(({ slots }) => slots.title)).size;
  // "都取消", after one thing was spoken of, is said of all in this sitting.
  const isOfSitting = areAll && !THAT.test(turn.message) && titlesOf(all.filter(({ of }) => of === last)) < 2;
  const isOfLast = ({ of }: Offered) => (isOfSitting ? turn.offers.includes(of) : of === last);
  const isThere = (thing: Offered) => entriesOn(thing).some(isAt(now));
  const signs = signsOf(turn.message);
  if (signs.length && !every.some((one) => isNamed(one) && (!now.length || isThere(one)))) {
    const then = every.filter((one) => !isLeft(one) && (!now.length || isThere(one)));
    const alike = then.filter(({ slots: { title = '' } }) => signs.every((sign) => title.includes(sign)));
    if (alike.length || then.length > 1)
      return { found: alike.length ? alike : then, isClear: alike.length === 1 };
  }
  // "清空日历" and "取消明天所有安排" are said of all that stands there.
  const isOfAll = !names.length && !isOpen && WHOLE.test(turn.message);
  const spokenOf = all.filter(names.length ? isNamed : isOfLast);
  const near = isOfAll || (!spokenOf.length && areAll) ? (names.length ? [] : all) : spokenOf;
  const there = now.length ? near.filter(isThere) : near;
  // "明天的背书改到后天" is said of whatever is learnt then, and shown before it is done.
  const isCalledSo = names.length > 0 && (!next.length || spokenOf.length > 0);
  const isAnywhere = now.length > 0 && !isCalledSo && !(isAside && near.length);
  const elsewhere = isAnywhere ? all.filter(isThere) : [];
  // "周日下午帮我空出来": whatever is there, or nothing
  const isFree = wish === 'declines' && now.length > 0 && !isOpen && !isAside;
  // "后天的改到7点", where none is then, and "取消一次" speak of one, and it isn't clear which.
  const isMissed = !there.length && !elsewhere.length && next.length > 0 && now.some(saysDay);
  const isOneOf = wish === 'declines' && !now.length && ONCE.test(turn.message);
  if ((isMissed || isOneOf) && near.flatMap(entriesOn).length > 1) return { found: near, isClear: false };
  const found = there.length ? there : elsewhere.length || isFree ? elsewhere : near;
  const cards = new Set(found.map(({ of }) => of)).size;
  if ((cards < 2 && titlesOf(found) < 2) || names.length > 1 || areAll || isFree)
    return { found, isClear: true };
  // Of two that are called the same, either may be meant; else the one that was spoken of last is.
  const late = found.filter(isOfLast);
  // "看牙" is no "看牙复查".
  const exact = found.filter(({ slots: { title = '' } }) => names.includes(title.toLowerCase()));
  if (new Set(exact.map(({ of }) => of)).size === 1) return { found: exact, isClear: true };
  // What one plan holds changes together.
  const isOne = cards < 2 && found.every(({ slots: { isPlan } }) => isPlan);
  if (!names.length) return { found, isClear: isOne || !next.some(({ hours }) => hours) };
  return titlesOf(found) > 1 && titlesOf(late) === 1
    ? { found: late, isClear: true, isGuessed: true }
    : { found, isClear: false };
}

/** "周三只学半小时", of what is on each day, speaks of Wednesdays. */
function ofSome(step: Step, slots: Slots): Step {
  const [{ days, ...more } = {}, ...others] = step.next;
  const isSome = !!days?.on && !!more.minutes && !more.hours && !others.length && saysDay(slots);
  return isSome ? { ...step, now: [{ days }], next: [more] } : step;
}

/** "3月起周三都改到周四": each in its own week. */
function inOwnWeek(step: Step): Step {
  const [[at], [to]] = [step.now, step.next];
  const [was, ...others] = at?.days?.on ?? at?.days?.every ?? [];
  const [day, ...more] = to?.days?.on ?? to?.days?.every ?? [];
  const isOne = step.now.length === 1 && step.next.length === 1 && !others.length && !more.length;
  if (!step.isEach || !isOne || was === undefined || day === undefined || was === day) return step;
  const { from, until, lasts } = { ...at?.days, ...given({ ...to?.days, on: undefined }) };
  const shift = A_DAY * (sinceMonday(day) - sinceMonday(was));
  const now = [{ days: { every: [was], from, until, lasts } }];
  return { ...step, now, next: [{ ...to, days: undefined, shift }] };
}

const A_YEAR = 366;
/** A plan without some of its days goes on as it was until it has as many again, or its exam comes. */
function goingOn({ dates = [], until = '9' }: Days = {}, isOff: (one: { date: string }) => boolean) {
  const weekdays = dates.map(weekdayOf);
  const apart = Math.min(...dates.slice(1).map((date, at) => daysBetween(dates[at] ?? date, date)));
  const all = dates.filter((date) => !isOff({ date }));
  let [last = ''] = dates.slice(-1);
  for (let days = 1, day = dayAfter(last, 1); all.length < dates.length && days < A_YEAR; days++) {
    if (day > until) break;
    if (daysBetween(last, day) >= apart && weekdays.includes(weekdayOf(day)) && !isOff({ date: day })) {
      all.push(day);
      last = day;
    }
    day = dayAfter(day, 1);
  }
  return all;
}

const HALF_A_WEEK = 3.5 * A_DAY;
/**
 * Which of some entries move, and how: "周四的都改到周三", said on a Wednesday evening, leaves the next one where it is, and so
 * does what would come after an exam. From Sundays to Tuesdays it is two days where that of the same week is over.
 */
function movable(some: Entry[], next: Slots[], isOwnWeek: boolean, until = '9'): [Entry[], Slots[]] {
  const isAhead = (one: Entry) => !isOver(one) && one.date <= until;
  const canMove = (one: Entry) =>
    next.every((then) => !then.shift || entriesOf(filled(thenOf(one), then)).every(isAhead));
  const able = some.filter(canMove);
  const isFar = isOwnWeek && next.some(({ shift = 0 }) => shift < -HALF_A_WEEK);
  if (isFar && able.length < some.length) {
    const later = next.map(({ shift = 0, ...one }) => ({ ...one, shift: shift + 2 * HALF_A_WEEK }));
    return movable(some, later, isOwnWeek, until);
  }
  return [able.length ? able : some, next];
}

/** What becomes of something after a step; nothing where all of it is called off. */
export function changed(thing: Thing, step: Step, isWritten: boolean): Thing[] {
  const { slots, own } = thing;
  const told = ofSome(step, slots);
  const { names, now, next: near } = inOwnWeek(told);
  const all = entriesOn(thing);
  const [able, next] = movable(all.filter(isAt(now)), near, now !== told.now, slots.days?.until);
  // "周三那节改到周四"
  const isNext = isWritten && step.isOne && now.length === 1 && !!now[0]?.days?.on;
  const meant = isNext ? able.slice(0, 1) : able;
  // "3月起周三都改到周四", of what is over by then
  if (now !== told.now && !meant.length) return [thing];
  const [first] = meant;
  const from = (some: typeof all) => thingsFrom(some, slots.isPlan ? slots.title : '');
  if (!next.length) {
    if (!now.length || (step.isAside && !meant.length)) return [];
    // "周一不去了" speaks of the next time alone, and "周一都不去" of each.
    const isOnce = isWritten && !step.isEach && now.length === 1 && now[0]?.days?.on?.length === 1;
    // What is called off on some day, or in some month, is taken out, and all else stays as it is.
    const isOfDays = ({ days }: Slots) => (days?.dates ?? days?.from) && !days.on;
    if (own.length && (isOnce || step.areThese || now.every(isOfDays)))
      return from(all.filter((one) => (isOnce ? one !== first : !meant.includes(one))));
    // "停三天" begins with the next, and a lesson of "周末晚上" is for another day.
    const begin = all[0]?.date;
    const since = ({ days, ...one }: Slots) => ({
      ...(slots.isPlan && days && (slots.hours ?? []).length < 2 ? {} : one),
      days: days?.lasts ? { from: begin, ...days } : days,
    });
    const never = now.map(since);
    if (slots.isPlan && isWritten) {
      const dates = goingOn(slots.days, isAt(never));
      return dates.length ? [{ own, slots: { ...slots, days: { ...slots.days, dates } } }] : [];
    }
    const left = { own, slots: filled(slots, { never }) };
    return entriesOf(left.slots).length ? [left] : [];
  }
  // "不用每天，就明天" leaves nothing of its days, and "每天八点太早，改到九点" all.
  const areNoDays = now.some(({ days }) => isEachDay(days) && !days?.from) && next.some(saysDay);
  const after = ({ slots, own }: Thing) =>
    next.map(({ title, ...more }) => {
      const called = { ...more, title: title && titleAfter(slots, names[0], title) };
      const was = areNoDays ? { ...slots, days: undefined } : slots;
      const then = filled(was, called);
      // "明天没课 九点再叫": what would leave nothing only tells why.
      return { own, slots: entriesOf(then).length ? then : filled(was, { ...called, never: undefined }) };
    });
  if (!meant.length || meant.length === all.length) return after(thing);
  const each = next.some(({ days }) => days?.dates) ? meant.flatMap((one) => from([one])) : from(meant);
  return [...from(all.filter((one) => !meant.includes(one))), ...each.flatMap(after)];
}
/** "不是去银行 是去人社局" puts right a part of its name. */
const titleAfter = ({ title = '', isPlan }: Slots, wrong = '', right: string) =>
  isPlan || !isNamed({ title }) ? right : corrected(title, wrong, right);

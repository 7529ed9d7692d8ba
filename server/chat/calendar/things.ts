import { dayAfter, daysBetween, today } from '../../schedules/schedules';
import { IS_EXAM } from '../../study/subjects';
import { type Part, read, SURE, type Told, type Wish } from '../learnt/read';
import { isExam } from './entries';
import {
  type Days,
  filled,
  given,
  hasDay,
  isEachDay,
  type Slots,
  saysDay,
  saysWhen,
  slotsIn,
  weekly,
  whichIn,
} from './slots';
import { A_DAY, timesIn } from './times';

const timesOf = (parts: Part[], is: Part['is']) =>
  parts.flatMap((part) => (part.is === is && part.time ? part.time : []));
const isTold = (slots: Slots) => Object.keys(slots).length > 0;

/** Who learns for an exam of some month learns until that begins, if there is so much time. */
const SOON = 14;
/** By when it is to be over: the day before an exam, or the last that is named: "学到1月底". */
function untilIn(said: string, parts: Part[]): Days {
  const time = timesOf(parts, 'until').findLast(({ day, lasts }) => day || lasts);
  if (!time) return {};
  const { day = today(), lasts = 1 } = time;
  const [eve, end] = [dayAfter(day, -1), dayAfter(day, lasts - 1)];
  const isLast =
    /(?<![改挪推移提迟前])[到至]\s*$/.test(said.slice(0, time.index)) && !/^的?考/.test(said.slice(time.end));
  // "还有三十天考试", and "下个月考", where only its end is far enough
  const isNear = lasts > 1 && (!time.day || daysBetween(today(), eve) < SOON);
  return { until: isLast || isNear ? end : eve };
}

const ASKS_FOR_IT = /^\s*(?:提醒|[叫喊]我)/;
const EXAM = '考试';
const COUNTS_SUBJECTS = /[两俩二三四五六\d][门科]/;
/** "帮我排一份到法考的计划", "每天晚上八点开始复习，一直到期末考" */
export const TO_EXAM = /[到至]我?([^，。\d]{0,8}(?:考试?|[一二三]模))/;
/** "考执业药师，药二和法规两门" and "法考，民法刑法都要复习" name the exam, and then what is learnt for it. */
function withoutExam(said: string, parts: Part[]) {
  const things = parts.filter(({ is }) => is === 'thing');
  const isExam = ({ text, index }: Part) =>
    IS_EXAM.test(text) || /^考(?!研)/.test(text) || /考[过试]?$/.test(said.slice(0, index));
  const [exam, ...subjects] = things;
  if (!exam || !subjects.length) return parts;
  const areTold = subjects.length > 1 || COUNTS_SUBJECTS.test(said) || HAS_SUBJECTS.test(exam.text);
  const areOthers = !subjects.some((one) => isExam(one) || one.goesOn);
  return isExam(exam) && areTold && areOthers ? parts.filter((part) => part !== exam) : parts;
}

type Named = { title: string; times: Part[]; end: number };
/** The things that a message names, each with its times: "明天三点看牙 后天买菜", "看牙明天三点，买菜后天". */
function namedIn({ said, parts, wish }: Told) {
  const told = parts.filter(({ is, time }) => is === 'thing' || (time && /then|until/.test(is)));
  const own = wish === 'plan' ? withoutExam(said, told) : told;
  // "1月18号考试，政治每天40分钟，地理每天一小时"
  const isOfAll = wish === 'plan' && own.findLastIndex(({ is }) => is === 'until') === 0;
  const areFirst = own[isOfAll ? 1 : 0]?.is === 'thing' && !!own.at(-1)?.time;
  const all: Named[] = [];
  function begin() {
    const one: Named = { title: '', times: [], end: 0 };
    all.push(one);
    return one;
  }
  let last = begin();
  for (const [place, part] of own.entries()) {
    const { text, time, index, end, goesOn } = part;
    const next = own.slice(place + 1).find(({ is }) => is === 'thing');
    if (time) {
      // "背六级单词一小时，下午三点刷选择题"
      const isItsLength = last.end === index && !!time.minutes && time.clock === undefined;
      if (!isItsLength && last.title && next && !next.goesOn && !areFirst) last = begin();
      last.times.push(part);
      continue;
    }
    const isTimed = last.times.some((one) => one !== own[0]);
    if (areFirst && last.title && isTimed && !goesOn) last = begin();
    // "政治和英语"
    const between = said.slice(last.end, index).trim();
    // "生理1月14号考，加个考试" says only what that is.
    const isKind = text === EXAM && !!last.title;
    if (isKind && last.title.startsWith('考')) continue;
    const isListed = !between || (wish === 'plan' && !/^[^，,后再]$/.test(between));
    const lead = !last.title || goesOn || isKind ? '' : isListed ? '、' : between.length < 2 ? between : '，';
    Object.assign(last, { title: last.title + lead + text, end });
  }
  // "周五交表 周四晚上提醒我": when it is due, and then when it is asked for
  const later = last.times.filter(({ index }) => index >= last.end);
  const isAskedFor = ASKS_FOR_IT.test(said.slice(later.at(-1)?.end)) && later.some(({ time }) => time?.day);
  if (last.title && isAskedFor) last.times = later;
  // "下午老师来家访，明晚七点提醒我买水果" tells of a visit that has no time here.
  const timed = all.filter(({ times }) => times.length);
  return timed.length ? timed : all;
}

const isTimed = (one: Slots) => !!(one.hours ?? one.minutes) || hasDay(one.days);
/**
 * What is said of one subject only holds for all: "早上七点马原，晚上七点数据结构，每天半小时", and so do all the times that are told
 * of one alone: "8号考历史，15号考化学，工作日晚上七点，周末上午九点".
 */
function shared(things: Slots[]): Slots[] {
  const { hours, minutes }: Slots = Object.assign({}, ...things);
  const days: Days = Object.assign({}, ...things.map((one) => one.days));
  const { lasts, from, until } = days;
  const timed = things.filter(isTimed);
  const areOfOne = new Set(timed.map(({ title }) => title)).size === 1;
  // "晚上8点以后有空，周末上午也行": the first is for each day.
  const isOfRest = ({ hours }: Slots) =>
    areOfOne && !!hours && timed.some((other) => other.hours && other.hours !== hours && hasDay(other.days));
  return things.flatMap((one) => {
    if (areOfOne && !isTimed(one))
      return timed.map((when) => ({ ...when, ...one, days: given({ ...when.days, ...one.days }) }));
    // "平时10点到10点半，周末每天3小时": so much more time is at no such hour.
    const isLonger = !!one.minutes && !one.hours && !!hours?.some((hour) => hour.minutes);
    return {
      ...given({ hours: isLonger ? undefined : hours, minutes }),
      ...one,
      days: given({ ...(hasDay(one.days) || isOfRest(one) ? { lasts, from, until } : days), ...one.days }),
    };
  });
}

/** "1月10号考科目一，每天中午背题": the exam is on its own day, whatever is done until then. */
function onExamDay({ days, ...one }: Slots): Slots {
  const isOnce = !!days?.until && !isTimed({ ...one, days }) && isExam({ title: one.title ?? '' });
  return { ...one, days: isOnce ? { dates: [dayAfter(days?.until ?? '', 1)] } : days };
}

/** What a message says is to stand in the calendar. What it doesn't say of one thing holds from the one before. */
export function thingsIn(told: Told, before = ''): Slots[] {
  const { said, parts, wish } = told;
  const never = slotsIn(said, timesOf(parts, 'never')).filter(saysWhen);
  const first = timesOf(parts, 'then')[0];
  // "报告明早八点前要交，七点提醒我", but nothing is learnt on the day of an exam.
  const beside = timesIn(`${before}，${wish === 'plan' ? '' : said.slice(0, first?.index)}`).findLast(
    ({ day = '' }) => day >= today(),
  );
  let last: Slots = beside?.day ? { days: { dates: [beside.day] } } : {};
  const things: Slots[] = [];
  for (const { title, times } of namedIn(told))
    for (const own of slotsIn(said, timesOf(times, 'then'))) {
      const { shift = 0, isSame, days: told = own.hours || own.shift ? last.days : undefined } = own;
      // "每周三舞蹈课 周六游泳课": both are each week.
      const isWeekly =
        !!last.title &&
        !!last.days?.every &&
        !isEachDay(last.days) &&
        !/[这下本]$/.test(said.slice(0, times[0]?.index));
      const days = isWeekly && told?.on ? weekly({ days: told }).days : told;
      // "八点面试，提前十分钟提醒我" is of the same, …
      const isAhead = !!shift && (saysDay(own) || !last.title);
      // … and "下周五面试，前一天提醒我带简历" says only by the first when the second is.
      const isOfLast = !!shift && !isAhead;
      if (isOfLast) things.pop();
      const one: Slots = isSame || isOfLast ? filled(last, own) : { ...own, days, shift: undefined };
      const { until } = untilIn(said, times);
      // "每天晚上要带娃，九点以后有空": an hour that is told is free.
      const isTold = one.hours?.some(({ from }) => from === undefined);
      const busy = never.filter(({ days, hours }) => {
        const isPart = hours?.every(({ from }) => from !== undefined);
        return !(isTold && isPart && (!hasDay(days) || isEachDay(days)));
      });
      last = {
        ...one,
        title: title || last.title,
        ...(until && { days: { ...one.days, until } }),
        ...(isAhead && { ahead: -shift }),
        ...(busy.length && { never: [...(own.never ?? []), ...busy] }),
      };
      things.push(last);
    }
  if (wish !== 'plan') return things.map((one) => (things.length > 1 ? onExamDay(one) : one));
  const all = shared(things);
  // "5月15日考初级会计，每天晚上8点学一小时经济法基础" says of the exam only when it is.
  const exams = things.flatMap(({ title = '', days, ...one }) =>
    days?.until && !isTimed({ days, ...one }) ? title : [],
  );
  const hasSubjects = ({ title = '' }: Slots) => HAS_SUBJECTS.test(title) || exams.includes(title);
  // "高考6月7号，帮我排历史" names the exam, and then what is learnt for it, but "法考1月20号，四级6月12号" two exams.
  const dayOf = ({ days }: Slots) => days?.until ?? days?.dates?.[0];
  const isOfSame = (exam: Slots) => (one: Slots) =>
    !!one.title && !hasSubjects(one) && (!dayOf(exam) || [undefined, dayOf(exam)].includes(dayOf(one)));
  return all.filter((one) => !hasSubjects(one) || !things.some(isOfSame(one)));
}
/** Nobody learns these, but their subjects. */
export const HAS_SUBJECTS = /^(?:[高中自成会学统月模法国省公]考|考研|期[中末](?:考试?)?|专升本|考试)$/;

export const BREAK = /[\s，,。；;！!]/;
/**
 * What a message does with something that stands there: which it is, by its names and by when it is now, and how it is to
 * be. Where nothing tells how, it is called off then, or at all. `isAside`: its time may only tell why: "不用了，明天轮休".
 */
export type Step = {
  wish: Wish;
  names: string[];
  now: Slots[];
  next: Slots[];
  isAside?: boolean;
  /** "周三都不排" */
  isEach?: boolean;
  /** "周六那几个": just these, and none of them later */
  areThese?: boolean;
  /** "周三那节": only the next */
  isOne?: boolean;
};
/** "那几天的往后挪": to the next week, where nobody says how far. */
const LATER = /往后|推[迟后]|顺?延/;
const EACH = /[都每]|以后/;
const THESE = /[这那](?:[几两三]?[个次节项条天]|些)/;
const THIS = /[这那一][个次节]|[当那]天/;

/** What speaks of something else each: "背单词改到九点，开会取消", but not "背单词和开会取消". */
function clausesIn({ said, parts, names }: Told) {
  const isNamed = ({ is, text }: Part) =>
    is === 'wrong' || (is === 'thing' && names.includes(text.toLowerCase()));
  let last = { from: 0, own: [] as Part[], names: [] as string[] };
  const all = [last];
  for (const [place, part] of parts.entries()) {
    const isNext = last.names.length > 0 && BREAK.test(said.slice(parts[place - 1]?.end, part.index));
    if (isNamed(part) && isNext) {
      last = { from: part.index, own: [], names: [] };
      all.push(last);
    }
    if (isNamed(part)) last.names.push(part.text);
    else last.own.push(part);
  }
  return all.map(({ from, ...one }, place) => ({ ...one, text: said.slice(from, all[place + 1]?.from) }));
}

const LISTED = /^\s*[、和跟与及]\s*$/;
/** "换成民法和刑法" names both. */
function titleIn(said: string, own: Part[]) {
  const [first, ...others] = own.filter(({ is }) => is === 'thing');
  let last = first;
  for (const next of others) if (LISTED.test(said.slice(last?.end, next.index))) last = next;
  return last === first ? first?.text : said.slice(first?.index, last?.end);
}

/** Whether some time is told in one clause with how it is to be: "周三改到九点", but not "周末休息，改到九点". */
const isBeside = (said: string, own: Part[]) =>
  own.some(
    ({ is, end }) =>
      is === 'never' &&
      own.some((next) => next.is === 'then' && next.index >= end && !BREAK.test(said.slice(end, next.index))),
  );

/** "1月17号的取消 1月24号改到晚上8点": what is said of each day by itself. */
function ofEachDay({ said, names }: Told) {
  const each = said.split(BREAK).flatMap((one) => (one ? read(one, 'reminder', undefined, names) : []));
  const isOfDay = ({ wish, ahead, parts }: Told) =>
    /^(?:changes|declines)$/.test(wish) &&
    ahead >= SURE &&
    parts.some(({ is, time }) => is === 'never' && !!time?.day);
  // "今天太累了 今晚的复习挪到明天" tells first why.
  const days = new Set(each.map(({ parts }) => parts.find(({ is }) => is === 'never')?.time?.day));
  const areApart = new Set(each.map(({ wish }) => wish)).size > 1 && days.size === each.length;
  return areApart && each.every(isOfDay) ? each : [];
}

const MOVES = /^[^\s，,。；;！!]*?(?:[改挪移调推]|换[成到])/;
/** "当天晚上的挪到9号" and "10号起练琴改到7点" say first when it is now, and "从10号停到15号" until when it isn't to be. */
function asItIs(told: Told): Told {
  const isEnd = ({ time, index }: Part) => !!time && /[到至]\s*$/.test(told.said.slice(0, index));
  const isOff = told.wish === 'declines' && told.parts.some(isEnd);
  const last = told.parts.findLast(({ time }) => time);
  const isNow = ({ end }: Part) =>
    told.wish === 'changes' && MOVES.test(told.said.slice(end, last?.index)) && (last?.index ?? 0) >= end;
  const parts = told.parts.map(
    (part): Part => (part.time && (isOff || isNow(part)) ? { ...part, is: 'never' } : part),
  );
  return { ...told, parts };
}

/** "1月30日那次改成学民法第七章" names what it is to be, though what stands there is called alike. */
function renamed({ said, parts, ...told }: Told): Told {
  const all = parts.map((part): Part => {
    const { is, index, end, text } = part;
    const isKnown = is === 'wrong' || (is === 'thing' && told.names.includes(text));
    if (!isKnown || !INTO.test(said.slice(0, index))) return part;
    const [more = ''] = /^[^\s，,。；;！!]*/.exec(said.slice(end)) ?? [];
    return { ...part, is: 'thing', text: text + more, end: end + more.length };
  });
  return { ...told, said, parts: all };
}
const INTO = /(?:[改换变][成为]|换)学?$/;

export function stepsIn(heard: Told): Step[] {
  const told = asItIs(renamed(heard));
  const { said } = told;
  const apart = ofEachDay(told);
  if (apart.length) return apart.flatMap(stepsIn);
  const clauses = clausesIn(told);
  const { until } = untilIn(said, told.parts);
  return clauses.map(({ text, own, names }) => {
    const wish = clauses.length > 1 ? read(text, 'reminder', undefined, told.names).wish : told.wish;
    const off = whichIn(said, timesOf(own, 'never'));
    const then = slotsIn(said, timesOf(own, 'then')).filter(isTold);
    // "早上七点的", of what is called off
    const isEach = EACH.test(text);
    const areThese = THESE.test(text);
    if (wish === 'declines' || wish === 'keeps')
      return {
        wish,
        names,
        now: off.length ? off : whichIn(said, timesOf(own, 'then')),
        next: [],
        isAside: !off.length,
        isEach,
        areThese,
      };
    if (off.length && !then.length && LATER.test(text))
      return { wish, names, now: off, next: [{ shift: 7 * A_DAY }] };
    const title = titleIn(said, own);
    const isMore = !!title || !!until;
    const next: Slots[] = then.length || !isMore ? then : [{}];
    // "两周不够 一个月" and "停三天"
    const now = off.filter((one) => saysWhen(one) || !next.length);
    // "六点太早 七点吧", "周四不行 换成周六" and "周四有事，推迟一天" tell when it is now, and "每天八点，周末休息" when it isn't to be.
    const isNow = (one: Slots) =>
      next.some(
        ({ days, hours, shift }) =>
          shift || (days?.dates && (one.days?.dates || isEachDay(one.days))) || (one.hours && hours),
      );
    const isWhich = !next.length || now.some(isNow) || isBeside(said, own);
    const never = isWhich || !now.length ? {} : { never: now };
    return {
      wish,
      names,
      isEach,
      areThese,
      isOne: THIS.test(text) && !isEach,
      now: isWhich ? now : [],
      next: next.map((one) => ({
        ...one,
        ...(title && { title }),
        ...(until && { days: { ...one.days, until } }),
        ...never,
      })),
    };
  });
}

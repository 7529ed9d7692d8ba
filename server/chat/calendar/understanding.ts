import { standsIn } from '../../making/answers/known';
import { typedWordsOf } from '../../making/study/words';
import { dayAfter, mondayOf, sinceMonday } from '../../schedules/schedules';
import type { After } from '../learnt/looks';
import { CLEAR, type Part, read, SURE, type Told } from '../learnt/read';
import type { ChatCard, Entry } from '../records';
import { namesIn } from '../subject';
import { ASKS, asksFor, type Turn } from '../turn';
import { inOrder, isExam } from './entries';
import { QUESTIONS, WEEKDAYS, WHICH_DAY, writtenDay } from './in-words';
import { isEachDay, isThen, type Slots, saysWhen, slotsIn } from './slots';
import { entriesIn, isNamed, planIn, TO_REMOVE } from './standing';
import { TO_EXAM, thingsIn } from './things';
import { NUMBER, numberIn, timesIn } from './times';

/** What a message means for the calendar. */
type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Names something new, or changes what was offered or stands there, or wants more like it. `which`: only what is then. */
  | { does: 'remind' | 'plan' | 'change' | 'add'; told: Told; last?: ChatCard; which?: Slots[] }
  /** Wants back how it was, or everything to stay as it is. */
  | { does: 'undo' | 'keep' };

const PLANNERS = ['study_planner', 'schedule_planner'];

export const hasAsked = (reply = '') => Object.values(QUESTIONS).some((question) => reply.includes(question));
/** What was begun before and asked back for goes on: "提醒我还书" – "什么时候提醒你？" – "明天". */
function begunIn({ before, talk }: Turn) {
  const replies = talk.flatMap(({ role, content }) => (role === 'assistant' ? content : []));
  return before.slice(replies.findLastIndex((reply) => !hasAsked(reply)) + 1);
}

/** What was called off in this conversation, and may be wanted back. */
const goneIn = ({ done }: Turn) => done.flatMap(({ did }) => did.removed);
/** How a message calls what stands there, or did. */
function namesOf(turn: Turn, message: string) {
  const all = [...turn.standing.flatMap(entriesIn), ...goneIn(turn)];
  const named = namesAmong(
    all.map(({ title, subject = title }) => subject),
    message,
  );
  // "把周六的侵权删掉", of a plan for 法考 that has "学习「民法笔记：五、侵权」"
  const isOfLesson = !named.length && /entry|declines|changes/.test(read(message, 'reminder').wish);
  const lessons = isOfLesson ? all.flatMap(({ title }) => title.match(/(?<=「)[^」]+/g) ?? []) : [];
  return lessons.length ? namesAmong(lessons, message) : named;
}
function namesAmong(all: string[], message: string) {
  const said = message.toLowerCase();
  const titles = [...new Set(all.map((one) => one.toLowerCase()))];
  // "去医院" is said of anything that is done there, and "实验室停电" says nothing of "实验".
  const isName = (name: string) =>
    titles.some((title) => title.startsWith(name)) ||
    typedWordsOf(name).some(({ tag }) => /^[nvjil]/.test(tag));
  return namesIn(said, titles.join('\n'), 2).filter((name) => isName(name) && standsIn(said, name));
}

/** "考试前一天", of an exam that stands in the calendar, and "体检那天", as dates. */
const BY_EVENT = /(\p{Script=Han}+?)(?:那天|当天|(前一|头一?|前两|前三)天)/u;
export function dated(message: string, standing: ChatCard[]) {
  const [words = '', event = '', before] = BY_EVENT.exec(message) ?? [];
  const [exam] = /考试?$/.exec(event) ?? [];
  const nameOf = (one: Entry) => (event.endsWith(one.title) ? one.title : isExam(one) ? exam : undefined);
  const found = event ? inOrder(standing.flatMap(entriesIn)).find(nameOf) : undefined;
  const name = found && nameOf(found);
  // "1月9日考试，前一天晚上提醒我" tells it by itself.
  if (!name || timesIn(message.slice(0, message.indexOf(words) + event.length)).length) return message;
  const days = before ? numberIn(before.slice(-1).replace('头', '一')) : 0;
  const day = dayAfter(found.date, -days);
  return message.replace(name + words.slice(event.length), writtenDay(day));
}

/** "第一次", "最后一节", "第二周的周三" */
const BY_ORDER = new RegExp(
  `(?:第${NUMBER}个?|最后一)(?:[次节回]|(?:周|星期)(?:的?(?:周|星期)([${WEEKDAYS}]))?)`,
  'g',
);
/** Which day that is of what was spoken of last. */
function counted(message: string, card?: ChatCard) {
  const entries = card ? inOrder(entriesIn(card)) : [];
  return message.replace(BY_ORDER, (words: string, number?: string, weekday?: string) => {
    const at = number ? numberIn(number) - 1 : entries.length - 1;
    const [first, one] = [entries[0], entries[at]];
    const isWeek = /周|星期/.test(words);
    if (!first || !(isWeek || one)) return words;
    const monday = dayAfter(mondayOf(first.date), 7 * at);
    const day = weekday && dayAfter(monday, sinceMonday(WEEKDAYS.indexOf(weekday)));
    const week = `${writtenDay(monday)}到${writtenDay(dayAfter(monday, 6))}`;
    return isWeek ? (day ? writtenDay(day) : week) : writtenDay(one?.date ?? '');
  });
}

/** An hour on one day is an entry like any other: "周五晚上8点安排复习劳动合同一小时". */
function isOnce(told: Told) {
  const [{ title, hours, days: { dates = [], on: _on, ...more } = {} } = {}, ...others] = thingsIn(told);
  return !!title && !!hours && dates.length === 1 && !Object.keys(more).length && !others.length;
}

/** "每天改成40分钟，周日休息" is said of all that was offered, and only Sundays are left out. */
function withoutEach({ parts, ...told }: Told): Told {
  const isEach = ({ is, time }: Part) => is === 'never' && !time?.step && isEachDay(time);
  const isOff = (part: Part) =>
    part.is === 'never' && !!(part.time?.day ?? part.time?.every) && !isEach(part);
  const saysDays = ({ time }: Part) => !!(time?.day ?? time?.every ?? time?.lasts);
  const next = parts.filter(({ is }) => is === 'then');
  const isOfAll = next.length > 0 && !next.some(saysDays) && parts.some(isOff);
  return { ...told, parts: isOfAll ? parts.filter((part) => !isEach(part)) : parts };
}

/** "6月15号", once it was asked on which day an exam is, is until when one learns for it. */
function untilThen({ talk }: Turn, { parts, ...told }: Told, offered: Entry[]): Told {
  const [{ time, ...part } = {}, ...others] = parts;
  const asked = talk.findLastIndex(({ content }) => content.includes(WHICH_DAY));
  // Something else may have been said meanwhile: "每天晚上".
  const isLater = (time?.day ?? '') > (inOrder(offered).at(-1)?.date ?? '9');
  const isAnswer = !!time?.day && !others.length && asked >= 0 && (isLater || asked === talk.length - 1);
  return { ...told, parts: isAnswer ? [{ ...part, time, is: 'until' } as Part] : parts };
}

/** "考研英语", "刑法和行政法" and "那马原呢", said to a plan, only name what is to be learnt, whatever stands there already. */
function subjectIn(turn: Turn, message: string, isOpen: boolean): Told | undefined {
  const told = read(message, 'plan');
  const [part] = told.parts;
  const [{ title: text = '' } = {}] = thingsIn(told);
  const leadsOn = asksFor(turn) !== message && /plan$|changes|adds/.test(told.wish);
  const areNames = told.parts.every(({ is }) => is === 'thing');
  if (!part || !areNames || !(leadsOn || (isOpen && text === message))) return;
  const wish = isOpen && !leadsOn && told.wish !== 'adds' ? 'changes' : 'adds';
  return { ...told, wish, parts: [{ ...part, text }] };
}

/** "考试是4月24号" */
const EXAM_IS = /^(?:我的?)?(\p{Script=Han}{0,8}考试?)(?:时间|日期)?(?:就?是|定?在|定于|：)$/u;
/** When an exam is, for whoever only tells that. */
function examIn(message: string, told: Told): Told | undefined {
  const [part, ...others] = told.parts;
  const [, text] = EXAM_IS.exec(message.slice(0, part?.index).trim()) ?? [];
  if (!text || !part?.time?.day || others.length) return;
  const name: Part = { is: 'thing', text, index: 0, end: text.length, goesOn: false };
  return { ...told, wish: 'remind', parts: [name, { ...part, is: 'then' }] };
}

const ASKS_FOR_IT = /提醒|[叫喊催]醒?我|[记忘闹]|日[历程]/;
/** "都加上", but not "都可以" */
const ALL = /[都全](?!可以|[行好])/;
const ONLY = /[只就单]/;
/** "10点那个", once it was asked, and "只改这周四的", once all were shown, only tell which is meant by what was said before. */
function whichIn(turn: Turn, { said, wish, parts }: Told, begun: string[]): Meant | undefined {
  const { talk, before, isOfProposed, replaced } = turn;
  const which = slotsIn(
    said,
    parts.flatMap(({ time }) => time ?? []),
  ).filter(saysWhen);
  const isNow = wish === 'changes' && parts.every(({ is }) => is === 'never') && ONLY.test(said);
  const isAsked = begun.length > 0 && !!talk.at(-1)?.content.includes(QUESTIONS.which);
  const isOfShown = isOfProposed && !!replaced && isNow;
  if (!which.length || !(isAsked || isOfShown)) return;
  const first = isAsked ? begun.join('，') : (before.at(-1) ?? '');
  const told = read(first, 'reminder', undefined, namesOf(turn, first));
  return { does: 'change', told, last: isOfShown ? replaced : undefined, which };
}

/** "算了，不取消了", "还是别挪了": a no before what was done takes that back. */
const TAKES_BACK = /(?<![要何])[不别甭][用要再]?(?:取消|删|撤|去掉|拿掉|改|挪|换|调|推|延|停)/;

/** Nothing else changes anyway. */
const OTHERS_STAY =
  /[\s，,。；;]+(?:其[他它余]|别的|剩下)的?[都就]?(?:先?别动|不[变动]|照[旧常]|留着)[吧啊。！!]*$/;
/** Says which of them was meant to go, and no more of them: "我说的是周五", but not "周五的也取消". */
const PUTS_RIGHT =
  /^(?!.*[也再还改])(?:.*(?:不是|是说|说的?是|只(?:是|[要想]?(?:取消|删|去掉|拿掉)))|.{0,2}错了|[哦噢啊呃哎诶唉]?[\s，,]*(?:是|不[\s，,]))/;

const isAtSameHour = (parts: Part[]) =>
  parts.some(({ time }) => time?.isSame) && parts.every(({ time }) => time?.clock === undefined);

const known = new WeakMap<Turn, Meant | undefined>();
/** What a turn means for the calendar; each skill asks for it. */
export function meantBy(turn: Turn): Meant | undefined {
  if (!known.has(turn)) known.set(turn, turn.files.length ? undefined : meaningOf(turn));
  return known.get(turn);
}

function meaningOf(turn: Turn): Meant | undefined {
  const { talk, context, offers, proposed, isOfProposed } = turn;
  const said = dated(turn.message.replace(OTHERS_STAY, ''), turn.standing);
  const isOfEntries = /changes|declines|entry/.test(read(said, 'plan').wish);
  const message = isOfEntries ? counted(said, proposed) : said;
  // What the last reply has offered or spoken of, if it still is to be.
  const last = isOfProposed && proposed?.status !== 'dismissed' ? proposed : undefined;
  const isOpen = last?.status === 'pending';
  // "好的，改吧", after something else was asked
  const isLate = !last && proposed?.status === 'pending' && offers.includes(proposed);
  if (isLate && /[改加写]/.test(message) && read(message, 'reminder').wish === 'takes')
    return { does: 'decide', cards: [proposed], as: 'confirmed' };
  const ofReply = (card?: ChatCard) =>
    offers.filter((one) => one.status === 'pending' && one.reply_id === card?.reply_id);
  const isPlan = !!last && !!planIn(last);
  const hasCalledOff =
    isOfProposed &&
    !isOpen &&
    turn.done.some(({ did }) => did.reply_id === proposed?.reply_id && !did.added.length);
  const begun = isOfProposed ? [] : begunIn(turn);
  const names = namesOf(turn, [...begun, message].join('，'));
  const usual: After = PLANNERS.includes(context) ? 'planner' : '';
  const offered = last ? entriesIn(last) : [];
  // Whatever has no name yet waits for it: "明早七点叫我" – "背单词".
  const isAsked = begun.length > 0 || (isOpen && offered.length > 0 && !offered.some(isNamed));
  const after = isPlan ? 'plan' : isAsked ? 'asked' : isOfProposed ? 'reminder' : usual;
  const heardFirst = read(message, after, undefined, names);
  // After a question, what may be anything is its answer: "背单词".
  const isAnswer = isAsked && heardFirst.ahead < SURE;
  const alone: Told = isAnswer
    ? { ...read(message, after, 'changes', names), wish: 'changes', ahead: SURE }
    : heardFirst;
  if (begun.length && alone.wish === 'declines') return { does: 'keep' };
  if (isOfProposed && !alone.parts.length && TAKES_BACK.test(message)) {
    const isOfThere = last?.card_type === TO_REMOVE || turn.shown.length > 0;
    if (isOpen && isOfThere) return { does: 'decide', cards: ofReply(last), as: 'dismissed' };
    if (!isOpen && turn.done.some(({ did }) => did.reply_id === proposed?.reply_id && did.removed.length))
      return { does: 'undo' };
  }
  // "撤销，我只是说2月5号到12号", once more than that is gone, "不是6号，是7号"
  const areTimes = alone.parts.length > 0 && alone.parts.every(({ time }) => time);
  if (hasCalledOff && areTimes && PUTS_RIGHT.test(message)) return { does: 'undo' };

  // What says by itself what and when is no answer, and begins anew: "每周三晚上做一套题".
  const isWhole = alone.parts.some(({ is }) => is === 'thing') && alone.parts.some(({ is }) => is === 'then');
  const answers = isWhole ? /changes|adds|takes/ : /changes|adds|takes|remind|plan$/;
  const goesOn = answers.test(alone.wish) ? begun : [];
  const which = whichIn(turn, alone, goesOn);
  if (which) return which;
  // "周四晚上七点有网课" – "到点提醒我"
  const saidBefore = turn.before.at(-1) ?? '';
  const isOfSaid =
    alone.wish === 'remind' &&
    !isOfProposed &&
    !begun.length &&
    !alone.parts.some(({ is }) => is === 'thing') &&
    timesIn(saidBefore).length > 0;
  const whole = [...(isOfSaid ? [saidBefore] : goesOn), message].join('，');
  /** All that was said since it was asked for, which tells what is wanted. */
  const heard = (after: After): Told => {
    const { wish, ahead } = isOfSaid ? alone : read(goesOn[0] ?? message, after, undefined, names);
    return { ...read(whole, after, wish, names), wish, ahead };
  };
  const isAlone = whole === message && !begun.length;
  const saidOfAll = isAlone ? alone : heard(usual);
  const { wish, ahead } = saidOfAll;
  // What is new isn't called by what stands there: "生化1月18号考试", beside another "考试".
  const isNew = /remind|plan$/.test(wish);
  const told = isNew ? { ...read(whole, isAlone ? after : usual, wish), wish, ahead } : saidOfAll;
  const { parts } = told;
  // "五点半 放学路上买", of "买铅笔"
  const isKnown = ({ text }: Part) =>
    told.names.includes(text.toLowerCase()) || offered.some(({ title }) => title.startsWith(text));
  const has = (is: Part['is']) => parts.some((part) => part.is === is && !isKnown(part));
  /** "好，明天三点", "嗯 就留买菜": says again what was offered. */
  const isOffered = ({ is, text, time }: Part) =>
    offered.every((one) =>
      time
        ? is === 'then' && slotsIn(whole, [time]).some((then) => isThen(then)(one))
        : one.title.includes(text),
    );
  const change: Meant = { does: 'change', told: untilThen(turn, withoutEach(told), offered), last };
  // "两点提醒我拿药" – "四点再提醒我接娃" – "可以" is said of both, but of one plan alone.
  const isMore = /[再也还]/.test(turn.before.at(-1) ?? '');
  const isAlike = (one: ChatCard) =>
    isMore && !!last && ![one, last].some((each) => planIn(each) || each.instead_of);
  const cards = offers.filter(
    (one) =>
      one.status === 'pending' && (one.reply_id === last?.reply_id || ALL.test(message) || isAlike(one)),
  );
  // "把背单词那个写进去", of several
  const called = offers.filter(
    (one) =>
      one.status === 'pending' &&
      entriesIn(one).some(({ title }) => names.some((name) => title.toLowerCase().includes(name))),
  );
  const decided: Meant = { does: 'decide', cards: called.length ? called : cards, as: 'confirmed' };
  // Nothing is written for whoever may have said something else.
  const taken = ahead >= SURE ? decided : undefined;
  const isGone = ({ title }: Entry) => names.some((name) => title.toLowerCase().includes(name));
  const isWantedBack = goneIn(turn).some(isGone) && !has('then');
  const subject = isPlan ? subjectIn(turn, message, isOpen) : undefined;
  if (subject) return { does: subject.wish === 'changes' ? 'change' : 'add', told: subject, last };
  const isName = parts[0]?.text === message || asksFor(turn) !== message;
  if (isPlan && isOpen && parts.length === 1 && isName) return change;
  // "每天一小时就行", after something else was asked, is still said of what waits.
  const lately = proposed && offers.includes(proposed) ? proposed : undefined;
  const isBare = /remind|plan$/.test(wish) && parts.length > 0 && !has('thing') && !ASKS_FOR_IT.test(whole);
  if (!last && isBare && lately?.status === 'pending') return { ...change, last: lately };
  // "太多了，一周三次就行", long after a plan was agreed to, wants no other beside it.
  const plans = turn.standing.filter((one) => one.status === 'confirmed' && planIn(one));
  const plan = plans.find((one) => one === lately) ?? (plans.length > 1 ? undefined : plans[0]);
  const ofPlan = !last && !begun.length && isBare && plan ? read(message, 'plan') : undefined;
  if (ofPlan?.wish === 'changes' && ofPlan.ahead >= CLEAR)
    return { does: 'change', told: ofPlan, last: plan };
  // "帮我排个英语复习计划", beside one for 语文 that nobody has answered yet
  const isOther =
    has('thing') &&
    !isName &&
    read(message).ahead >= CLEAR &&
    !!(last?.card_data.slots as Slots[] | undefined)?.every(({ title }) => title);
  const exam = isPlan || !/changes|remind/.test(wish) ? undefined : examIn(message, told);
  if (exam) return { does: 'remind', told: exam, last };
  switch (wish) {
    case 'takes':
      // "太晚了" – "想改到什么时候？" – "好的" tells nothing.
      if (isOpen) return !parts.every(isOffered) || hasAsked(talk.at(-1)?.content) ? change : taken;
      return;
    case 'declines':
      // "不用了", after something was called off, leaves it so.
      if (hasCalledOff && !parts.length && !ALL.test(message)) return { does: 'keep' };
      return isOpen && !parts.length ? { ...decided, as: 'dismissed' } : change;
    case 'remind':
      // "替我把作文写了吧"
      if (!last && !ASKS_FOR_IT.test(whole) && !timesIn(whole).length) return;
      // "明晚七点复习化学" comes beside the plan that was offered.
      if (isPlan && isOnce(told)) return { does: 'remind', told, last };
      if (isOpen && !has('thing'))
        return parts.length ? change : ASKS_FOR_IT.test(message) ? taken : undefined;
      // "下周二下午三点" – "去签合同"
      if (isOpen && !has('then') && !offered.some(isNamed)) return change;
      // "后天也是同样的时间去拿药" takes its hour from what was spoken of.
      if (last && !isPlan && parts.length && (!has('thing') || isAtSameHour(parts)))
        return { ...change, does: 'add' };
      // "明晚八点" says nothing of what, and isn't offered without a name.
      if (!after && !ASKS_FOR_IT.test(whole) && !parts.some(({ is }) => is === 'thing'))
        return { does: 'remind', told: { ...told, parts: [] } };
      return { does: 'remind', told, last };
    case 'plan': {
      const once: Told = { ...read(whole, after, 'remind', names), wish: 'remind' };
      // "5月15日考会计，帮我排个计划，晚上8点以后有空" is for more than that day.
      if (isOnce(once) && !parts.some(({ is }) => is === 'until') && !TO_EXAM.test(message))
        return { does: 'remind', told: once, last };
      // "初级会计" and "每天晚上一小时" tell more of the plan that was offered.
      if (isPlan && isOpen && !(has('thing') && (has('then') || isOther))) return change;
      // Once it stands in the calendar, whatever names a subject, or nothing at all, begins another.
      if (isPlan && !isOpen && parts.length && !has('thing')) return change;
      // "考试那天带啥" only asks.
      if (!parts.length && ahead < CLEAR && ASKS.test(message)) return;
      // "那考研呢" only leads on from what was asked before, and "初级会计" alone wants no plan yet.
      return after || (ahead >= SURE && !isName) ? { does: 'plan', told } : undefined;
    }
    case 'adds':
      return last || names.length ? { ...change, does: 'add' } : undefined;
    case 'changes': {
      // "每天早上7点复习英语，到1月10号" tells all of another plan, beside the one that stands there.
      const isOfThere = parts.some(({ is }) => /wrong|never/.test(is));
      if (isPlan && !isOpen && ahead < CLEAR && has('thing') && has('then') && !isOfThere)
        return { does: 'plan', told: { ...told, wish: 'plan' } };
      // "把周日的刑法改成民诉", after it was moved there, is of what stands there now.
      return isWantedBack && !turn.standing.flatMap(entriesIn).some(isGone) ? { does: 'undo' } : change;
    }
    case 'entry':
      if (!names.length && ahead < SURE) return;
      // Whether it is changed or called off is heard as if it had just been spoken of.
      return { ...change, told: { ...told, wish: heard('reminder').wish }, last: lately };
    case 'keeps':
      if (isWantedBack || hasCalledOff) return { does: 'undo' };
      // "明天的取消，后天照常"
      return parts.length > 1 ? change : { does: 'keep' };
    case 'undoes':
      // "算了不加", long after something was changed, leaves that.
      return { does: isOfProposed || ahead >= CLEAR ? 'undo' : 'keep' };
  }
}

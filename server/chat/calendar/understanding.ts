import { standsIn } from '../../making/answers/known';
import { typedWordsOf } from '../../making/study/words';
import type { After } from '../learnt/looks';
import { CLEAR, read, SURE, type Told } from '../learnt/read';
import type { ChatCard } from '../records';
import { knownIn, namesIn } from '../subject';
import { ASKS, asksFor, LEADS_ON, type Turn } from '../turn';
import { tellsWork } from './busy';
import { callsOff } from './doubts';
import { entriesOf, isExam, isOver } from './occasions';
import { type Around, IS_WORK, OF_ALL, OF_STUDY, takesAway } from './pointing';
import { allOn } from './sessions';
import { type Done, entriesIn, isNamed, planIn, type Standing, TO_REMOVE } from './standing';
import { BREAK, GOES_THERE } from './steps';
import { thingsIn } from './things';
import { isBegin, type Time, timesIn } from './times';

/** What a message means for the calendar. */
export type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Changes what was offered or stands there, or adds to it. */
  | { does: 'change' | 'add'; told: Told; around: Around }
  /** Something at its time. */
  | { does: 'remind'; told: Told }
  /** After all that was said of it, or when it is to be after the last message alone. */
  | { does: 'plan'; said: string[]; isAnew?: boolean }
  /** Wants back how it was. */
  | { does: 'undo'; deeds: Done[]; offer?: ChatCard }
  /** May want something to be noted down, or to take what was offered, and is asked. */
  | { does: 'ask'; title: string; of?: ChatCard }
  /** Wants something changed that nobody finds there. */
  | { does: 'choose' }
  /** Wants everything to stay as it is. */
  | { does: 'keep' };

const CONTEXTS = ['study_planner', 'schedule_planner'];

/** What was said of reminders, asked or looked for, tells nothing of a plan. */
function isOfPlan(said: string) {
  const { wish, ahead } = read(said);
  return !/entry|question|own|examDate|find|document/.test(wish) && (wish !== 'remind' || ahead < CLEAR);
}

const ASKS_TO_REMIND = /提醒|[叫喊催]我|记|加(?!班)/;
/** "周二下午我几点去修手机" only asks. */
const mayRemind = ({ wish, said }: Told) =>
  wish === 'remind' && (!ASKS.test(said) || ASKS_TO_REMIND.test(said));
/** What was begun with the last message, and is whole only with this one: "帮我记一下考试" – "下周四". */
function begunIn({ message, before, isOfProposed }: Turn) {
  const last = isOfProposed ? '' : (before.at(-1) ?? '');
  const begun = last ? read(last) : undefined;
  const { wish, ahead } = read(message);
  const isQuestion = wish === 'question' && ahead >= 2 * SURE;
  return {
    said: last,
    isReminder: !!begun && mayRemind(begun) && !isQuestion,
    isPlan: begun?.wish === 'plan',
  };
}

/** What was asked back. */
const ASKED_HOW = /改到什么时候|想怎么改/;
/** So many messages may be meant by "那个". */
const REMEMBERED = 3;
/** Of what the calendar holds a turn may speak. */
function aroundOf({ standing, offers, proposed, isOfProposed, before, talk }: Turn): Around {
  const last = isOfProposed && proposed?.status !== 'dismissed' ? proposed : undefined;
  const wasAsked = ASKED_HOW.test(talk.findLast(({ role }) => role === 'assistant')?.content ?? '');
  const around = { all: allOn(standing), offers, last, wasAsked };
  const named = before.slice(-REMEMBERED).map((said) => namesOf(around, said));
  return { ...around, lately: named.findLast(({ length }) => length) };
}

/** "家长会提前一天提醒我" and "面试前一天准备简历" want something beside it, and "吃药的提醒提前半小时" moves one. */
const isBefore = ({ said, parts }: Told) =>
  parts.some(
    ({ time, text, end }) =>
      (time?.shift ?? 0) < 0 && (/^[前头]/.test(text) || /提醒|[叫喊]我/.test(said.slice(end))),
  );
/** "街舞要不要换到周五呢", "周六去不去" */
const WONDERS = /要不要|该不该|来着|干[嘛啥]|([^能可行好\s])不\1/;
/** How a message calls what stands there. */
function namesOf({ all, last }: Around, said: string) {
  // "那马原呢" wants the same of another, which may stand there, too.
  if (LEADS_ON.test(said)) return [];
  // What is said to an offer hardly speaks of a single lesson that stands there: "换成软考".
  const isOffered = last?.status === 'pending';
  const titles = all.map(({ title, subject = title }) => (isOffered ? subject : `${subject}\n${title}`));
  const found = namesIn(said.toLowerCase(), titles.join('\n').toLowerCase(), 2);
  // "数学作业" is neither "数学" nor "英语作业".
  const pair = found.find((one) => found.some((other) => said.includes(one + other)));
  const behind = found.find((other) => pair && IS_WORK.test(other) && said.includes(pair + other));
  const names =
    pair && behind ? [pair + behind, ...found.filter((one) => one !== pair && one !== behind)] : found;
  const isNamed = (name: string) =>
    all.some(({ title }) => title.toLowerCase().startsWith(name)) ||
    typedWordsOf(name).some(({ tag }) => /^[nvjil]/.test(tag));
  // "改成复习工程测量" names what is to be, and not "摄影测量".
  const into = said.search(/(?<=.{2})[改换][成为]/);
  const isNow = (name: string) => into < 0 || said.toLowerCase().indexOf(name) < into;
  // "实验室停电" says nothing of "实验".
  return names.filter((name) => isNow(name) && isNamed(name) && standsIn(said.toLowerCase(), name));
}

/** Says by itself of what, and on which day. */
const isWhole = ({ parts }: Told) =>
  parts.some(({ is }) => is === 'thing') && parts.some(({ time }) => time?.day ?? time?.every);
/** "下周一开始学马原" */
const begins = (said: string) => timesIn(said).some((time) => time.day && isBegin(said, time));
/** "周末不排，工作日中午十二点半，每天三十分钟" leaves nothing of what was said before. */
function tellsAll({ parts }: Told) {
  const times = parts.flatMap(({ is, time }) => (is === 'then' && time ? time : []));
  const isTold = [
    times.some(({ day, every }) => day ?? every),
    times.some(({ clock }) => clock !== undefined),
    times.some(({ minutes }) => minutes),
  ];
  return isTold.every(Boolean);
}
const nameOf = (card: ChatCard) => planIn(card) || (entriesIn(card)[0]?.title ?? '');
const MORE = /[再多还又]/;
/** "好的" is said to all that a reply has offered, and "都要" to all that waits. */
const offeredWith = ({ reply_id }: ChatCard, { offers }: Around, message: string) =>
  offers.filter(
    (one) => one.status === 'pending' && (one.reply_id === reply_id || /都|[两俩]个/.test(message)),
  );

/** "换成晚上九点，把英语也排进去" is for all that a plan holds. */
export const OF_WHOLE = /[换改]/;
/** What a turn means for what was offered or stands in the calendar, where it speaks of that. */
function meantOf(around: Around, message: string, before: string[]): Meant | undefined {
  const { last, all } = around;
  const isOffered = last?.status === 'pending';
  const isPlan = !!last?.card_data.isPlan;
  const names = namesOf(around, message);
  const after: After = isPlan ? 'plan' : last ? (entriesIn(last).some(isNamed) ? 'reminder' : 'asked') : '';
  const told = read(message, after, undefined, names);
  const { wish, ahead, parts } = told;
  const change: Meant = { does: 'change', told, around };
  if (!isOffered && (WONDERS.test(message) || /(?:几点|[什啥]么?时候).*合适/.test(message))) return;
  // "我周二周六上夜班"
  const shifts = read(message, after, 'changes', names);
  if (isPlan && /tells|remind/.test(wish) && !ASKS_TO_REMIND.test(message) && tellsWork(shifts))
    return { does: 'change', told: { ...shifts, wish: 'changes' }, around };
  const namesNew = parts.some(({ is }) => is === 'thing');
  // "考前一周每天晚上看错题" speaks of the exam that was just written, whatever else is called so.
  const isOfExam = !!last && /考前/.test(message) && entriesIn(last).some(isExam);
  if (!isOffered && (names.length || isOfExam || (last && !namesNew)) && isBefore(told))
    return { does: 'add', told: isOfExam ? read(message, after) : told, around };
  const isNever = parts.some(({ is }) => is === 'never');
  if (isPlan && isOffered && !namesNew && tellsAll(told)) {
    // "每天晚上七点一小时" begins when the plan was said to.
    const begun = parts.some(({ time }) => time?.day) ? [] : before.filter(begins).slice(-1);
    return { does: 'plan', said: [...begun, message], isAnew: true };
  }
  /** "家长会时间不变，瑜伽取消了" wants only some of it to stay. */
  function kept(): Meant {
    const isOther = (clause: string) =>
      namesOf(around, clause).length > 0 &&
      (takesAway(clause) || read(clause, 'reminder').parts.some(({ time }) => time));
    const clauses = message.split(BREAK);
    return clauses.length > 1 && clauses.some(isOther)
      ? { does: 'change', told: { ...told, wish: 'changes' }, around }
      : { does: 'keep' };
  }
  switch (wish) {
    case 'takes':
      if (!last || !isOffered) return;
      // "几点都行 上午吧"
      if (parts.length) return change;
      if (ahead < SURE || around.wasAsked) return { does: 'ask', title: nameOf(last), of: last };
      return { does: 'decide', cards: offeredWith(last, around, message), as: 'confirmed' };
    // "药不用拿了", after "去拿药" was written
    case 'tells':
    case 'question': {
      // "电影不看了"
      const isMeant = ({ of, title }: Standing) => of === last || names.some((name) => title.includes(name));
      return takesAway(message) && all.some((one) => isMeant(one) && callsOff(message, one))
        ? { ...change, told: { ...told, wish: 'declines' } }
        : undefined;
    }
    // "周四有早课 那天空着", said to an offer, asks nothing.
    case 'planned':
      return isOffered && parts.length > 0 && !/[吗么？?]/.test(message) && !ASKS.test(message)
        ? change
        : undefined;
    case 'undoes':
      return last || names.length ? { ...change, told: { ...told, wish: 'changes' } } : undefined;
    case 'entry': {
      if (!all.length) return;
      const how = read(message, OF_STUDY.test(message) ? 'plan' : 'reminder', undefined, names).wish;
      if (how === 'keeps') return kept();
      const does = how === 'adds' ? 'add' : 'change';
      return { does, told: { ...told, wish: how === 'declines' ? how : 'changes' }, around };
    }
    case 'keeps':
      return kept();
    case 'changes':
      if (isOffered || isNever) return change;
      // "开完会还得去买菜" is something else, and so is what stands by itself.
      return (namesNew && !/[是叫成换写调]/.test(message)) || isWhole(read(message, '', undefined, names))
        ? undefined
        : change;
    case 'declines':
      return isOffered || takesAway(message) ? change : undefined;
    case 'adds':
      // What is like nothing that was spoken of isn't added to it.
      if (!last && !names.length) return;
      // What a plan is to hold as well shares its time, unless it has its own: "晚上八点学马原半小时".
      if (isPlan && isOffered && namesNew && (!parts.some(({ time }) => time) || OF_WHOLE.test(message)))
        return { does: 'plan', said: [...before.filter(isOfPlan), message] };
      if (GOES_THERE.test(message)) return change;
      // "周末也不想学" adds nothing.
      if (takesAway(message))
        return { ...change, told: { ...read(message, after, 'declines', names), wish: 'declines' } };
      // "再加20分钟" is no other.
      if (parts.length && parts.every(({ time }) => time?.minutes)) return change;
      // "加吧" agrees, and "再加一个" doesn't.
      return last && isOffered && !parts.length && !MORE.test(message)
        ? { does: 'decide', cards: offeredWith(last, around, message), as: 'confirmed' }
        : { does: 'add', told, around };
    case 'remind':
      // "每天早上六点半到七点半", said of a plan
      if (isPlan && !namesNew && parts.length) return change;
      // "后天也是"
      if (!last || isPlan || (!isOffered && namesNew)) return;
      return parts.length ? { does: 'add', told, around } : { does: 'ask', title: nameOf(last), of: last };
    case 'plan':
      // "下周一开始，每天晚上八点" tells more of the plan that was offered; beside one that stands there, another is wanted.
      return isPlan && !namesNew && (isOffered || (parts.length > 0 && ahead < CLEAR)) ? change : undefined;
  }
}

const TAKES_BACK = /[撤删退收]|取消|不[要用写加]|别/;
/** "删错了，恢复" wants back what is gone, and never takes away what was written. */
const GIVES_BACK = /恢复|[找加拿放要]回|还原|删错|误删/;
/** "烦死了老改时间" only complains. */
const WANTS_BACK = /[撤回原还错照留]|恢复|不[改动推]/;
/** Back goes what a message names, or else what the last reply did; what was only offered is declined. */
function undone({ message, proposed, isOfProposed, ...turn }: Turn): Meant | undefined {
  const done = turn.done.filter(({ did }) => did.removed.length || !GIVES_BACK.test(message));
  if (turn.done.length && !done.length) return { does: 'undo', deeds: [] };
  const named = done.filter(({ did: { removed, added } }) =>
    (removed.length ? removed : added).some(({ title, subject }) =>
      knownIn(message, `${title}\n${subject}`, 2),
    ),
  );
  const inReply = (all: Done[], latest?: Done) =>
    all.filter(({ did }) => did.reply_id === latest?.did.reply_id);
  const [latest] = named;
  if (latest) return { does: 'undo', deeds: inReply(named, latest) };
  const last = inReply(done, done[0]);
  // "都恢复吧", after two replies that each called something off
  const deeds = last.length < 2 && OF_ALL.test(message) ? done.filter(({ did }) => did.removed.length) : last;
  // "眼药水照旧" doesn't take out what was agreed to.
  const isLatest = isOfProposed && done[0]?.id === proposed?.id;
  const isOpen = !isLatest || deeds.some(({ did }) => !did.removed.length);
  if (!(isOpen ? TAKES_BACK : WANTS_BACK).test(message)) return;
  // "再撤销" goes back through changes, and takes away nothing that was written before them.
  const isAgain = read(turn.before.at(-1) ?? '', 'reminder').wish === 'undoes';
  if (isAgain && deeds.some(({ did }) => !did.removed.length)) return { does: 'undo', deeds: [] };
  const isOffered = isOfProposed && proposed?.status === 'pending';
  if (isOffered && turn.earlier) return { does: 'undo', deeds: [], offer: turn.earlier };
  if (isOffered && !deeds.some(({ id }) => id === proposed.id))
    return { does: 'decide', cards: [proposed], as: 'dismissed' };
  return deeds.length ? { does: 'undo', deeds } : { does: 'choose' };
}

/** "中介说不用看了" speaks of something else than the agent. */
const SAYS =
  /(?<=^|[\s，,。])(?!.?[我你话])\p{Script=Han}{1,4}(?<![我你是如话])说(?!不定)(?=\p{Script=Han}{2})/gu;

const CALLS_OFF = /取消|[删撤]|不[要去来]|[去拿]掉/;

const known = new WeakMap<Turn, Meant | undefined>();
/** What a turn means for the calendar; each skill asks for it. */
export function meantBy(turn: Turn): Meant | undefined {
  if (!known.has(turn)) known.set(turn, meaningOf(turn));
  return known.get(turn);
}

/** What is said to a change that was shown first: takes it, declines it, or is of what still stands there. */
function meantByShown(turn: Turn): Meant | Turn {
  const { message, proposed, isOfProposed, offers, done } = turn;
  const written = offers.find(({ id, status }) => status === 'confirmed' && id === proposed?.instead_of);
  if (!isOfProposed || proposed?.status !== 'pending' || !written) return turn;
  const { wish, parts } = read(message, 'reminder');
  // What was pressed already is taken back, and not what still waits beside it.
  const deeds = done.filter(({ did }) => did.reply_id === proposed.reply_id);
  if (deeds.length && wish === 'undoes') return { does: 'undo', deeds };
  const isNamed = namesOf(aroundOf(turn), message).length > 0;
  if (isNamed || parts.length || !/takes|declines|keeps|undoes|rejects|okay|thanks/.test(wish))
    return proposed.card_type === TO_REMOVE ? { ...turn, proposed: written } : turn;
  const cards = offers.filter((one) => one.status === 'pending' && one.reply_id === proposed.reply_id);
  return { does: 'decide', cards, as: /takes|okay|thanks/.test(wish) ? 'confirmed' : 'dismissed' };
}

const THAT_DAY = /那[几两]?天|当天/;
/** "周一下午有空吗" – "那下午3点去图书馆" */
const THEN = /^那(?=(?:[早中下晚]|上午|[\d一二三四五六七八九十]+点))/;
/** "体检那天" speaks of the day of something, and "那天的都挪到周三" of the one that was named last, if not in the same message. */
export function ofThatDay({ message: said, before, standing }: Turn) {
  const isAsked = THEN.test(said) && read(before.at(-1) ?? '').wish === 'planned';
  const message = isAsked ? said.replace(THEN, '那天') : said;
  const [own = ''] = message.split(THAT_DAY);
  const isDay = ({ day }: Time) => !!day;
  if (own === message || timesIn(own).some(isDay)) return message;
  const [thing] = standing.flatMap(entriesIn).filter(({ title }) => own.includes(title));
  const { day = '' } = thing
    ? { day: thing.date }
    : (before.flatMap((said) => timesIn(said)).findLast(isDay) ?? {});
  const named = day.replace(/(.+)-(.+)-(.+)/, '$1年$2月$3日') || '那天';
  // "考试那天不上班" says nothing of the exam.
  const isOf = !!thing && own.trimEnd().endsWith(thing.title);
  return (
    (isOf ? own.slice(0, own.lastIndexOf(thing.title)) : own) +
    message.slice(own.length).replace(THAT_DAY, named)
  );
}
const ASKS_WHAT_IS = /^(?!.*[帮给]).*(?:[什啥]么?时候|几点|哪[天日]|有(?:什么|啥|哪些))/;
/** "把那个取消" */
const THAT = /(?<=^|[\s，,。把将])(?:[那这]个|它)(?=[我也都不改挪推取就要删\s，,])/;
const ofThat = (message: string, around: Around) =>
  namesOf(around, message).length ? message : message.replace(THAT, around.lately?.[0] ?? '$&');

/** What is written on the buttons of an offer says what it does. */
const PRESSED = /^(?:加入日历|(忽略))[吧了。！!\s]*$/;
function pressed({ message, proposed, isOfProposed, offers }: Turn): Meant | undefined {
  const [isPressed, ignores] = PRESSED.exec(message) ?? [];
  if (!isPressed || !isOfProposed || proposed?.status !== 'pending') return;
  const cards = offers.filter((one) => one.status === 'pending' && one.reply_id === proposed.reply_id);
  return { does: 'decide', cards, as: ignores ? 'dismissed' : 'confirmed' };
}

function meaningOf(said: Turn): Meant | undefined {
  if (said.files.length) return;
  const turn = pressed(said) ?? meantByShown(said);
  if ('does' in turn) return turn;
  const { before, context } = turn;
  // "周一两点有安排吗" – "三点呢"
  const asked = asksFor(turn);
  if (asked !== turn.message && read(asked, 'reminder').wish === 'planned') return;
  const around = aroundOf(turn);
  const late = read(turn.message, 'reminder');
  const { proposed } = turn;
  if (proposed && late.wish === 'changes' && !around.last)
    if (turn.isOfProposed && proposed.did?.removed.length && late.parts.some(({ time }) => time)) {
      // "体检不去了" – "还是改到周四吧": what was just called off is offered anew.
      around.last = { ...proposed, status: 'pending' };
      around.all.push(...allOn([around.last]));
    }
    // "改到四点了", after something in between that nobody understood
    else if (turn.offers.includes(proposed) && late.ahead >= CLEAR) around.last = proposed;
  const message = ofThat(ofThatDay(turn), around);
  const told = read(message, around.last ? 'reminder' : '', undefined, namesOf(around, message));
  // "英语留着啊", after it was called off
  const isGone = ({ did }: Done) => !!knownIn(message, did.removed.map(({ title }) => title).join('\n'), 2);
  // "刚才那个每天都要" wants more than that, and nothing back.
  const isOnlyBack = !told.parts.some(({ is }) => is === 'then') || /[撤恢回]/.test(message);
  const isBack = (told.wish === 'undoes' && isOnlyBack) || (told.wish === 'keeps' && turn.done.some(isGone));
  // "国画班照常吧", after another was called off
  if (isBack && !turn.done.some(isGone) && namesOf(around, message).length) return { does: 'keep' };
  const back = isBack ? undone(turn) : undefined;
  if (back) return back;
  // "早上七点的", to whoever has asked which one is meant
  const isWhich = !around.last && /^.{1,8}的$/.test(message) && timesIn(message).length > 0;
  // "算了", after a question, leaves what stands there.
  const isBare = !told.parts.length && !namesOf(around, message).length && !CALLS_OFF.test(message);
  const isWritten = around.last?.status === 'confirmed';
  if (around.wasAsked && isWritten && isBare && told.wish === 'declines') return { does: 'keep' };
  const of = meantOf(around, (isWhich ? message + (before.at(-1) ?? '') : message).replace(SAYS, ''), before);
  if (of) return of;

  const begun = begunIn(turn);
  const after = begun.isReminder ? 'asked' : begun.isPlan || CONTEXTS.includes(context) ? 'planner' : '';
  const alone = read(message, after);
  const { wish, ahead, parts } = alone;
  // "记得买纸巾" without a time is left behind by whoever names something else with its own.
  const isOwn = parts.some(({ is }) => is === 'thing') && parts.some(({ time }) => time);
  const goesOn =
    begun.isReminder && !(isOwn && thingsIn(read(begun.said, '', 'remind')).some(({ title }) => title));
  const whole = () => read(goesOn ? `${begun.said}，${message}` : message, '', 'remind');
  if (wish === 'plan') {
    // "那考研呢" only leads on from what was asked before, and "马原" asks for no plan.
    if (!after && (ahead < SURE || asksFor(turn) !== turn.message || message === parts[0]?.text)) return;
    // "教育学下次什么时候学" asks for what is planned.
    if (ASKS_WHAT_IS.test(asksFor(turn))) return;
    // After something was offered, a plan that says what and when begins anew.
    const isNext = turn.offers.length > 0 && isOwn;
    const said = isNext ? [] : before.filter(isOfPlan);
    return { does: 'plan', said: [...said, message] };
  }
  if (begun.isReminder && wish === 'takes') return { does: 'remind', told: read(begun.said, '', 'remind') };
  if (begun.isReminder && /changes|adds|remind/.test(wish)) return { does: 'remind', told: whole() };
  if (wish === 'entry' && ahead >= SURE) return { does: 'choose' };
  if (!mayRemind(alone)) return;
  if (ahead >= (isOwn ? 2 * SURE : CLEAR / 2)) return { does: 'remind', told: whole() };
  const [{ title = '' } = {}] = thingsIn(alone);
  return title && !ASKS.test(message) && !entriesOf(thingsIn(alone)).every(isOver)
    ? { does: 'ask', title }
    : undefined;
}

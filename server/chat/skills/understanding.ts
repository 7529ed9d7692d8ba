import { CLEAR, read, SURE, saysMore, type Told, type Wish } from '../learnt/read';
import { OF_ALL, spokenOf, TAKES_AWAY } from '../pointing';
import type { ChatCard } from '../records';
import { type Deed, type Entry, entriesIn, isNamed } from '../standing';
import { knownIn } from '../subject';
import { ASKS, asksFor, type Turn } from '../turn';
import { changedBy } from './changes';
import { entriesOf, isOver } from './occasions';
import { thingsIn } from './things';
import { timesIn } from './times';

/** What a message means for the calendar. */
export type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Changes what was offered or stands there, or adds to it. */
  | { does: 'change' | 'add'; cards: ChatCard[]; told: Told }
  /** Something at its time. */
  | { does: 'remind'; told: Told }
  /** After all that was said of it. */
  | { does: 'plan'; said: string[] }
  /** Wants back how it was. */
  | { does: 'undo'; deeds: Deed[] }
  /** May want something to be noted down, and is asked. */
  | { does: 'ask'; title: string }
  /** Wants something changed that nobody finds there, or one of these. */
  | { does: 'choose'; cards: ChatCard[] };

/** "后天学不学", "那后天几点吃药" */
const ONLY_ASKS =
  /^(?!.*(?:改|换|推|挪|提前|取消|能不能|可不可以|要不)).*(?:(\p{Script=Han})不\1|几点|什么时候)/u;
const OTHERS = /(?:别的|其[他它余]|剩下)[^，,。；;]*(?:不要|不用|取消|删|去掉)/;
const CALLS_OFF = /取消|删[除掉了]|[去拿]掉|清[空掉]|撤[了掉]|作废/;
const CONTEXTS = ['study_planner', 'schedule_planner'];
const OF_CALENDAR: Wish[] = ['remind', 'plan', 'takes', 'declines', 'changes', 'adds', 'entry'];

/** What was said of reminders, asked or looked for, tells nothing of a plan. */
function isOfPlan(said: string, standing: ChatCard[]) {
  const { wish, ahead } = read(said);
  const isNoted = ({ title }: Entry) => isNamed({ title }) && said.includes(title);
  if (standing.some((card) => !card.card_data.isPlan && entriesIn(card).some(isNoted))) return false;
  return !/entry|question|own|examDate|find|document/.test(wish) && (wish !== 'remind' || ahead < CLEAR);
}

/** What was begun with the last message, and is whole only with this one: "帮我记一下考试" – "下周四". */
function begunIn({ before, isOfProposed }: Turn) {
  const [first = '', last = ''] = isOfProposed ? [] : ['', ...before].slice(-2);
  const { wish, parts } = read(first);
  // "设个提醒" – "交报名费" – "明天中午"
  if (first && wish === 'remind' && !parts.length && !timesIn(last).length)
    return { said: `${first}，${last}`, isReminder: true, isPlan: false };
  const begun = last && read(last).wish;
  return { said: last, isReminder: begun === 'remind', isPlan: begun === 'plan' };
}

/** "清空明天的日程", "取消后天的会", but not "明天的安排太满了": nothing is taken away on a guess. */
const isGone = ({ said, wish, parts }: Told) =>
  (/entry|changes/.test(wish) && CALLS_OFF.test(said) && !/[改换挪移推延]/.test(said)) ||
  (wish === 'entry' && TAKES_AWAY.test(said) && !parts.some(({ is }) => /then|thing/.test(is)));

/** What a turn means for the calendar, where it is said of something that was offered or stands there. */
function meantOf(
  cards: [ChatCard, ...ChatCard[]],
  ofCards: Told,
  { message, offers }: Turn,
): Meant | undefined {
  const [card] = cards;
  const isPlan = !!card.card_data.isPlan;
  const isOffered = card.status === 'pending';
  const told = isGone(ofCards) ? { ...ofCards, wish: 'declines' as const } : ofCards;
  const { said, wish, ahead, parts } = told;
  const change: Meant = { does: 'change', cards, told };
  // "周六要加班 不学" says when not, whatever else it may be, as does "我周一周三上班" after a plan.
  const isNever = parts.some(({ is }) => is === 'never');
  if (isNever && !OF_CALENDAR.includes(wish) && (ahead < CLEAR || (isPlan && isOffered && wish === 'tells')))
    return change;
  switch (wish) {
    case 'takes':
      if (!isOffered) return;
      // "几点都行 上午吧"
      if (parts.length) return change;
      if (ahead < SURE) return { does: 'ask', title: entriesIn(card)[0]?.title ?? '' };
      return { does: 'decide', cards: [card], as: 'confirmed' };
    case 'declines': {
      if (!isOffered && !TAKES_AWAY.test(said)) return;
      const sizes = cards.map((one) => entriesIn(one).length);
      const left = cards.map((one) => changedBy(entriesIn(one), told)?.length);
      // "把周日的都取消" leaves what else a plan has.
      if (left.some((size = 0, place) => size > 0 && size < (sizes[place] ?? 0))) return change;
      const titles = new Set(entriesIn(card).map(({ title }) => title));
      // "药不用拿了", of several errands
      if (!isPlan && titles.size > 1 && !OF_ALL.test(message) && saysMore(said, parts))
        return { does: 'choose', cards: [card] };
      // Nothing else goes in place of what has that name.
      if (parts.some(({ time }) => !time) && left[0] === sizes[0]) return { does: 'choose', cards: [] };
      const areAll = OF_ALL.test(message) && !parts.length && cards.length === 1 && offers.length > 0;
      return { does: 'decide', cards: areAll ? offers : cards, as: 'dismissed' };
    }
    case 'changes':
    case 'entry':
      return change;
    case 'adds':
      return { does: 'add', cards, told };
    case 'remind':
      if (!isOffered || isPlan) return;
      return parts.length
        ? { does: 'add', cards, told }
        : { does: 'ask', title: entriesIn(card)[0]?.title ?? '' };
    case 'plan':
      // "下周一开始，每天晚上八点" tells more of the plan that was offered.
      return isPlan && !parts.some(({ is }) => is === 'thing') ? change : undefined;
  }
}

/** Back goes what a message names, or else what the last reply did; what was only offered is declined. */
function undone({ message, done, proposed, isOfProposed }: Turn): Meant {
  const named = done.filter(({ card, before = card }) =>
    entriesIn(before).some(({ title }) => knownIn(message, title, 2)),
  );
  if (named.length) return { does: 'undo', deeds: named.slice(0, 1) };
  const deeds = done.filter(({ card }) => card.reply_id === done[0]?.card.reply_id);
  const isOffered = isOfProposed && proposed?.status === 'pending';
  if (isOffered && !deeds.some(({ card }) => card.id === proposed.id))
    return { does: 'decide', cards: [proposed], as: 'dismissed' };
  return deeds.length ? { does: 'undo', deeds } : { does: 'choose', cards: [] };
}

/** What a turn means for the calendar. */
export function meantBy(turn: Turn): Meant | undefined {
  const { files, message, before, context } = turn;
  if (files.length) return;
  const { cards, told: ofCards, isUnclear } = spokenOf(turn);
  if (ofCards.wish === 'undoes') return undone(turn);
  // "周六去不去" only asks, and nobody knows what "别的" leaves.
  const areWritten = cards.length > 0 && cards.every(({ status }) => status === 'confirmed');
  if (areWritten && ONLY_ASKS.test(message)) return;
  if (areWritten && OTHERS.test(message)) return { does: 'choose', cards: turn.standing };
  if (isUnclear) return { does: 'choose', cards };
  const [card, ...more] = cards;
  const of = card && meantOf([card, ...more], ofCards, turn);
  if (of) return of;

  const begun = begunIn(turn);
  const after = begun.isReminder ? 'asked' : begun.isPlan || CONTEXTS.includes(context) ? 'planner' : '';
  const told = read(message, after);
  const { wish, ahead, parts } = told;
  // "记得买纸巾" without a time is left behind by whoever names something else with its own.
  const isOwn = parts.some(({ is }) => is === 'thing') && parts.some(({ time }) => time);
  const goesOn =
    begun.isReminder && !(isOwn && thingsIn(read(begun.said, '', 'remind')).some(({ title }) => title));
  const whole = () => read(goesOn ? `${begun.said}，${message}` : message, '', 'remind');
  // "帮我排个计划", and when asked for what: "6月7日高考"; with its hour it would be something to note down.
  const isAnswer =
    begun.isPlan &&
    ahead < CLEAR &&
    parts.some(({ time }) => time?.day) &&
    !parts.some(({ time }) => time?.clock !== undefined);
  if (wish === 'plan' || (isAnswer && /tells|begin|remind/.test(wish))) {
    // "那考研呢" only leads on from what was asked before.
    if (!after && (ahead < SURE || asksFor(turn) !== message)) return;
    return { does: 'plan', said: [...before.filter((said) => isOfPlan(said, turn.standing)), message] };
  }
  if (begun.isReminder && /takes|changes|adds|remind/.test(wish)) return { does: 'remind', told: whole() };
  if (wish === 'entry') return { does: 'choose', cards: [] };
  if (wish !== 'remind') return;
  if (ahead >= CLEAR / 2) return { does: 'remind', told: whole() };
  const things = thingsIn(told);
  const [{ title = '' } = {}] = things;
  return title && !ASKS.test(message) && !entriesOf(things).every(isOver)
    ? { does: 'ask', title }
    : undefined;
}

/** "明天五点提醒我取蛋糕 对了 青光眼为啥不能用阿托品" */
const BESIDES = /[\s，,。；;！!？?]+(?:对了|话说|顺便问)[一下个]*[\s，,]*/;

/** A turn for each thing that a message wants, where one is for the calendar and the other isn't. */
export function wishesIn(turn: Turn): Turn[] {
  const each = turn.message.split(BESIDES).map((said) => ({ ...turn, message: said }));
  return each.length > 1 && new Set(each.map((one) => !!meantBy(one))).size > 1 ? each : [turn];
}

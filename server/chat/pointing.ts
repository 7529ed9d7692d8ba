import { typedWordsOf } from '../making/study/words';
import { dayAfter } from '../schedules/schedules';
import { CLEAR, LONGEST, read, SURE, type Told, type Wish } from './learnt/read';
import type { ChatCard } from './records';
import { minuteOf } from './skills/in-words';
import { A_DAY, EVENING, type Time, timesIn } from './skills/times';
import { FAR } from './skills/whens';
import { cardOf, type Entry, entriesIn } from './standing';
import { knownIn } from './subject';
import type { Turn } from './turn';

const SHORTEST_NAME = 2;
/** Of a longer name learners say only a part: "自习室", of "去自习室". */
const LEAST = 0.4;
/** "背单词的提醒", "马原那个计划" */
const CALLED = /^(?:的?(?:那[个次])?(?:学习|复习|备考)?(提醒|闹钟|计划|日程|安排|那[个次]))?/;
/** Between a time and what is then: "明天的开会", "七点那个背单词" */
const OF_TIME = /^\s*的?(?:那[个次])?\s*$/;
export const OF_ALL = /[都全]|所有|[两三几]个/;
/** "早上七点的", "都不要" */
const ONLY_WHICH = /^.{0,5}$/;

/** Whether something is at a time that was named: "明天", "七点", "早上". */
const isAt =
  ({ date, timeStart }: Entry) =>
  ({ day, lasts = 1, others = [], clock, isOpen, part }: Time) => {
    const start = timeStart ? minuteOf(timeStart) : undefined;
    const isThen = (then: number) => start === then || (isOpen && start === (then + A_DAY / 2) % A_DAY);
    const isOfPart = !part || (start !== undefined && Math.abs(start - (part.usual ?? EVENING)) < FAR);
    const isOfDay = !day || others.includes(date) || (date >= day && date < dayAfter(day, lasts));
    return isOfDay && (clock === undefined ? isOfPart : isThen(clock));
  };

const planOf = ({ isPlan, eventTitle }: ChatCard['card_data']) =>
  isPlan ? (String(eventTitle).split(' · ')[0] ?? '') : '';

/** What of a card has a name: all of a plan, or each thing in it that is called so. */
function namedIn(card: ChatCard, name: string) {
  const shareIn = (title: string) => (title.toLowerCase().includes(name) ? name.length / title.length : 0);
  const whole = shareIn(planOf(card.card_data));
  const entries = entriesIn(card).filter(({ title }) => Math.max(whole, shareIn(title)) >= LEAST);
  return { card, entries, share: Math.max(whole, ...entries.map(({ title }) => shareIn(title))) };
}

/** What isn't clearly of something else is of what it names. */
const mayBeOfEntry = ({ wish, ahead }: Told) =>
  wish === 'entry' || (/^(?:app|remove)$/.test(wish) && ahead < CLEAR);
const isOfOffer = ({ wish }: Told) => wish === 'declines' || wish === 'changes';

/** By themselves, "不用了", "不去了" and "删掉" look like these. */
const AWAY: Wish[] = ['okay', 'bye', 'remove', 'app', 'entry'];
/** Nothing is taken away on a guess: "背单词太难了" only complains, and "马原笔记删了吧" is of notes. */
function takesAway(before: string, behind: string, { ahead }: Told) {
  const { wish } = read(before + behind);
  const goesOn = typedWordsOf(behind.replace(/^的/, ''))[0]?.tag.startsWith('n');
  return !goesOn && (AWAY.includes(wish) || (ahead >= CLEAR && wish !== 'down'));
}

/** Where a message names nothing that is there. */
function unnamed(turn: Turn, own: Told, times: Time[]): Turn {
  const { message, before, proposed, isOfProposed, offers } = turn;
  const asked = before.at(-1);
  const isWhich = ONLY_WHICH.test(own.untimed.trim()) && (times.length || OF_ALL.test(message));
  if (asked && isWhich && pointed({ ...turn, message: asked, before: [] }).isUnclear)
    return pointed({ ...turn, message: message + asked, before: [] });
  const isWritten = isOfProposed && proposed?.status === 'confirmed';
  const isOfEntry = own.wish === 'entry' && (isWritten || own.ahead >= CLEAR);
  if (!isOfEntry && !(isWritten && read(message, 'reminder').wish === 'declines')) return turn;
  // What names something else isn't said of the last, and what names nothing is, whatever was asked since.
  if (read(message, 'reminder', 'entry').parts.some(({ is }) => is === 'thing'))
    return { ...turn, offers: [], isUnclear: true };
  return isOfEntry && !times.length && offers.length
    ? { ...turn, proposed: offers[0], isOfProposed: true }
    : turn;
}

/** What is there of the name that a message tells, and where it stands in it, with the times that belong to it. */
function namedBy({ said: message, untimed }: Told, times: Time[], standing: ChatCard[]) {
  const titles = standing.flatMap((card) => [
    planOf(card.card_data),
    ...entriesIn(card).map(({ title }) => title),
  ]);
  const name = knownIn(untimed.toLowerCase(), [...new Set(titles)].join('\n').toLowerCase(), SHORTEST_NAME);
  const named = name ? standing.map((card) => namedIn(card, name)).filter(({ share }) => share >= LEAST) : [];
  if (!name || !named.length) return;
  let from = untimed.toLowerCase().indexOf(name);
  const rest = message.slice(from + name.length);
  const [called, kind = ''] = CALLED.exec(rest) ?? [''];
  const isOfKind = ({ card }: { card: ChatCard }) =>
    !/提醒|闹钟|计划/.test(kind) || !!card.card_data.isPlan === (kind === '计划');
  const ofKind = named.some(isOfKind) ? named.filter(isOfKind) : named;
  const most = Math.max(...ofKind.map(({ share }) => share));
  const then: Time[] = [];
  for (const time of times.toReversed())
    if (time.end <= from && OF_TIME.test(message.slice(time.end, from))) {
      then.push(time);
      from = time.index;
    }
  const [before, behind] = [message.slice(0, from), rest.slice(called.length)];
  return { alike: ofKind.filter(({ share }) => share === most), before, behind, then, isCalled: !!kind };
}

/**
 * Whoever changes or cancels something names it, or means what was spoken of last. What is named is taken as if it had just
 * been offered, and the message as if it pointed there: "背单词的提醒不要了" says "这个不要了" of it.
 */
export function pointed(turn: Turn): Turn {
  const { message, files, proposed, isOfProposed, standing } = turn;
  const isNone = files.length || !standing.length || message.length > LONGEST;
  if (isNone || !turn.may('plan_study')) return turn;
  const own = read(message);
  const times = timesIn(message);
  const named = namedBy(own, times, standing);
  if (!named) return unnamed(turn, own, times);

  const { alike, before, behind, then, isCalled } = named;
  // "民法周四改到晚上9点" isn't of this Thursday.
  const isThis = timesIn(`这个${behind}`)[0]?.index === 0;
  const text = before + (isThis ? '' : '这个') + behind;
  const after = alike.some(({ card }) => card.card_data.isPlan) ? 'plan' : 'reminder';
  const told = read(text, after);
  const isLast = ({ card }: { card: ChatCard }) => isOfProposed && card === proposed;
  const isKnown = mayBeOfEntry(own) || (alike.some(isLast) && isOfOffer(read(message, after)));
  const isMeant = told.takesAway
    ? own.wish === 'entry' ||
      ((isKnown || told.ahead >= Math.min(own.ahead, CLEAR)) && takesAway(before, behind, told))
    : isKnown || told.ahead > (isCalled ? SURE : Math.max(own.ahead, SURE));
  // What names something and changes nothing of it isn't said of what was written last either.
  if (!isMeant || !(isOfOffer(told) || mayBeOfEntry(told)))
    return { ...turn, isOfProposed: isOfProposed && proposed?.status === 'pending' };

  // "明天不用提醒我背单词"
  const never = told.parts.flatMap(({ is, time }) => (told.takesAway && is === 'never' && time ? time : []));
  const standingThen = alike.flatMap(({ card, entries }) => {
    const some = entries.filter((entry) => [...then, ...never].every(isAt(entry)));
    return some.length ? [{ card, entries: some }] : [];
  });
  const meant = standingThen.some((one) => isLast(one) && one.card.status === 'pending')
    ? standingThen.filter(isLast)
    : standingThen;
  const isPart = ({ card, entries }: { card: ChatCard; entries: Entry[] }) =>
    entries.length < entriesIn(card).length;
  const cards = meant.map((one) =>
    isPart(one) && one.card.status === 'confirmed' ? cardOf(one.card, one.entries) : one.card,
  );
  const isAll = OF_ALL.test(message);
  if (!cards.length || (cards.length > 1 && !(isAll && told.takesAway)))
    return { ...turn, offers: alike.map(({ card }) => card), isUnclear: true };
  // What puts a name right, or speaks of one of several that were offered together, is understood by that name.
  const isByName = meant.some(
    (one) =>
      (isPart(one) && one.card.status === 'pending') ||
      (isLast(one) && told.parts.some(({ is }) => is === 'thing' || is === 'wrong')),
  );
  const pointing = told.takesAway ? (isAll ? '都不要了' : '这个不要了') : text;
  return {
    ...turn,
    message: isByName ? message : pointing,
    proposed: cards[0],
    isOfProposed: true,
    offers: cards,
  };
}

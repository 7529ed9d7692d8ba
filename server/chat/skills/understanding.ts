import { sent } from '../../sent';
import type { After } from '../learnt/looks';
import { CLEAR, read, SURE, type Told, type Wish } from '../learnt/read';
import type { ChatCard } from '../records';
import { ASKS, type Turn } from '../turn';
import { asksOfOwn } from '../wishes';
import { occasionsOf } from './occasions';
import { partsOf } from './plan-wishes';
import { isAlike, type Thing, thingsAfter } from './things';

/** What a message means for the calendar. */
export type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Things at their times, and all that was said of them; `instead` was offered before. */
  | { does: 'remind'; things: Thing[]; said: string[]; instead?: ChatCard; asks?: boolean }
  | { does: 'plan'; said: string[]; instead?: ChatCard }
  /** May want something to be noted down, and is asked. */
  | { does: 'ask'; title: string }
  /** Wants something else changed that stands there. */
  | { does: 'change' };

const CONTEXTS = ['study_planner', 'schedule_planner'];
const OF_CALENDAR: Wish[] = ['remind', 'plan', 'takes', 'declines', 'changes', 'adds', 'entry'];
const OF_ALL = /[都全]|所有|[两三几]个/;

/** Things at their times after all that was said of them. What they are may be told last: "明早七点半叫我" – "背单词". */
const toldOf = (things: Thing[], message: string) =>
  read(message, things.some(({ title }) => title) ? 'reminder' : things.length ? 'asked' : '');
const thingsOf = (said: string[]) =>
  said.reduce<Thing[]>((things, message) => thingsAfter(things, toldOf(things, message)) ?? things, []);
const titlesOf = ({ card_data }: ChatCard) =>
  sent(card_data)
    .parts('entries')
    .flatMap((entry) => entry.text('title') ?? []);

/** What was begun with the last message, and is whole only with this one: "帮我记一下考试" – "下周四". */
const begunIn = ({ before, isOfProposed }: Turn) => {
  const last = isOfProposed ? undefined : before.at(-1);
  return last && /remind|plan$/.test(read(last).wish) ? read(last) : undefined;
};

function afterOf(turn: Turn): After {
  const { proposed, isOfProposed, context } = turn;
  if (proposed && isOfProposed && proposed.status !== 'dismissed') {
    if (proposed.card_data.isPlan) return 'plan';
    return thingsOf(proposed.said).some(({ title }) => title) ? 'reminder' : 'asked';
  }
  const begun = begunIn(turn);
  if (begun?.wish === 'remind') return 'asked';
  return begun || CONTEXTS.includes(context) ? 'planner' : '';
}

/** Which of the offers a message declines. */
function declined({ said, parts }: Told, offers: ChatCard[]) {
  const names = parts.flatMap(({ is, text }) => (is === 'thing' || is === 'wrong' ? text : []));
  const isNamed = (title: string) => names.some((name) => isAlike(title, name));
  const meant = names.length ? offers.filter((card) => titlesOf(card).some(isNamed)) : [];
  return OF_ALL.test(said) ? offers : meant.length ? meant : offers.slice(0, 1);
}

/**
 * What a turn means for the calendar: it decides about what was offered last, changes that, names something at its time, or
 * is about a plan.
 */
export function meantBy(turn: Turn): Meant | undefined {
  const { files, message, before, proposed, isOfProposed, offers } = turn;
  if (files.length) return;
  const after = afterOf(turn);
  const told = read(message, after);
  if (!after && asksOfOwn(told, turn.isOfOwnTexts)) return;
  const offered = isOfProposed && after ? proposed : undefined;
  const begun = after === 'asked' && !offered ? before.slice(-1) : [];
  const remind = (said: string[], instead?: ChatCard): Meant => {
    const things = thingsOf(said);
    const changes = instead && thingsAfter(thingsOf(instead.said), told);
    // What is written already isn't changed on a guess.
    const isGuess = instead?.status === 'confirmed' && told.ahead < SURE && told.wish !== 'declines';
    return { does: 'remind', things, said, instead, asks: instead && (!changes || isGuess) };
  };
  // "周六要加班 不学" says when not, whatever else it may be.
  const isRefusal = told.ahead < CLEAR && told.parts.some(({ is }) => is === 'never');
  // "我周一周三上班" tells when not to learn, where a plan was just offered.
  const isBusy =
    after === 'plan' &&
    offered?.status === 'pending' &&
    told.wish === 'tells' &&
    partsOf(message, after).some(({ is, time }) => is === 'never' && (time?.on ?? time?.every));
  // What may be of something else in the calendar is of the offer.
  const isOfOffer = told.ahead < CLEAR && told.wish === 'entry';
  switch (
    offered && (isOfOffer || isBusy || (isRefusal && !OF_CALENDAR.includes(told.wish)))
      ? 'changes'
      : told.wish
  ) {
    case 'takes':
      if (begun.length) return remind(begun);
      if (offered?.status !== 'pending') return;
      return told.ahead < SURE
        ? { does: 'ask', title: titlesOf(offered)[0] ?? '' }
        : { does: 'decide', cards: [offered], as: 'confirmed' };
    case 'declines': {
      const things = offered && after === 'reminder' ? thingsOf(offered.said) : [];
      const left = things.length > 1 ? thingsAfter(things, told) : undefined;
      if (left?.length && left.length < things.length)
        return remind([...(offered?.said ?? []), message], offered);
      const cards = offered ? declined(told, offers) : [];
      return cards.length ? { does: 'decide', cards, as: 'dismissed' } : undefined;
    }
    case 'changes':
    case 'adds':
      if (after === 'plan') return { does: 'plan', said: proposed?.said ?? [], instead: proposed };
      return remind([...(offered?.said ?? begun), message], offered);
    case 'remind': {
      const isMore = offered?.status === 'pending' && after !== 'plan';
      if (isMore && !told.parts.length) return { does: 'ask', title: titlesOf(offered)[0] ?? '' };
      if (isMore) return remind([...offered.said, message], offered);
      const things = thingsOf([message]);
      const { title } = things[0] ?? {};
      if (told.ahead >= CLEAR || begun.length) return remind([...begun, message]);
      if (title && !ASKS.test(message) && occasionsOf(things).occasions.length) return { does: 'ask', title };
      return;
    }
    case 'plan':
      if (!after && told.ahead < SURE) return;
      // "下周一开始，每天晚上八点" tells more of the plan that was offered.
      return after === 'plan' && !told.parts.some(({ is }) => is === 'thing')
        ? { does: 'plan', said: proposed?.said ?? [], instead: proposed }
        : { does: 'plan', said: before.filter((said) => read(said).wish !== 'remind') };
    case 'entry':
      return { does: 'change' };
  }
}

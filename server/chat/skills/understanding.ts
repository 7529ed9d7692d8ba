import { grouped } from '@/lib/grouped';
import { daysBetween, weekdayOf } from '../../schedules/schedules';
import type { After } from '../learnt/looks';
import { CLEAR, read, SURE, type Wish } from '../learnt/read';
import { OF_ALL } from '../pointing';
import type { ChatCard } from '../records';
import { type Entry, entriesIn } from '../standing';
import { ASKS, asksFor, type Turn } from '../turn';
import { minuteOf } from './in-words';
import { occasionsOf } from './occasions';
import { partsOf } from './plan-wishes';
import { type OfDays, ofSomeDays } from './some-days';
import { type Thing, thingsAfter } from './things';

/** What a message means for the calendar. */
export type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Things at their times, and all that was said of them; `instead` was offered before. */
  | { does: 'remind'; things: Thing[]; said: string[]; instead?: ChatCard; asks?: boolean }
  /** With what is said of some of its days, where the others stay. */
  | { does: 'plan'; said: string[]; instead?: ChatCard; some?: OfDays }
  /** May want something to be noted down, and is asked. */
  | { does: 'ask'; title: string }
  /** Wants something changed that nobody finds there, or one of these. */
  | { does: 'change'; cards: ChatCard[] };

const CONTEXTS = ['study_planner', 'schedule_planner'];
const OF_CALENDAR: Wish[] = ['remind', 'plan', 'takes', 'declines', 'changes', 'adds', 'entry'];

/** Things at their times after all that was said of them. What they are may be told last: "明早七点半叫我" – "背单词". */
const toldOf = (things: Thing[], message: string) =>
  read(message, things.some(({ title }) => title) ? 'reminder' : things.length ? 'asked' : '');
const thingsOf = (said: string[]) =>
  said.reduce<Thing[]>((things, message) => thingsAfter(things, toldOf(things, message)) ?? things, []);

/** What was written by hand tells it only by its end. */
const lengthOf = ({ timeStart, timeEnd, minutes }: Partial<Entry> = {}) =>
  timeStart && timeEnd && timeEnd > timeStart ? minuteOf(timeEnd) - minuteOf(timeStart) : minutes;

/** The things that a card is of, as they were said, or else as they stand in the calendar. */
const thingsOn = (card: ChatCard): Thing[] =>
  card.said.length
    ? thingsOf(card.said)
    : [...grouped(entriesIn(card), ({ title }) => title)].map(([title, all]) => ({
        title,
        free: [],
        whens: [...grouped(all, ({ timeStart }) => timeStart)].map(([clock, same]) => {
          const dates = same.map(({ date }) => date);
          return {
            days: dates.map((day) => ({ day })),
            clocks: clock ? [{ clock: minuteOf(clock), minutes: lengthOf(same[0]) }] : [],
            ...(same.length > 1 && {
              every: dates.map(weekdayOf),
              lasts: daysBetween(dates[0] ?? '', dates.at(-1) ?? '') + 1,
            }),
          };
        }),
      }));

/** What was said of reminders, and of what stands in the calendar, tells nothing of a plan. */
function isOfPlan(said: string) {
  const { wish, ahead } = read(said);
  return wish !== 'entry' && (wish !== 'remind' || ahead < CLEAR);
}

/** What was begun with the last message, and is whole only with this one: "帮我记一下考试" – "下周四". */
const begunIn = ({ before, isOfProposed }: Turn) => {
  const last = isOfProposed ? undefined : before.at(-1);
  return last && /remind|plan$/.test(read(last).wish) ? read(last) : undefined;
};

function afterOf(turn: Turn): After {
  const { proposed, isOfProposed, context } = turn;
  if (proposed && isOfProposed && proposed.status !== 'dismissed') {
    if (proposed.card_data.isPlan) return 'plan';
    return thingsOn(proposed).some(({ title }) => title) ? 'reminder' : 'asked';
  }
  const begun = begunIn(turn);
  if (begun?.wish === 'remind') return 'asked';
  return begun || CONTEXTS.includes(context) ? 'planner' : '';
}

/**
 * What a turn means for the calendar: it decides about what was offered last, changes that, names something at its time, or
 * is about a plan.
 */
export function meantBy(turn: Turn): Meant | undefined {
  const { files, message, before, proposed, isOfProposed, offers } = turn;
  if (files.length) return;
  if (turn.isUnclear) return { does: 'change', cards: offers };
  const after = afterOf(turn);
  const told = read(message, after);
  const offered = isOfProposed && after ? proposed : undefined;
  const begun = after === 'asked' && !offered ? before.slice(-1) : [];
  const remind = (said: string[], instead?: ChatCard): Meant => {
    const before = instead && thingsOn(instead);
    const changes = before && thingsAfter(before, told);
    const things = before ? (changes ?? before) : thingsOf(said);
    // What is written already isn't changed on a guess.
    const isGuess = instead?.status === 'confirmed' && told.ahead < SURE && told.wish !== 'declines';
    const asks = instead && (!changes || isGuess);
    return { does: 'remind', things, said: instead?.said.length === 0 ? [] : said, instead, asks };
  };
  // "周六要加班 不学" says when not, whatever else it may be.
  const isRefusal = told.ahead < CLEAR && told.parts.some(({ is }) => is === 'never');
  // "我周一周三上班" tells when not to learn, where a plan was just offered.
  const isBusy =
    after === 'plan' &&
    offered?.status === 'pending' &&
    told.wish === 'tells' &&
    partsOf(message, after).some(({ is, time }) => is === 'never' && (time?.on ?? time?.every));
  const isChange = isBusy || (isRefusal && !OF_CALENDAR.includes(told.wish));
  // What may be of something else in the calendar names that, or is of the offer.
  const ofOffer = told.wish === 'entry' ? (told.takesAway ? 'declines' : 'changes') : isChange && 'changes';
  // "帮我排个计划", and when asked for what: "6月7日高考".
  const isAsked =
    !isOfProposed &&
    begunIn(turn)?.wish === 'plan' &&
    /tells|begin|remind/.test(told.wish) &&
    told.ahead < CLEAR;
  const isAnswer = isAsked && told.parts.some(({ time }) => time?.day);
  const wish = (offered && ofOffer) || (isAnswer && 'plan') || told.wish;
  const isAnother = wish === 'plan' && told.parts.some(({ is }) => is === 'thing');
  if (offered && after === 'plan' && /changes|adds|declines|plan/.test(wish) && !isAnother) {
    const some = ofSomeDays(entriesIn(offered), told, offered.status === 'confirmed');
    if (some) return { does: 'plan', said: offered.said, instead: offered, some };
  }
  switch (wish) {
    case 'takes':
      if (begun.length) return remind(begun);
      if (offered?.status !== 'pending') return;
      return told.ahead < SURE
        ? { does: 'ask', title: entriesIn(offered)[0]?.title ?? '' }
        : { does: 'decide', cards: [offered], as: 'confirmed' };
    case 'declines': {
      const things = offered && after === 'reminder' ? thingsOn(offered) : [];
      const left = things.length > 1 ? thingsAfter(things, told) : undefined;
      if (left?.length && left.length < things.length)
        return remind([...(offered?.said ?? []), message], offered);
      return offered && { does: 'decide', cards: OF_ALL.test(message) ? offers : [offered], as: 'dismissed' };
    }
    case 'changes':
    case 'adds':
      if (after === 'plan') return { does: 'plan', said: proposed?.said ?? [], instead: proposed };
      return remind([...(offered?.said ?? begun), message], offered);
    case 'remind': {
      const isMore = offered?.status === 'pending' && after !== 'plan';
      if (isMore && !told.parts.length) return { does: 'ask', title: entriesIn(offered)[0]?.title ?? '' };
      if (isMore) return remind([...offered.said, message], offered);
      const things = thingsOf([message]);
      const { title } = things[0] ?? {};
      if (told.ahead >= CLEAR || begun.length) return remind([...begun, message]);
      if (title && !ASKS.test(message) && occasionsOf(things).occasions.length) return { does: 'ask', title };
      return;
    }
    case 'plan':
      // "那考研呢" only leads on from what was asked before.
      if (!after && (told.ahead < SURE || asksFor(turn) !== message)) return;
      // "下周一开始，每天晚上八点" tells more of the plan that was offered.
      return after === 'plan' && !told.parts.some(({ is }) => is === 'thing')
        ? { does: 'plan', said: proposed?.said ?? [], instead: proposed }
        : { does: 'plan', said: before.filter(isOfPlan) };
    case 'entry':
      return { does: 'change', cards: [] };
  }
}

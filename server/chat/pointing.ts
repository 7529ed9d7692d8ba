import { typedWordsOf } from '../making/study/words';
import type { After } from './learnt/looks';
import { CLEAR, LONGEST, type Part, read, SURE, type Told } from './learnt/read';
import type { ChatCard } from './records';
import { isAlike } from './skills/titles';
import { isThen, whensIn } from './skills/whens';
import { type Entry, entriesIn, isNamed, planIn } from './standing';
import { knownIn } from './subject';
import type { Turn } from './turn';

const SHORTEST_NAME = 2;
/** Of a longer name learners say only a part: "自习室", of "去自习室". */
const LEAST = 0.2;
/** "背单词的提醒", "马原那个计划" */
const KIND = /^的?(?:那[个次])?(?:学习|复习|备考)?(提醒|闹钟|计划|日程|安排|那[个次])/;
/** Nothing is taken away on a guess: "背单词太难了" only complains. */
export const TAKES_AWAY = /[不别莫甭删清撤关停划抹]|取消|[去拿]掉|移除|作废|免了|算了/;
/** "那天别安排学习" says nothing of the dentist. */
const OF_STUDY = /学习|复习|备考|[别不少多先]学(?!校|费|生|期)/;
/** "瑜伽课的提醒" */
const OF_KIND = /(\S{2,})的(?:提醒|闹钟|计划|日程)/;
export const OF_ALL = /[都全]|所有|[两三几]个/;
/** "早上七点的", "都不要" */
const ONLY_WHICH = /^.{0,5}$/;

/** What of the calendar a message is said of, and how it is understood of that. */
export type Spoken = {
  told: Told;
  /** What it names, or else what was spoken of last. */
  cards: ChatCard[];
  /** Several have the name that was told, or none has, and one is meant. */
  isUnclear?: boolean;
};

/** "下周一晚上别提醒我复习药理了" wants nothing but that, and "明早别叫我，九点再叫我" does. */
const REFUSES = /(?:别|不用|不要|甭)再?(?:提醒|[叫喊催]我|安排)/;
const refuses = (said: string) =>
  REFUSES.test(said) && !/提醒|[叫喊催]我|安排|记/.test(said.replace(REFUSES, ''));
/** What is said, where that is no wish of its own, and after an offer. */
function readOf(said: string, after: After = ''): Told {
  if (!refuses(said)) return read(said, after);
  const told = read(said, 'reminder', 'declines');
  const parts = told.parts.map((one) => (one.time ? { ...one, is: 'never' as const } : one));
  return { ...told, parts, wish: after ? 'declines' : 'entry', ahead: CLEAR };
}

/** How what is said of a card is read. */
const afterOf = (card: ChatCard): After =>
  card.card_data.isPlan ? 'plan' : entriesIn(card).some(isNamed) ? 'reminder' : 'asked';

const changes = ({ wish }: Told) => wish === 'declines' || wish === 'changes';
/** What isn't clearly of something else is of what it names. */
const mayBeOfEntry = ({ wish, ahead }: Told) =>
  wish === 'entry' || (/^(?:app|remove)$/.test(wish) && ahead < CLEAR);

/** The cards of which a message tells the name, and what it says of them: "这个不要了". */
function namedBy({ said, untimed }: Told, standing: ChatCard[], last?: ChatCard) {
  // "开会，带上点评表" is "开会", too.
  const titlesOf = (card: ChatCard) => [
    planIn(card),
    ...entriesIn(card).flatMap(({ title }) => [title, ...title.split('，').slice(0, 1)]),
  ];
  const titles = [...new Set(standing.flatMap(titlesOf))].join('\n').toLowerCase();
  const name = knownIn(untimed.toLowerCase(), titles, SHORTEST_NAME);
  if (!name) return;
  const at = untimed.toLowerCase().indexOf(name);
  const behind = said.slice(at + name.length).replace(KIND, '');
  const text = `${said.slice(0, at)}这个${behind}`;
  // "背单词和跑步都改到八点"
  const listed = standing.filter((card) => titlesOf(card).some((title) => title && said.includes(title)));
  if (listed.length > 1 && /[和跟与、，,；;\s]/.test(said))
    return { cards: listed, text, name, areAll: true };
  const shareOf = (card: ChatCard) =>
    Math.max(
      ...titlesOf(card).map((title) => (title.toLowerCase().includes(name) ? name.length / title.length : 0)),
    );
  // Of "小宝", the last that was spoken of is meant, or one that is called just so.
  const whole = standing.filter((card) => shareOf(card) === 1);
  const some = standing.filter((card) => shareOf(card) >= LEAST);
  const alike = whole.length ? whole : last && some.includes(last) ? [last] : some;
  const [, kind] = KIND.exec(said.slice(at + name.length)) ?? [];
  const ofKind = alike.filter(({ card_data }) => !!card_data.isPlan === (kind === '计划'));
  // "马原的笔记删了吧" is of notes.
  const isOther = typedWordsOf(behind.replace(/^的/, ''))[0]?.tag.startsWith('n');
  return isOther || !alike.length
    ? undefined
    : { cards: kind && ofKind.length ? ofKind : alike, text, name, areAll: false };
}

/** What is told of entries, with the names of theirs that it says, also where these weren't taken for names. */
function withNames(told: Told, cards: ChatCard[]): Told {
  const { untimed, parts } = told;
  const titles = new Set(cards.flatMap((card) => entriesIn(card).map(({ title }) => title)));
  const names = [...titles].flatMap((title): Part[] => {
    const text = knownIn(untimed, title, SHORTEST_NAME) ?? '';
    const [index, end] = [untimed.indexOf(text), untimed.indexOf(text) + text.length];
    const isKnown = parts.some((one) => !one.time && one.index < end && one.end > index);
    return text && !isKnown ? [{ is: 'wrong', text, index, end, goesOn: false }] : [];
  });
  return names.length
    ? { ...told, parts: [...parts, ...names].sort((one, other) => one.index - other.index) }
    : told;
}

/** Those of which something is at the time that a message speaks of. */
function standingThen(cards: ChatCard[], { said, parts }: Told) {
  const now = parts.flatMap(({ is, time }) => (is === 'never' && time ? time : []));
  const whens = whensIn(said, now);
  return now.length
    ? cards.filter((card) => entriesIn(card).some((one) => whens.some((when) => isThen(when)(one))))
    : cards;
}

type Last = { told: Told; cards: ChatCard[] };

/** What is said of something that is called by its name. */
function ofNamed(
  message: string,
  own: Told,
  { cards: alike, text, name, areAll }: NonNullable<ReturnType<typeof namedBy>>,
  ofLast: Last,
): Spoken {
  const [last] = ofLast.cards;
  const titles = alike.flatMap(entriesIn).map(({ title }) => title);
  // "大宝补课 每周四" is something else than "送大宝上学".
  const isNew =
    own.wish === 'remind' &&
    own.parts.some(
      ({ is, text }) =>
        is === 'thing' && text !== name && text.includes(name) && !titles.some((one) => isAlike(one, text)),
    );
  const after = alike.some(({ card_data }) => card_data.isPlan) ? 'plan' : 'reminder';
  const seen = read(text, after);
  const isKnown = mayBeOfEntry(own) || (!!last && alike.includes(last) && changes(ofLast.told));
  const isMeant = TAKES_AWAY.test(text)
    ? seen.wish === 'declines' && seen.ahead >= Math.min(own.ahead, CLEAR)
    : seen.wish === 'changes' && seen.ahead > Math.max(own.ahead, SURE);
  // What names something and changes nothing of it isn't said of what was written last either.
  if (isNew || !(isKnown || isMeant)) return last?.status === 'pending' ? ofLast : { told: own, cards: [] };
  const wanted: Pick<Told, 'wish' | 'ahead'> =
    isMeant && own.wish !== 'entry' ? seen : { wish: 'entry', ahead: own.ahead };
  const told = {
    ...withNames(read(message, after, seen.wish), alike),
    wish: wanted.wish,
    ahead: wanted.ahead,
  };
  const then = standingThen(alike, told);
  const cards = last?.status === 'pending' && then.includes(last) ? [last] : then;
  const areMeant = cards.length === 1 || (cards.length > 0 && (areAll || OF_ALL.test(message)));
  return areMeant ? { told, cards } : { told, cards: alike, isUnclear: true };
}

/** "学习计划改成每晚九点", after something else was spoken of */
function ofPlans({ message, standing }: Turn, own: Told): Spoken | undefined {
  const plans = standing.filter((card) => planIn(card));
  const ofPlan = read(message, 'plan');
  return plans.length && (own.wish === 'entry' || (own.wish !== 'plan' && changes(ofPlan)))
    ? { told: { ...ofPlan, wish: 'entry', ahead: own.ahead }, cards: plans, isUnclear: plans.length > 1 }
    : undefined;
}

/** "早上七点的", to whoever has asked which one is meant */
function ofAnswer(turn: Turn, { untimed, parts }: Told): Spoken | undefined {
  const { message, before } = turn;
  const asked = before.at(-1);
  const isWhich = ONLY_WHICH.test(untimed.trim()) && (parts.some(({ time }) => time) || OF_ALL.test(message));
  if (!asked || !isWhich) return;
  const which = spokenOf({ ...turn, message: asked, before: [] });
  return which.isUnclear && which.cards.length
    ? spokenOf({ ...turn, message: message + asked, before: [] })
    : undefined;
}

/** What is said without any name, of its time or of what was spoken of last. */
function ofUnnamed({ message, offers, standing }: Turn, own: Told, ofLast: Last): Spoken {
  const [last] = ofLast.cards;
  const isWritten = last?.status === 'confirmed';
  const isOfTime = own.parts.some(({ is }) => is === 'never');
  const isOfEntry = own.wish === 'entry' && (isWritten || own.ahead >= (isOfTime ? SURE : CLEAR));
  if (!isOfEntry && !(isWritten && ofLast.told.wish === 'declines')) return ofLast;
  // What names something else isn't said of the last.
  const [, called = ''] = OF_KIND.exec(own.untimed) ?? [];
  const isNamed = typedWordsOf(called).some(({ tag }) => tag.startsWith('n'));
  const isOther = [...own.parts, ...ofLast.told.parts].some(
    ({ is, text }) => /thing|wrong/.test(is) && text.trim().length >= SHORTEST_NAME,
  );
  if (isOther || isNamed) return { told: own, cards: [], isUnclear: true };
  const then = isOfTime ? standingThen(standing, own) : offers.slice(0, 1);
  const areAll = isOfTime && OF_ALL.test(message);
  const isOfLast = !!last && !areAll && (!isOfTime || standingThen([last], own).length > 0);
  // "看错了，是29号": nothing is there, yet.
  if (last && changes(ofLast.told) && (isOfLast || !then.length)) return ofLast;
  if (isOfLast) return { ...ofLast, told: { ...ofLast.told, wish: 'entry', ahead: own.ahead } };
  return { told: own, cards: then, isUnclear: !then.length };
}

/** Whoever changes or cancels something names it or its time, or means what was spoken of last. */
export function spokenOf(turn: Turn): Spoken {
  const { message, proposed, isOfProposed, standing } = turn;
  const isStudied = ({ title }: Entry) => /学习|复习/.test(title);
  const isOfStudy =
    OF_STUDY.test(message) && !standing.some((card) => !planIn(card) && entriesIn(card).some(isStudied));
  const last =
    isOfProposed && proposed?.status !== 'dismissed' && (!isOfStudy || proposed?.card_data.isPlan)
      ? proposed
      : undefined;
  const ofLast = { told: readOf(message, last ? afterOf(last) : ''), cards: last ? [last] : [] };
  if (!standing.length || message.length > LONGEST || !turn.may('plan_study')) return ofLast;
  const own = readOf(message);
  const named = namedBy(own, standing, last);
  if (named) return ofNamed(message, own, named, ofLast);
  const isOfPlans = (isOfStudy || /计划/.test(message)) && !last?.card_data.isPlan;
  return (
    (isOfPlans && ofPlans(turn, own)) ||
    (isOfStudy && !last && { told: own, cards: [] }) ||
    ofAnswer(turn, own) ||
    ofUnnamed(turn, own, ofLast)
  );
}

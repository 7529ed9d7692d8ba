import { typedWordsOf } from '../making/study/words';
import type { After } from './learnt/looks';
import { CLEAR, LONGEST, read, SURE, type Told, type Wish } from './learnt/read';
import type { ChatCard } from './records';
import { isThen, whensIn } from './skills/whens';
import { entriesIn, isNamed, planIn } from './standing';
import { knownIn } from './subject';
import type { Turn } from './turn';

const SHORTEST_NAME = 2;
/** Of a longer name learners say only a part: "自习室", of "去自习室". */
const LEAST = 0.4;
/** "背单词的提醒", "马原那个计划" */
const CALLED = /^(?:的?(?:那[个次])?(?:学习|复习|备考)?(提醒|闹钟|计划|日程|安排|那[个次]))?/;
const AND = /[和跟与、]/;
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

/** How what is said of a card is read. */
export const afterOf = (card: ChatCard): After =>
  card.card_data.isPlan ? 'plan' : entriesIn(card).some(isNamed) ? 'reminder' : 'asked';

/** By themselves, "不用了", "不去了" and "删掉" look like these. */
const AWAY: Wish[] = ['okay', 'bye', 'remove', 'app', 'entry'];
/** Nothing is taken away on a guess: "背单词太难了" only complains, and "马原笔记删了吧" is of notes. */
function takesAway(before: string, behind: string, { ahead }: Told) {
  const { wish } = read(before + behind);
  const goesOn = typedWordsOf(behind.replace(/^的/, ''))[0]?.tag.startsWith('n');
  return !goesOn && (AWAY.includes(wish) || (ahead >= CLEAR && wish !== 'down'));
}
const changes = ({ wish }: Told) => wish === 'declines' || wish === 'changes';
/** What isn't clearly of something else is of what it names. */
const mayBeOfEntry = ({ wish, ahead }: Told) =>
  wish === 'entry' || (/^(?:app|remove)$/.test(wish) && ahead < CLEAR);

/** The cards of which a message tells the name. */
function namedBy({ said, untimed }: Told, standing: ChatCard[]) {
  const titlesOf = (card: ChatCard) => [planIn(card), ...entriesIn(card).map(({ title }) => title)];
  const titles = [...new Set(standing.flatMap(titlesOf))].join('\n').toLowerCase();
  const name = knownIn(untimed.toLowerCase(), titles, SHORTEST_NAME);
  if (!name) return;
  const shareIn = (title: string) => (title.toLowerCase().includes(name) ? name.length / title.length : 0);
  const shareOf = (card: ChatCard) => Math.max(...titlesOf(card).map(shareIn));
  const at = untimed.toLowerCase().indexOf(name);
  const [called, kind = ''] = CALLED.exec(said.slice(at + name.length)) ?? [''];
  const isOfKind = (card: ChatCard) =>
    !/提醒|闹钟|计划/.test(kind) || !!card.card_data.isPlan === (kind === '计划');
  const ofKind = standing.some((card) => isOfKind(card) && shareOf(card))
    ? standing.filter(isOfKind)
    : standing;
  const most = Math.max(LEAST, ...ofKind.map(shareOf));
  const alike = ofKind.filter((card) => shareOf(card) >= most);
  if (!alike.length) return;
  const [before, behind] = [said.slice(0, at), said.slice(at + name.length + called.length)];
  // "背单词和跑步都改到八点"
  const listed = standing.filter((card) => entriesIn(card).some(({ title }) => said.includes(title)));
  const areSeveral = AND.test(said) && listed.some((card) => !alike.includes(card));
  return { alike: areSeveral ? listed : alike, before, behind, isCalled: !!kind, areSeveral };
}

/** Those of which something is at the time that a message speaks of. */
function standingThen(cards: ChatCard[], { said, parts }: Told) {
  const now = parts.flatMap(({ is, time }) => (is === 'never' && time ? time : []));
  const whens = whensIn(said, now);
  return now.length
    ? cards.filter((card) => entriesIn(card).some((one) => whens.some((when) => isThen(when)(one))))
    : cards;
}

/** Whoever changes or cancels something names it or its time, or means what was spoken of last. */
export function spokenOf(turn: Turn): Spoken {
  const { message, before, proposed, isOfProposed, offers, standing } = turn;
  const last = isOfProposed && proposed?.status !== 'dismissed' ? proposed : undefined;
  const ofLast = { told: read(message, last ? afterOf(last) : ''), cards: last ? [last] : [] };
  if (!standing.length || message.length > LONGEST || !turn.may('plan_study')) return ofLast;
  const own = read(message);
  const named = namedBy(own, standing);
  if (named) {
    const { alike, before, behind, isCalled, areSeveral } = named;
    const after = alike.some(({ card_data }) => card_data.isPlan) ? 'plan' : 'reminder';
    // "背单词的提醒不要了" says "这个不要了" of it.
    const seen = read(`${before}这个${behind}`, after);
    const told = {
      ...seen,
      ...read(message, after, seen.wish),
      wish: seen.wish,
      ahead: seen.ahead,
      takesAway: seen.takesAway,
    };
    const isKnown = mayBeOfEntry(own) || (!!last && alike.includes(last) && changes(ofLast.told));
    const isMeant = seen.takesAway
      ? own.wish === 'entry' ||
        ((isKnown || seen.ahead >= Math.min(own.ahead, CLEAR)) && takesAway(before, behind, seen))
      : isKnown || seen.ahead > (isCalled ? SURE : Math.max(own.ahead, SURE));
    if (isMeant && (changes(seen) || mayBeOfEntry(seen))) {
      const then = standingThen(alike, told);
      const cards = last?.status === 'pending' && then.includes(last) ? [last] : then;
      const isAll = areSeveral || (OF_ALL.test(message) && told.takesAway);
      return cards.length === 1 || (cards.length && isAll)
        ? { told, cards }
        : { told, cards: alike, isUnclear: true };
    }
    // What names something and changes nothing of it isn't said of what was written last either.
    return last?.status === 'pending' ? ofLast : { told: own, cards: [] };
  }
  const asked = before.at(-1);
  const hasTime = own.parts.some(({ time }) => time);
  if (asked && ONLY_WHICH.test(own.untimed.trim()) && (hasTime || OF_ALL.test(message))) {
    const which = spokenOf({ ...turn, message: asked, before: [] });
    if (which.isUnclear && which.cards.length)
      return spokenOf({ ...turn, message: message + asked, before: [] });
  }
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
  if (last && (!isOfTime || standingThen([last], own).length))
    return changes(ofLast.told)
      ? ofLast
      : { ...ofLast, told: { ...ofLast.told, wish: 'entry', ahead: own.ahead } };
  const then = isOfTime ? standingThen(standing, own) : offers.slice(0, 1);
  const isRefused = read(message, 'reminder').takesAway;
  return { told: { ...own, takesAway: isRefused }, cards: then, isUnclear: !then.length };
}

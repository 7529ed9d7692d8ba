import { sum } from '@/lib/sum';
import { isExample } from '../study/notes';
import { withoutAsides } from '../study/told';
import { type Answer, type Known, standsIn } from './known';
import { looksFor } from './looks';
import { type Passage, passagesOf } from './passages';
import {
  ASKING,
  COMMON,
  DEFINES,
  lettersIn,
  RAREST,
  readQuestion,
  saysMore,
  type Term,
  termsIn,
} from './question';
import { type Found, rankedBy, suretyOf } from './ranking';
import { thingsIn } from './same-words';

export type Answers = {
  found: Answer[];
  /** What comes closest, where nothing answers the question. */
  close: Answer[];
  /** It names nothing that could be looked for. */
  isEmpty: boolean;
};

/** What is likelier than not answers. */
export const SURE = 0.5;
/** What is less sure has nothing to do with it, nor what is hardly surer and names nothing that is asked for. */
const [LEAST, NEAR] = [0.015, 0.15];
/** So likely, compared with the likeliest, is what else may answer, and what comes close. */
const [ALSO, CLOSE] = [0.3, 0.03];
const MOST = 3;
/** Beside a short answer there is room for others. */
const SHORT = 60;
const MOST_BEFORE = 4;

/** Passages with how likely each answers a question, the likeliest first. */
function rankedAfter(message: string, passages: Passage[], before: string[]): Found[] {
  const last = before.length
    ? rankedAfter(before.at(-1) ?? '', passages, before.slice(-MOST_BEFORE, -1))[0]?.passage
    : undefined;
  return rankedBy(looksFor(readQuestion(message, before), passages, last), passages);
}

/** What is one of several, together with these. */
function wholeLists(message: string, ranked: Found[], passages: Passage[]): Found[] {
  const [best, ...others] = ranked;
  const [own = ''] = best?.passage.names ?? [];
  const list = passages.find(
    ({ isList, title, said }) => isList && title === best?.passage.title && said.includes(best.passage.said),
  );
  // "附加刑：罚金、…" is no more than what is asked for.
  if (!best || !list || (own && lettersIn(message).includes(own))) return ranked;
  const isWithin = ({ passage }: Found) => list.said.includes(passage.said);
  const likely = sum([best, ...others].filter(isWithin).map(({ likely }) => likely));
  return [{ ...best, passage: list, likely }, ...others.filter((one) => !isWithin(one))];
}

const answersIn = (found: { passage: Passage }[]): Answer[] =>
  found.map(({ passage: { title, text } }) => ({ title, sentence: text }));

/** Whether it stands there, in these words or in others: "挂水" in "输液", but not "数学" in "多数学校", nor "戊戌变法" in "改革". */
const isNamedIn = ({ places }: Passage, { word }: Term) =>
  places.some((place) => place.includes(word) && standsIn(place, word)) ||
  thingsIn(word).some(
    ({ said, others }) =>
      said.includes(word) && others.some((one) => places.some((place) => place.includes(one))),
  );

/** What a question names first, and surely names: what is told of 冷锋 answers nothing that is asked of 暖锋, but what is told of 叶酸 who asks "备孕怎么吃叶酸". */
const SUBJECT = 7;
function isMeant(passage: Passage, terms: Term[], asked: string) {
  const [subject] = terms;
  // Who tells a story first comes to what they ask later.
  const isSure = !!subject && subject.weight > SUBJECT && !/\S[，,。\s]+\S/.test(asked);
  const isTelling = (term: Term) => !isSure || term === subject || term.weight >= RAREST - COMMON;
  return terms.some((term) => isTelling(term) && isNamedIn(passage, term));
}

/** "蝙蝠是鸟吗", "能不能开排气扇" */
const ASKS_WHETHER = /[吗嘛]|(\p{Script=Han})不\1|对错|真的/u;

/** "分四类", "有四种", "是什么": what is asked of it, or how many there are, and not of what. */
const COUNTS =
  /^(?:讲讲?|说说|介绍)(?:一?下)?|[（(][^（）()]*[）)]|[一二三四五六七八九十两几\d]+[种类个点条项大]|[有分种类型和是算]/g;
const subjectOf = (text: string) => lettersIn(text.replace(COUNTS, ''));
/** The list that a question names by its heading and by what stands above that: for "压疮分几期" the "分期" below "压疮". */
function listAsked(question: string, passages: Passage[]) {
  const [letters, asked] = [lettersIn(question), subjectOf(question.replace(ASKING, ' '))];
  return passages.find(({ isList, names: [name = ''], places: [, above, , far] }) => {
    const head = subjectOf(name);
    return (
      isList &&
      head &&
      [...head].every((letter) => letters.includes(letter)) &&
      [...asked].every((letter) => `${head}${above}${far}`.includes(letter))
    );
  });
}

/** Nothing without a name or a number answers these. */
const ASKS_FOR_ONE = /谁|什么时候|哪一?[年月天]|多少/;

export const answersTo = (message: string, known: Known[], before: string[] = []) =>
  answersAmong(known.flatMap(passagesOf), message, before);

/** The passages that answer a question, which may go on from those `before`. */
export function answersAmong(passages: Passage[], message: string, before: string[] = []): Answers {
  const { asked, terms, letters, sides, asksForAll, wanted } = readQuestion(message, before);
  const answered = (found: Answer[], close: Answer[] = []) => ({ found, close, isEmpty: false });
  if (!terms.length && !letters.length) return { ...answered([]), isEmpty: true };
  const last = before.at(-1);
  if (last && saysMore(message)) {
    const { found: told } = answersAmong(passages, last, before.slice(-MOST_BEFORE, -1));
    const isNew = ({ sentence }: Answer) =>
      /例/.test(message) ? /例|比如/.test(sentence) : !told.some((one) => one.sentence.includes(sentence));
    return answered(toldAmong(passages, last).filter(isNew).slice(0, MOST));
  }
  // How two things differ is told by what each of them is.
  const each = sides.flatMap((side) =>
    termsIn(side).length ? (answersAmong(passages, side).found[0] ?? []) : [],
  );
  if (each.length > 1 && each.length === sides.length) return answered([...new Set(each)]);

  const list = before.length ? undefined : listAsked(asked, passages);
  // "什么是缓刑" is answered by a list only where nothing says what that is.
  if (list && !DEFINES.test(asked)) return answered(answersIn([{ passage: list }]));
  const ranked = rankedAfter(message, passages, before);
  const [best, ...others] = asksForAll ? wholeLists(message, ranked, passages) : ranked;
  if (!best) return answered([]);
  const beside = (share: number) =>
    answersIn([best, ...others.filter(({ likely }) => likely >= share * best.likely)]).slice(0, MOST);
  const surety = asksForAll && best.passage.isList ? best.likely : suretyOf(best);
  const isNamed = isMeant(best.passage, terms, message);
  // What is wrong answers only whether it is so.
  const isDenied = !!best.passage.isDenial && !ASKS_WHETHER.test(message);
  const isLacking = ASKS_FOR_ONE.test(message) && !!wanted && !wanted(best.passage.text);
  if (surety < SURE || isDenied || isLacking || !isNamed)
    return list
      ? answered(answersIn([{ passage: list }]))
      : answered([], surety < LEAST || (surety < NEAR && !isNamed) ? [] : beside(CLOSE));
  return answered(beside(ALSO).slice(0, best.passage.text.length > SHORT ? 1 : MOST));
}

/** What speaks most of a question, for whoever sees by themselves what is beside the point. */
export const sentencesOn = (asked: string, known: Known[]): Answer[] =>
  answersIn(rankedAfter(asked, known.flatMap(passagesOf), []));

/** What says so much of a topic tells of it, and where nothing does, what says this much. */
const [OF_TOPIC, ENOUGH] = [0.7, 0.5];

/** All that is told of a topic, the closest first, also `whole` with what it stands under. Lists only repeat it. */
export const toldOf = (topic: string, known: Known[]) => toldAmong(known.flatMap(passagesOf), topic);
function toldAmong(all: Passage[], topic: string): (Answer & { whole: string })[] {
  const passages = all.filter(
    ({ isList, said }) => !isList && !isExample({ text: said }) && withoutAsides(said) !== topic,
  );
  const question = readQuestion(topic);
  const found = looksFor(question, passages)
    .map(({ own = 0, above = 0, far = 0 }, at) => ({
      passage: passages[at] as Passage,
      above,
      share: own + above + far,
    }))
    .filter(({ passage, above }) => above >= ENOUGH && isMeant(passage, question.terms, topic))
    .sort((one, other) => other.share - one.share);
  const most = found.some(({ above }) => above >= OF_TOPIC) ? OF_TOPIC : ENOUGH;
  return found
    .filter(({ above }) => above >= most)
    .map(({ passage: { title, said, text } }) => ({ title, sentence: said, whole: text }));
}

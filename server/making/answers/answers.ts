import { isExample } from '../study/notes';
import { withoutAsides } from '../study/told';
import { type Answer, type Known, standsIn } from './known';
import { looksFor } from './looks';
import { type Passage, passagesOf } from './passages';
import { COMMON, lettersIn, RAREST, readQuestion, saysMore, type Term, termsIn } from './question';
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
const [LEAST, NEAR] = [0.015, 0.1];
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

/** Nothing without a name or a number answers these. */
const ASKS_FOR_ONE = /谁|什么时候|哪一?[年月天]|多少/;

export const answersTo = (message: string, known: Known[], before: string[] = []) =>
  answersAmong(known.flatMap(passagesOf), message, before);

/** The passages that answer a question, which may go on from those `before`. */
export function answersAmong(passages: Passage[], message: string, before: string[] = []): Answers {
  const { terms, letters, sides, wanted, goesOn } = readQuestion(message, before);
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
    termsIn(side).length ? (answersAmong(passages, `${side}都有什么`).found[0] ?? []) : [],
  );
  if (each.length > 1 && each.length === sides.length) return answered([...new Set(each)]);

  const ranked = rankedAfter(message, passages, before);
  const [best, ...others] = ranked;
  if (!best) return answered([]);
  const beside = (share: number) =>
    answersIn([best, ...others.filter(({ likely }) => likely >= share * best.likely)]).slice(0, MOST);
  // "诉讼时效多长" names the heading, and below that a number is told.
  const [, head = ''] = best.passage.names;
  const isHeaded = !!head && lettersIn(message).includes(head) && !!wanted?.(best.passage.said);
  const surety = isHeaded ? 1 : suretyOf(best);
  const isNamed = isMeant(best.passage, terms, message);
  // What is wrong answers only whether it is so.
  const isDenied = !!best.passage.isDenial && !ASKS_WHETHER.test(message);
  const isLacking = ASKS_FOR_ONE.test(message) && !!wanted && !wanted(best.passage.text);
  if (surety < SURE || isDenied || isLacking || !isNamed)
    return answered([], surety < LEAST || (surety < NEAR && !isNamed && !goesOn) ? [] : beside(CLOSE));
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
    .map(({ above = 0, far = 0 }, at) => ({
      passage: passages[at] as Passage,
      above,
      share: above + far,
    }))
    .filter(({ passage, above }) => above >= ENOUGH && isMeant(passage, question.terms, topic))
    .sort((one, other) => other.share - one.share);
  const most = found.some(({ above }) => above >= OF_TOPIC) ? OF_TOPIC : ENOUGH;
  return found
    .filter(({ above }) => above >= most)
    .map(({ passage: { title, said, text } }) => ({ title, sentence: said, whole: text }));
}

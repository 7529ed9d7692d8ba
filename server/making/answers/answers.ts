import { sum } from '@/lib/sum';
import { withoutAsides } from '../study/told';
import { isForeign } from '../study/words';
import { type Answer, type Known, standsIn } from './known';
import { looksFor } from './looks';
import { type Passage, passagesOf } from './passages';
import { COMMON, RAREST, readQuestion, saysMore, type Term, termsIn } from './question';
import { type Found, rankedBy, suretyOf } from './ranking';
import { thingsIn } from './same-words';
import { isTheOne } from './signs';

export type Answers = {
  found: Answer[];
  /** What comes closest, where nothing answers the question. */
  close: Answer[];
  /** It names nothing that could be looked for. */
  isEmpty: boolean;
};

/** What is likelier than not answers. */
const SURE = 0.6;
/** What is less sure has nothing to do with it, nor what is hardly surer and names nothing that is asked for. */
const [LEAST, NEAR] = [0.03, 0.15];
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
function wholeLists(ranked: Found[], passages: Passage[]): Found[] {
  const [best, ...others] = ranked;
  const list = passages.find(
    ({ isList, title, said }) => isList && title === best?.passage.title && said.includes(best.passage.said),
  );
  if (!best || !list) return ranked;
  const isWithin = ({ passage }: Found) => list.said.includes(passage.said);
  const likely = sum([best, ...others].filter(isWithin).map(({ likely }) => likely));
  return [{ ...best, passage: list, likely }, ...others.filter((one) => !isWithin(one))];
}

const answersIn = (found: { passage: Passage }[]): Answer[] =>
  found.map(({ passage: { title, text } }) => ({ title, sentence: text }));

/** What a question names first, and surely names. */
const SUBJECT = 7;
const isSubject = ({ word, weight }: Term) => weight > SUBJECT || (isForeign(word) && word.length > 1);
const isRarest = ({ weight }: Term) => weight >= RAREST - COMMON;
/** Also "宣紫" for "宣城紫毫", but neither "暖锋" for "冷锋前：暖" nor "功能" for "光合作用", of which "作用" is a part */
const isCalledOtherwise = (word: string, places: string[]) =>
  (/^\p{L}+$/u.test(word) && places.some((place) => new RegExp([...word].join('.{0,2}')).test(place))) ||
  thingsIn(word).some(
    ({ said, others }) =>
      said.some((one) => word.startsWith(one) || 2 * one.length > word.length) &&
      [...said, ...others].some((one) => places.some((place) => place.includes(one))),
  );

/** Letters alone may stand anywhere. */
const isCalledIn = (word: string, places: string[]) =>
  word.length > 1 && (places.some((place) => place.includes(word)) || isCalledOtherwise(word, places));

/** "去甲肾上腺素" is another than "肾上腺素". */
const isLonger = (name: string, other = '') => other.length > 1 && name !== other && name.endsWith(other);

/** "多数学校" says nothing of 数学. */
const isMeant = ({ places, names }: Passage, terms: Term[]) => {
  const isSaid = ({ word }: Term) => places.some((place) => place.includes(word));
  const isAnother = terms.some((term) => isLonger(term.word, names[0]) && !isSaid(term));
  if (isAnother && !terms.some(({ word }) => word === names[0])) return false;
  // "高血压的诊断标准" isn't what is told of 糖尿病, but "备孕什么时候吃叶酸" what is told of 叶酸.
  const [subject] = terms;
  const isLeftOut = subject && isSubject(subject) && !isSaid(subject);
  if (
    isLeftOut &&
    !isCalledOtherwise(subject.word, places) &&
    !terms.some((one) => isRarest(one) && isSaid(one))
  )
    return false;
  const said = terms.filter((term) => term.word.length > 1 && isSaid(term));
  return !said.length || said.some(({ word }) => places.some((place) => standsIn(place, word)));
};

/** "蝙蝠是鸟吗", "能不能开排气扇" */
const ASKS_WHETHER = /[吗嘛]|(\p{Script=Han})不\1|对错|真的/u;

/** "性别、民族" are examples of something, too. */
const EXAMPLE = /例|比如|譬如|像|(?<!\p{L})[甲乙丙]|、/u;

/** "A代表腺苷" tells of "A", and neither "ATP" nor the line beside it does. */
const isOfLetter = (letter: string, [own = '', above = '']: string[]) =>
  new RegExp(`(?<![a-z])${letter}(?![a-z])`).test(`${own}\n${above}`);

/** The passages that answer a question, which may go on from those `before`. */
export function answersTo(message: string, known: Known[], before: string[] = []): Answers {
  const question = readQuestion(message, before);
  const { terms, letters, signs, sides, called, wanted, asksForAll } = question;
  // How two things differ isn't told where neither is named.
  const isNamed = (names: string[], { places }: Passage) =>
    names.some((one) =>
      /^[a-z]$/.test(one) ? isOfLetter(one, places) : places.some((place) => place.includes(one)),
    );
  const passages = known
    .flatMap(passagesOf)
    .filter((one) => !called.length || called.some((names) => isNamed(names, one)));
  const answered = (found: Answer[], close: Answer[] = []) => ({ found, close, isEmpty: false });
  if (!terms.length && !letters.length) return { ...answered([]), isEmpty: true };
  const last = before.at(-1);
  if (last && saysMore(message)) {
    const { found: told } = answersTo(last, known, before.slice(-MOST_BEFORE, -1));
    const isNew = ({ sentence }: Answer) =>
      /例/.test(message) ? EXAMPLE.test(sentence) : !told.some((one) => one.sentence.includes(sentence));
    return answered(toldOf(last, known).filter(isNew).slice(0, MOST));
  }
  const each = sides.some((side) => !termsIn(side).length)
    ? []
    : sides.map((side) => answersTo(side, known).found[0]);
  if (each.length && each.every(Boolean))
    return answered(
      each.flatMap((one, at) =>
        one && each.findIndex((other) => other?.sentence === one.sentence) === at ? one : [],
      ),
    );

  const ranked = rankedAfter(message, passages, before);
  // "讲讲诉讼时效" asks for all that stands below that.
  const { onlyHeaded, onlyHeadedList } = ranked[0]?.look ?? {};
  const isOfAll = asksForAll || !!onlyHeaded || !!onlyHeadedList;
  // "D类火灾有哪些" asks for one of them.
  const isOfOne = isTheOne(ranked[0]?.passage.names[0] ?? '', signs);
  const [best, ...others] = isOfAll && !isOfOne ? wholeLists(ranked, passages) : ranked;
  if (!best) return answered([]);
  const [name = ''] = best.passage.names;
  const isBeside = ({ likely, passage }: Found, share: number) =>
    likely >= share * best.likely && !isLonger(passage.names[0] ?? '', name);
  const beside = (share: number) =>
    answersIn([best, ...others.filter((one) => isBeside(one, share))]).slice(0, MOST);
  const surety = isOfAll && best.passage.isList ? best.likely : suretyOf(best);
  // What is wrong answers only whether it is so.
  const isDenied = !!best.passage.isDenial && !ASKS_WHETHER.test(message);
  const isAnswer =
    surety >= SURE &&
    !isDenied &&
    called.every((names) => isNamed(names, best.passage)) &&
    (!wanted?.isSure || wanted.tells(best.passage.text)) &&
    isMeant(best.passage, terms);
  const isNear = surety > NEAR || terms.some(({ word }) => isCalledIn(word, best.passage.places));
  if (!isAnswer) return answered([], surety < LEAST || !isNear ? [] : beside(CLOSE));
  return answered(beside(ALSO).slice(0, best.passage.text.length > SHORT ? 1 : MOST));
}

/** What speaks most of a question, for whoever sees by themselves what is beside the point. */
export const sentencesOn = (asked: string, known: Known[]): Answer[] =>
  answersIn(rankedAfter(asked, known.flatMap(passagesOf), []));

/** "甲向乙发出要约" */
const EXERCISE = /^例[：如]|(?<!\p{L})[甲乙丙](?![级等型醇烷苯])/u;
/** What says so much of a topic tells of it, and where nothing does, what says this much. */
const [OF_TOPIC, ENOUGH] = [0.7, 0.5];

/** All that is told of a topic, the closest first, also `whole` with what it stands under. Lists only repeat it. */
export function toldOf(topic: string, known: Known[]): (Answer & { whole: string })[] {
  const passages = known
    .flatMap(passagesOf)
    .filter(({ isList, said }) => !isList && !EXERCISE.test(said) && withoutAsides(said) !== topic);
  const question = readQuestion(topic);
  const found = looksFor(question, passages)
    .map(({ own = 0, above = 0, far = 0 }, at) => ({
      passage: passages[at] as Passage,
      above,
      share: own + above + far,
    }))
    .filter(({ passage, above }) => above >= ENOUGH && isMeant(passage, question.terms))
    .sort((one, other) => other.share - one.share);
  const most = found.some(({ above }) => above >= OF_TOPIC) ? OF_TOPIC : ENOUGH;
  return found
    .filter(({ above }) => above >= most)
    .map(({ passage: { title, said, text } }) => ({ title, sentence: said, whole: text }));
}

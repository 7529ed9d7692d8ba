import { sum } from '@/lib/sum';
import { rarityOf, wordsOf } from '../study/words';
import { type Answer, type Known, standsIn } from './known';
import { type Passage, passagesOf } from './passages';
import {
  leadsOn,
  lettersIn,
  lettersOf,
  type Question,
  RAREST,
  readQuestion,
  saysMore,
  TELLING,
  type Term,
} from './question';

export type Answers = {
  found: Answer[];
  /** What comes closest, where nothing answers the question. */
  close: Answer[];
  /** It names nothing that could be looked for. */
  isEmpty: boolean;
};

/**
 * What speaks of less of a question doesn't answer it, and of still less it has nothing to do with it. Whoever asks for
 * one thing alone means this one, and none that is called alike.
 */
const [ENOUGH, SOME, OF_NAME] = [0.5, 0.25, 0.7];
/**
 * A line answers surely that has nearly all of a question, or clearly more than half and no rival. Else the learner sees
 * several that come closest.
 */
const [NEARLY_ALL, CLEARLY, RIVAL] = [0.7, 0.5, 0.8];
const MOST_CLOSE = 4;
/** Whoever asks for the same of something else is answered by a line that says as much of what was told before. */
const [FOLLOWING, ALIKE, VERY_ALIKE] = [0.8, 0.4, 0.6];
/** How surely each place tells what something is said of. */
const SURETY = [1, 0.85, 0.45, 0.5];
/** How much the letters of a word tell that stand close together, and how close that is. */
const [OF_LETTERS, AROUND] = [0.45, 3];
/** What counts beside the words: to say it of the very thing, in the way that was asked for, and of what was spoken of before. */
const [NAMED, LIKED, OF_CONTEXT, BESIDE] = [0.3, 0.12, 0.3, 0.2];
/** "局限：" says as much of "不好的地方" as these words would. */
const HEADED = 0.25;
const MOST_BEFORE = 4;
/** Beside a short answer there is room for others on the same thing. */
const SHORT = 60;
const MOST = 3;
const LONGEST_LINE = 120;

/** "涨价" in "物价一直涨" */
function partOf(word: string, text: string) {
  const letters = lettersOf(word);
  const all = sum(letters.map(({ weight }) => weight));
  if (letters.length < 2 || !all || !/\p{Script=Han}/u.test(word)) return 0;
  let most = 0;
  for (const { letter, weight } of letters)
    for (let at = weight ? text.indexOf(letter) : -1; at >= 0; at = text.indexOf(letter, at + 1)) {
      const around = text.slice(Math.max(0, at - AROUND), at + letters.length + AROUND);
      most = Math.max(most, sum(letters.map((one) => (around.includes(one.letter) ? one.weight : 0))));
    }
  return OF_LETTERS * (most / all) ** 2;
}

/** The longest run of letters that both have. */
function runIn(asked: string, text: string) {
  let longest = 0;
  for (let from = 0; from + longest < asked.length; from++)
    while (from + longest < asked.length && text.includes(asked.slice(from, from + longest + 1))) longest++;
  return longest;
}

const suretyOf = (word: string, { places }: Passage) =>
  SURETY[places.findIndex((place) => place.includes(word))] ?? partOf(word, places[0] ?? '');
const shareIn = (passage: Passage, terms: Term[]) =>
  sum(terms.map(({ word, weight }) => weight * suretyOf(word, passage))) /
  sum(terms.map(({ weight }) => weight));

/** `told`: how much of the question is said in so many words, and not only in some of their letters. */
type Found = { passage: Passage; share: number; score: number; told: number };

/** What speaks of a question, the likeliest answer first. */
function rankedFor(question: Question, passages: Passage[], last?: Answer): Found[] {
  const { letters, terms, context, needs, likes, heads } = question;
  const size = sum(terms.map(({ word }) => word.length));
  const found = passages.flatMap((passage) => {
    const { title, text, names } = passage;
    const said = shareIn(passage, terms);
    // "原因：…" tells nothing by itself.
    const headed = said >= 0.1 && heads?.(text) ? HEADED : 0;
    const share = said + headed;
    const told = sum(
      terms.map(({ word, weight }) => {
        const place = passage.places.findIndex((place) => place.includes(word));
        return weight * (SURETY[place] ?? 0);
      }),
    );
    // What only asks, or says the question again, answers nothing.
    const isEmpty = /[？?]$/.test(text) || letters.includes(lettersIn(text));
    if (share < SOME || isEmpty || (needs && !needs(text))) return [];
    // The more a name and the question have in common, the likelier it is the thing.
    const named = Math.max(0, ...names.map((name) => runIn(letters, name) ** 2 / name.length));
    const score =
      share +
      headed +
      NAMED * Math.min(1, named / size) +
      (likes?.(text) ? LIKED : 0) +
      (context.length ? OF_CONTEXT * shareIn(passage, context) : 0) +
      (title === last?.title ? BESIDE : 0) +
      (question.isSame && last ? FOLLOWING * likenessTo(last, passage, context) : 0);
    return [{ passage, share, score, told: told / sum(terms.map(({ weight }) => weight)) }];
  });
  return found.sort((one, other) => other.score - one.score);
}

/** How much of what was told before a line says as well, as "拘役的期限是…" does after "管制的期限是…". */
function likenessTo({ sentence }: Answer, { text }: Passage, replaced: Term[]) {
  if (text === sentence) return 1;
  const words = wordsOf(sentence).filter(
    ({ word, tag }) => !/^[umxw]/.test(tag) && !replaced.some((one) => one.word === word.toLowerCase()),
  );
  // "1898 戊戌变法" says nothing else.
  return words.length ? words.filter(({ word }) => text.includes(word)).length / words.length : ALIKE;
}

/** A name that stands in the texts as it was typed, or at more length, is meant whole: "表现说", "祁红" for "祁门红茶". */
function asWritten(question: Question, passages: Passage[], isLed: boolean): Question {
  const { name = '' } = question;
  const own = passages.map(({ places: [said = ''] }) => said);
  const isShortened = /^\p{Script=Han}{2}$/u.test(name) && rarityOf(name) > RAREST;
  const longer = new RegExp(`${name[0]}(?!的)\\p{L}${name[1]}`, 'u');
  const written = own.some((said) => name.length > 1 && said.includes(name))
    ? name
    : isShortened && longer.exec(own.join('\n'))?.[0];
  if (written) return { ...question, terms: [{ word: written, weight: TELLING }] };
  return isLed ? { ...question, name: undefined } : question;
}

/** Whether what was found of a question is nearly all, or singles out one line among all others. */
function isSure({ passage, told, score }: Found, ranked: Found[]) {
  const rivals = ranked.filter(
    ({ passage: { text } }) => !text.includes(passage.text) && !passage.text.includes(text),
  );
  return told >= NEARLY_ALL || (told >= CLEARLY && rivals.every((one) => one.score < RIVAL * score));
}

/** "雨林的植物有哪些" isn't answered by what says nothing of plants. */
const LISTED = /(\p{Script=Han}{2})都?[有是]哪[些几]/u;

/** "多数学校" says nothing of 数学. */
const isMeant = ({ passage }: Found, { terms }: Question) =>
  terms.every(({ word }) => {
    if (word.length < 2) return true;
    const place = passage.places.find((place) => place.includes(word));
    return !place || standsIn(place, word);
  });

const wholeLine = ({ passage }: { passage: Passage }) => {
  const { text, line } = passage;
  return { passage: { ...passage, text: line.length < LONGEST_LINE ? line : text } };
};

/** So many letters, and so telling, are hardly shared by chance. */
const [FEWEST_SHARED, LEAST_SHARED] = [2, 4.5];
/** Of what stands in the headings above; and how much less a long passage tells by what it shares. */
const [OF_HEADING, OF_LENGTH] = [0.85, 0.004];
/** What is next to the best; whoever asks which ones there are wants to see more. */
const [NEXT, OF_ALL] = [0.8, 0.6];
/**
 * What has most letters in common with a question in everyday words: "锅里油烧着了咋办" is about "油锅着火，盖锅盖". The fewer
 * passages have a letter, the more it tells.
 */
function alike(terms: Term[], passages: Passage[], next: number) {
  const parts = new Set(terms.flatMap(({ word }) => (/\p{Script=Han}/u.test(word) ? [...word] : word)));
  const letters = [...parts].map((letter) => {
    const having = passages.filter(({ places: [own = '', above = ''] }) => `${own}${above}`.includes(letter));
    const rarity = Math.log((passages.length + 1) / (having.length + 0.5));
    return { letter, weight: rarity * Math.min(1.2, Math.max(0.3, (lettersOf(letter)[0]?.weight ?? 0) / 3)) };
  });
  const found = passages.flatMap((passage) => {
    const [own = '', above = ''] = passage.places;
    const shared = letters.flatMap(({ letter, weight }) =>
      own.includes(letter) ? weight : above.includes(letter) ? OF_HEADING * weight : [],
    );
    const score = sum(shared) / (1 + OF_LENGTH * passage.text.length);
    // Two are hardly there by chance where they stand together: "腰穿".
    const places = letters.flatMap(({ letter }) => (own.includes(letter) ? own.indexOf(letter) : []));
    const isTogether = shared.length > 2 || Math.max(...places) - Math.min(...places) <= AROUND;
    const isSaid = isTogether && passage.text.replace(/\P{Script=Han}/gu, '').length > shared.length + 1;
    return isSaid && shared.length >= FEWEST_SHARED && score >= LEAST_SHARED ? { passage, score } : [];
  });
  const most = Math.max(...found.map(({ score }) => score));
  return found.filter(({ score }) => score > next * most).sort((one, other) => other.score - one.score);
}

const answersIn = (found: { passage: Passage }[]): Answer[] => [
  ...new Map(
    found.map(({ passage: { title, text } }) => [text, { title, sentence: text }] as const),
  ).values(),
];

/** The passages that answer a question, which may go on from those `before`. */
export function answersTo(message: string, known: Known[], before: string[] = []): Answers {
  const passages = known.flatMap(passagesOf);
  const question = asWritten(readQuestion(message, before), passages, leadsOn(message));
  const { terms, sides, name } = question;
  if (!terms.length) return { found: [], close: [], isEmpty: true };
  const last = before.length
    ? answersTo(before.at(-1) ?? '', known, before.slice(-MOST_BEFORE, -1))
    : undefined;
  const told = last?.found ?? [];
  const model = told[0] ?? last?.close[0];
  const ranked = rankedFor(question, passages, model);
  const answering = ranked.filter(
    ({ share }) => share >= (name || terms.every(({ word }) => word.length < 2) ? OF_NAME : ENOUGH),
  );
  const found = saysMore(message) ? more() : sides.length ? toldApart() : shownOf();
  // One word of it may be what it is about, and the others how somebody happens to put it.
  const isClose = ({ passage: { places } }: Found) =>
    terms.some(({ word, weight }) => weight >= TELLING && `${places[0]} ${places[1]}`.includes(word));
  const near = found.length
    ? []
    : [
        ...answering.filter((one) => isMeant(one, question)).slice(0, 2),
        ...alike(terms, passages, /哪些|都有/.test(message) ? OF_ALL : NEXT).slice(0, MOST - 1),
        ...(question.isSame && model
          ? passages
              .map((passage) => ({ passage, score: likenessTo(model, passage, question.context) }))
              .filter(
                ({ passage, score }) =>
                  score >= VERY_ALIKE && passage.text !== model.sentence && !passage.isList,
              )
              .sort((one, other) => other.score - one.score)
              .slice(0, 2)
          : []),
        ...ranked.filter(isClose),
      ];
  const close = answersIn(near.map(wholeLine)).slice(0, MOST_CLOSE);
  return { found, close, isEmpty: false };

  function shownOf() {
    const first = answering.findIndex((one) => isMeant(one, question));
    const [best, ...others] = first < 0 ? [] : answering.slice(first);
    if (!best || !isSure(best, ranked)) return [];
    const [, listed = ''] = LISTED.exec(message) ?? [];
    if (!best.passage.places.slice(0, 2).some((place) => place.includes(listed))) return [];
    if (question.isSame && (!told[0] || likenessTo(told[0], best.passage, question.context) < ALIKE))
      return [];
    const isOfSame = ({ passage: { title, names, text } }: Found) =>
      !!name && title === best.passage.title && (names.includes(name) || lettersIn(text).startsWith(name));
    return answersIn([best, ...others.filter(isOfSame)]).slice(
      0,
      best.passage.text.length < SHORT ? MOST : 1,
    );
  }
  /** What speaks of both, or else what each of them is. */
  function toldApart(): Answer[] {
    const asked = sides.map((side) => readQuestion(side));
    // Whatever tells of 动能定理 names 动能, too.
    const isPart = asked.some(({ letters }, place) => !place && asked[1]?.letters.includes(letters));
    // "汇票、本票、支票" only names them.
    const isNaming = ({ text }: Passage) =>
      asked.some(({ letters }) =>
        [...text.matchAll(/[^、：，。]+(?=、)|(?<=、)[^、：，。]+/g)].some(([one]) =>
          letters.includes(lettersIn(one)),
        ),
      );
    const isOfAll = ({ passage }: Found) =>
      !isNaming(passage) &&
      sides.every(
        (side) =>
          shareIn(
            passage,
            terms.filter(({ word }) => side.includes(word)),
          ) >= OF_NAME,
      );
    const together = isPart ? [] : ranked.filter(isOfAll).slice(0, 2);
    if (together.length) return answersIn(together);
    const each = asked.map((side) => rankedFor(side, passages).find(({ share }) => share >= OF_NAME));
    return each.every(Boolean) ? answersIn(each.flatMap((one) => one ?? [])) : [];
  }
  /** What wasn't said yet, or examples, where these are wanted. */
  function more(): Answer[] {
    const isNew = ({ sentence }: Answer) =>
      /例/.test(message) ? EXAMPLE.test(sentence) : !told.some((one) => one.sentence.includes(sentence));
    return answersIn(answering).filter(isNew).slice(0, MOST);
  }
}

/** "性别、民族" are examples of something, too. */
const EXAMPLE = /例|比如|譬如|像|(?<!\p{L})[甲乙丙]|、/u;

/** What speaks most of a question, for whoever sees by themselves what is beside the point. */
export const sentencesOn = (asked: string, known: Known[]): Answer[] => {
  const question = readQuestion(asked);
  return question.terms.length ? answersIn(rankedFor(question, known.flatMap(passagesOf))) : [];
};

/** "甲向乙发出要约" */
const EXERCISE = /^例[：如]|(?<!\p{L})[甲乙丙](?![级等型醇烷苯])/u;

/** All that is told of a topic, the closest first. Lists only repeat it. */
export function toldOf(topic: string, known: Known[]): Answer[] {
  const passages = known.flatMap(passagesOf).filter(({ isList, text }) => !isList && !EXERCISE.test(text));
  const question = asWritten(readQuestion(topic), passages, false);
  if (!question.terms.length) return [];
  const told = rankedFor(question, passages).filter((one) => isMeant(one, question));
  // What stands in a document of that name tells of it where nothing says more.
  const isSaid = told.some(({ share }) => share >= OF_NAME);
  return answersIn(told.filter(({ share }) => share >= (isSaid ? OF_NAME : ENOUGH)));
}

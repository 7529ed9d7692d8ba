import { sum } from '@/lib/sum';
import type { Seen } from '../../learnt/weights';
import { searchedWordsOf } from '../study/words';
import { has } from './known';
import type { Passage } from './passages';
import { DEFINES, lettersIn, type Question, type Term } from './question';
import { thingsIn } from './same-words';
import { isTheOne, isWithin } from './signs';

/** The longest run of letters that both have. */
function runIn(asked: string, text: string) {
  let run = '';
  for (let from = 0; from + run.length < asked.length; from++)
    while (from + run.length < asked.length && text.includes(asked.slice(from, from + run.length + 1)))
      run = asked.slice(from, from + run.length + 1);
  return run;
}
/** So much more of a question is told by chance. */
const LITTLE = 0.1;
/** A foreign name tells as much as a word of so many letters. */
const MOST_LETTERS = 3;
/** "局限：" tells what is told, and not only of what. */
const LONGEST_LABEL = 8;
/**
 * What can be seen of each passage, for one question and after what answered the one before, in words from which was
 * learnt what answers.
 */
export function looksFor(
  { asked, terms, letters: ownLetters, signs, context, wanted, goesOn, asksForAll, asksForEach }: Question,
  passages: Passage[],
  last?: Passage,
) {
  const small = asked.toLowerCase();
  // The fewer passages have a letter or a word, the more it tells.
  const rarity = (isIn: (text: string) => boolean) =>
    Math.log((passages.length + 1) / (passages.filter(({ places: [own = ''] }) => isIn(own)).length + 0.5)) /
    Math.log(2 * passages.length + 2);
  const letters = ownLetters.map((letter) => ({
    word: letter,
    weight: rarity((text) => has(text, letter)) * Math.min(letter.length, MOST_LETTERS),
  }));
  const things = thingsIn(small).map(({ said, others }) => {
    const isIn = (text: string) => others.some((word) => has(text, word));
    return {
      isIn,
      isSaidIn: (text: string) => said.some((word) => text.includes(word)),
      weight: rarity(isIn),
    };
  });
  const shareIn = (text: string, all: Term[]) =>
    sum(all.map(({ word, weight }) => (has(text, word) ? weight : 0))) /
    (sum(all.map(({ weight }) => weight)) || 1);
  const name = lettersIn(asked);
  const isDefined = DEFINES.test(asked);
  const lastWords = last ? new Set(searchedWordsOf(last.said).map(({ word }) => word)) : new Set<string>();

  const values = (asked.match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
  const size = name.length || 1;
  const likeName = (one = '') => (one ? runIn(name, one).length ** 2 / one.length / size : 0);
  /** After "管制的期限是…", "拘役的期限是…" tells the same of something else. */
  const afterLast = (passage: Passage, whole: string): Seen =>
    last?.text === passage.text
      ? { [`${goesOn}Same`]: 1 }
      : {
          [`${goesOn}Context`]: shareIn(whole, context),
          [`${goesOn}Title`]: Number(last?.title === passage.title),
          [`${goesOn}Above`]: Number(last?.places[1] === passage.places[1]),
          [`${goesOn}Like`]:
            [...lastWords].filter((word) => whole.includes(word)).length / (lastWords.size || 1),
        };
  return passages.map((passage): Seen => {
    const { said, text, places, names, isList, isOwn } = passage;
    const [own = '', above = '', far = ''] = places;
    const whole = `${above}\n${own}`;
    const isThis = names.map((name) => isTheOne(name, signs)).find((is) => is !== undefined);
    const inOwn = sum(things.map(({ isIn, weight }) => (isIn(own) ? weight : 0)));
    const inAbove = sum(things.map(({ isIn, weight }) => (isIn(above) ? weight : 0)));
    return {
      own: shareIn(own, terms),
      above: shareIn(whole, terms),
      shown: shareIn(text.toLowerCase(), terms),
      far: shareIn(`${whole}\n${far}`, terms),
      letters: shareIn(own, letters),
      lettersAbove: shareIn(whole, letters),
      others: inOwn / 2,
      othersMost: Math.max(0, ...things.map(({ isIn, weight }) => (isIn(own) ? weight : 0))),
      othersAbove: inAbove / 2,
      untold: things.filter(({ isIn, isSaidIn }) => !isIn(whole) && !isSaidIn(whole)).length / 3,
      named: likeName(names[0]),
      headed: likeName(names[1]),
      labelled: Number(things.some(({ isIn }) => isIn((names[0] ?? '').slice(0, LONGEST_LABEL)))),
      meant: Number(isThis === true || isWithin(values, own)),
      // It has more of the question than what it stands under, or what answers such a question.
      tells: Number(
        (!asksForEach && shareIn(whole, terms) > shareIn(above, terms) + LITTLE) ||
          (!asksForAll &&
            ((isDefined && shareIn(own, terms) > LITTLE) ||
              !!wanted?.(said) ||
              things.some(({ isIn, isSaidIn }) => isIn(own) && !isSaidIn(above) && !isIn(above)))),
      ),
      another: Number(isThis === false),
      wanted: Number(!!wanted?.(said)),
      lacks: Number(!!wanted && !wanted(said)),
      // A list may also tell what something is.
      list: Number(isList && !asksForAll && !isDefined),
      listAsked: Number(isList && asksForAll),
      mine: Number(isOwn),
      repeats: Number([...lettersIn(said)].every((letter) => small.includes(letter))),
      length: Math.log(said.length + 5) / 5,
      ...(goesOn && last && afterLast(passage, whole)),
    };
  });
}

import type { Features } from '../likeness';
import { SAME_WORDS } from './same-words';

/** Asks and denies nothing: "有没有网页版" isn't "没有网". */
const WHETHER = /(有没有|能不能|会不会|是不是|行不行|可不可以)/g;
const LONGEST = 300;
const ODD = /[^\p{L}\p{N}]+/gu;

const standing = new Map(
  SAME_WORDS.trim()
    .split('\n')
    .flatMap((line) => {
      const words = line.split(' ');
      return words.map((word) => [word, words[0] ?? ''] as const);
    }),
);
const KNOWN = new RegExp([...standing.keys()].sort((one, other) => other.length - one.length).join('|'), 'g');

/** What a text names, each thing by one word for all that learners call it. */
export const namesIn = (text: string) =>
  new Set(
    [...text.slice(0, LONGEST).toLowerCase().replace(WHETHER, ' ').matchAll(KNOWN)].map(
      ([word]) => standing.get(word) ?? word,
    ),
  );

/** How much each tells: what is named, by whatever word, two such things together, two letters that do, and one. */
const [NAME, BOTH, PAIR, LETTER] = [1.4, 0.3, 0.6, 0.8];

/**
 * What a question has in it that others of its sort may have as well. The assistants have learnt by it, too: whoever
 * changes what is found here, or by which words, runs `npm run learn`.
 */
export function featuresOf(text: string): Features {
  const letters = [...`^${text.slice(0, LONGEST).toLowerCase().replace(ODD, '')}$`];
  const names = [...namesIn(text)].sort();
  return new Map([
    ...letters.map((letter) => [letter, LETTER] as const),
    ...letters.slice(1).map((letter, place) => [`${letters[place]}${letter}`, PAIR] as const),
    ...names.map((name) => [`=${name}`, NAME] as const),
    ...names.flatMap((one, place) =>
      names.slice(place + 1).map((other) => [`${one}=${other}`, BOTH] as const),
    ),
  ]);
}

import { rarityOf, typedWordsOf } from '../making/study/words';

/** A sign that was read in a picture, and what else it may be. */
type Doubtful = { sign: string; others: string[] };

/** From here on a character is so rare that a common one is read for it. */
const RARE = 8.5;
const countOf = (signs: string[]) => typedWordsOf(signs.join('')).length;

/** The signs of a line, where "室息" is "窒息": of what may stand there, only that makes a word. */
export function inWords(read: Doubtful[]) {
  const signs = read.map(({ sign }) => sign);
  for (const [at, { sign, others }] of read.entries())
    for (const other of others) {
      const isOverlooked = rarityOf(other) > Math.max(RARE, rarityOf(sign));
      const changed = signs.with(at, other);
      if (isOverlooked && countOf(changed) < countOf(signs)) signs[at] = other;
    }
  return signs;
}

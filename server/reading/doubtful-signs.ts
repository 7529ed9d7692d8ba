import { sum } from '@/lib/sum';
import { typedWordsOf } from '../making/study/words';
import type { Seen, Sign } from './picture-signs';

/** What makes one word fewer may be so many times less likely by its looks. */
const WORD = 100;
/** What the model is so sure of is no other sign, whatever word that made. */
const KNOWN = 0.98;
/** A dash is no word. */
const countOf = (signs: string[]) =>
  typedWordsOf(signs.join('')).filter(({ word }) => /[\p{L}\p{N}]/u.test(word)).length;

const [OPENING, CLOSING] = ['（《(', '）》)'];

/** The signs of a line, where "胰岛索" is "胰岛素", "神经一体液" "神经—体液", and "《辛丑条约）" closes as it opened. */
export function inWords(read: Sign[]): Seen[] {
  const signs = read.map(({ sign }) => sign);
  const sures = read.map(({ sure }) => sure);
  const opened: number[] = [];
  for (const [at, seen] of read.entries()) {
    const one = seen.sure > KNOWN ? { ...seen, others: [] } : seen;
    const words = one.others.length ? countOf(signs) : 0;
    const weighed = [one, ...one.others].map(({ sign, sure }) => {
      const fewer = one.others.length ? words - countOf(signs.with(at, sign)) : 0;
      return { sign, weight: sure * WORD ** fewer };
    });
    const best = weighed.reduce((best, other) => (other.weight > best.weight ? other : best));
    signs[at] = best.sign;
    // Whatever else it may be makes no word.
    const alone = one.others.length ? words - countOf(signs.with(at, ' ')) - 1 : 0;
    const unlikely = Math.max(0, 1 - sum([one, ...one.others].map(({ sure }) => sure)));
    sures[at] = best.weight / (sum(weighed.map(({ weight }) => weight)) + unlikely * WORD ** alone);
    if (OPENING.includes(one.sign)) opened.push(at);
    const begin = CLOSING.includes(one.sign) ? read[opened.pop() ?? -1] : undefined;
    if (!begin) continue;
    const sureOf = ({ sign, sure, others }: Sign, wanted = '') =>
      [{ sign, sure }, ...others].find((seen) => seen.sign === wanted)?.sure ?? 0;
    const kinds = [...OPENING].map((open, kind) => sureOf(begin, open) * sureOf(one, CLOSING[kind]));
    const kind = kinds.indexOf(Math.max(...kinds));
    if (!kinds[kind]) continue;
    signs[read.indexOf(begin)] = OPENING[kind] ?? '';
    signs[at] = CLOSING[kind] ?? '';
  }
  return signs.map((sign, at) => ({ sign, sure: sures[at] ?? 0 }));
}

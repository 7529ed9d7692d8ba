import type { Fact } from './fact';
import { ITEM } from './sentences';
import { NUMBER, type Term } from './terms';

/** So many sentences before and after one may say the same of something else. */
const NEAR = 20;
const ALIKE = 0.6;
/** Less than this says too little to know by it what it is said of. */
const LEAST_SAID = 8;

const pairsIn = (text: string) =>
  new Set(Array.from(text.slice(1), (letter, at) => (text[at] ?? '') + letter));
const shareOf = (pairs: Set<string>, others: Set<string>) =>
  [...pairs].filter((pair) => others.has(pair)).length / (pairs.size || 1);

/** What is to be done with something, or follows from it. */
const RULES = /^(?:由(?!.*[组构形]成)|应当?|必须|可以|不[得能])|的，(?:不|应|可以|按|由)/;
/** "因果关系由被侵权人举证": such a rule may hold for whatever else stands in its list. */
export const isOneOfList = ({ section, text }: Fact, term: Pick<Term, 'text' | 'at'>) =>
  !term.at &&
  RULES.test(text.slice(term.text.length)) &&
  section.text.split('\n').some((line) => {
    const item = line.trim().replaceAll('**', '');
    return ITEM.test(item) && item.replace(ITEM, '').startsWith(term.text);
  });

/** Leaves each sentence the terms that are the only right answer in their place, as far as the text tells. */
export function withOneAnswer(sentences: Fact[]): Fact[] {
  const pairs = sentences.map(({ text }) => pairsIn(text));
  return sentences.map((fact, place) => {
    const own = pairs[place] ?? new Set();
    const from = Math.max(0, place - NEAR);
    const alike = sentences
      .slice(from, place + NEAR)
      .filter((other, at) => other !== fact && shareOf(own, pairs[from + at] ?? new Set()) >= ALIKE / 2);
    const isSure = (term: Term) => {
      if (term.isExplained || term.tag === NUMBER) return true;
      const left = fact.text.replace(term.text, '');
      if ((!term.at && left.length < LEAST_SAID) || isOneOfList(fact, term)) return false;
      const said = pairsIn(left);
      return !alike.some(({ text }) => !text.includes(term.text) && shareOf(said, pairsIn(text)) >= ALIKE);
    };
    return { ...fact, terms: fact.terms.filter(isSure) };
  });
}

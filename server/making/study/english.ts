import { createRequire } from 'node:module';
import type { Word } from './word';

type Term = { text: string; pre: string; post: string; tags: string[] };
type Tagger = (text: string) => { json: (wish: object) => { terms: Term[] }[] };
let tagger: Tagger | undefined;

/** Kinds as the Chinese dictionary calls them, the first that fits. */
const KINDS: [string, string][] = [
  ['Pronoun', 'r'],
  ['Person', 'nrt'],
  ['Place', 'ns'],
  ['Acronym', 'nz'],
  ['Value', 'm'],
  ['Unit', 'q'],
  ['Plural', 'nn'],
  ['Noun', 'n'],
  ['Verb', 'v'],
  ['Adjective', 'a'],
  ['Adverb', 'd'],
  ['Preposition', 'p'],
  ['Conjunction', 'c'],
  ['Determiner', 'b'],
];
const MOST_WORDS = 4;

/** What hardly names anything, or is a verb after a noun: "other things", "the price rises". */
const NO_NOUN =
  /^(?:its|their|his|her|our|your|most|many|some|all|other|things?|ways?|quantity|number|amount|rises|falls|fits|works|helps|needs|shows|makes|increases|decreases|changes)$/i;
const kindOf = ({ text, tags }: Term) =>
  NO_NOUN.test(text) ? 'r' : (KINDS.find(([tag]) => tags.includes(tag))?.[1] ?? 'x');

/** The words of an English sentence with what lies between them; "carbon dioxide" and "lactic acid" are one each. */
export function englishWords(sentence: string): Word[] {
  tagger ??= createRequire(import.meta.url)('compromise/two') as Tagger;
  const terms = tagger(sentence)
    .json({ terms: { tags: true } })
    .flatMap((part) => part.terms);
  const words: Word[] = [];
  for (let place = 0; place < terms.length; ) {
    const phrase = phraseAt(terms.slice(place, place + MOST_WORDS));
    const [first, last] = [phrase[0], phrase[phrase.length - 1]];
    if (!first || !last) break;
    const word = phrase.map(({ text, post }, at) => text + (at < phrase.length - 1 ? post : '')).join('');
    words.push(...between(first.pre), { word, tag: kindOf(last) }, ...between(last.post));
    place += phrase.length;
  }
  return words;
}

/** The longest row of adjectives and nouns that ends in a noun, or else the first word. */
function phraseAt(terms: Term[]) {
  const end = terms.findIndex(
    (term, at) => !/^[an]/.test(kindOf(term)) || (at < terms.length - 1 && !/^[ -]$/.test(term.post)),
  );
  const row = terms.slice(0, end < 0 ? terms.length : end + Number(/^[an]/.test(kindOf(terms[end] as Term))));
  const last = row.findLastIndex((term) => kindOf(term).startsWith('n'));
  return last > 0 ? row.slice(0, last + 1) : terms.slice(0, 1);
}

const between = (text: string): Word[] => [...text].map((word) => ({ word, tag: 'x' }));

import { type Fact, factsOf, withoutExercises } from './facts';
import { rivalFinder } from './rivals';
import { type Section, sectionsOf } from './sections';
import { askedIn, type Row, type Term, vocabularyOf } from './terms';

const MOST_MAIN = 20;

/** A text as somebody knows it who has studied it. */
export type Study = {
  sections: Section[];
  /** Everything it states, and of that what is true by itself. */
  sentences: Fact[];
  facts: Fact[];
  /** What the whole text turns on. */
  mainTerms: string[];
  /** What a fact can be asked for, the best first. */
  termsIn: (fact: Fact) => Term[];
  rowsIn: (fact: Fact) => Row[];
  /** What could stand in the place of a term, and be wrong there. */
  rivalsOf: (fact: Fact, term: Term, most: number) => string[];
};

export function study(pages: string[], firstPage = 1): Study {
  const sections = withoutExercises(sectionsOf(pages, firstPage));
  const sentences = factsOf(sections);
  const facts = sentences.filter(({ standsAlone }) => standsAlone);
  const vocabulary = vocabularyOf(sections, sentences);
  const terms = new Map(sentences.map((fact) => [fact, askedIn(fact, vocabulary.terms.get(fact) ?? [])]));
  return {
    sections,
    sentences,
    facts,
    mainTerms: mainOf([...vocabulary.terms.values()].flat()),
    termsIn: (fact) => terms.get(fact) ?? [],
    rowsIn: (fact) => vocabulary.rows.get(fact) ?? [],
    rivalsOf: rivalFinder(sentences, vocabulary),
  };
}

/** Those that a longer one holds are left out. */
function mainOf(terms: Term[]) {
  const weights = new Map(terms.flatMap(({ text, tag, weight }) => (tag === 'm' ? [] : [[text, weight]])));
  const sorted = [...weights].sort(([, one], [, other]) => other - one).map(([text]) => text);
  return sorted
    .slice(0, MOST_MAIN)
    .filter((text, _, all) => !all.some((other) => other !== text && other.includes(text)));
}

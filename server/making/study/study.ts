import type { Fact } from './fact';
import { nounsIn } from './nouns';
import { rivalFinder } from './rivals';
import { type Section, sectionsOf, telling } from './sections';
import { statementsIn } from './statements';
import { rowsIn, type Term, termsIn } from './terms';

/** A text as somebody knows it who has studied it. */
export type Study = {
  /** All but the exercises. */
  sections: Section[];
  sentences: Fact[];
  /** Those of them that are true by themselves. */
  facts: Fact[];
  /** What could stand in the place of a term, and be wrong there. */
  rivalsOf: (fact: Fact, term: Term, most: number) => string[];
};

/** Fewer facts than this, and lines without a stop are read as well. */
const FEW = 5;

export function study(pages: string[], firstPage = 1): Study {
  const sections = telling(sectionsOf(pages, firstPage));
  const inSentences = statementsIn(sections);
  const isText = inSentences.filter(({ standsAlone }) => standsAlone).length >= FEW;
  const statements = isText ? inSentences : statementsIn(sections, true);
  const known = nounsIn(sections, statements);
  const sentences = statements.map(({ words: _, ...statement }, place): Fact => {
    const { nouns = [], joints = new Set<number>() } = known[place] ?? {};
    const { text } = statement;
    return { ...statement, nouns, joints, terms: termsIn(text, nouns), rows: rowsIn(text, nouns) };
  });
  return {
    sections,
    sentences,
    facts: sentences.filter(({ standsAlone }) => standsAlone),
    rivalsOf: rivalFinder(sentences),
  };
}

/**
 * The same for what is learned beside the text. Where it says little that is true by itself, as a lesson of a few
 * lines, every sentence counts, and can be asked for whatever it names.
 */
export function inPlace(known: Study): Study {
  const isEnough = known.facts.filter(({ terms }) => terms.length).length >= FEW;
  return isEnough ? known : { ...known, facts: known.sentences.map(withSomeTerm) };
}

function withSomeTerm(fact: Fact): Fact {
  if (fact.terms.length) return fact;
  const named = fact.nouns.filter(({ text }) => fact.text.split(text).length === 2);
  return { ...fact, terms: named.toSorted((one, other) => other.weight - one.weight) };
}

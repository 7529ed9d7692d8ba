import type { Fact } from './fact';
import { nounsIn } from './nouns';
import { type Rivals, rivalsIn } from './rivals';
import { holdsQuestions, type Section, sectionsOf, telling } from './sections';
import { linesOf, statementsIn } from './statements';
import { rowsIn, termsIn } from './terms';

/** A text as somebody knows it who has studied it. */
export type Study = Rivals & {
  /** All but the exercises. */
  sections: Section[];
  sentences: Fact[];
  /** Those of them that are true by themselves. */
  facts: Fact[];
};

/** Fewer facts than this, and lines without a stop are read as well. */
const FEW = 5;

export function study(pages: string[], firstPage = 1): Study {
  const told = telling(sectionsOf(pages, firstPage));
  const inSentences = statementsIn(told);
  // Around questions such lines are titles and instructions.
  const isText =
    pages.some(holdsQuestions) || inSentences.filter(({ standsAlone }) => standsAlone).length >= FEW;
  const sections = isText ? told : told.map((section) => ({ ...section, text: linesOf(section.text) }));
  const statements = isText ? inSentences : statementsIn(sections, true);
  const known = nounsIn(sections, statements);
  const sentences = statements.map(({ words: _, ...statement }, place): Fact => {
    const { nouns = [], joints = new Set<number>() } = known[place] ?? {};
    const { text } = statement;
    return { ...statement, nouns, joints, terms: termsIn(statement, nouns), rows: rowsIn(text, nouns) };
  });
  return {
    sections,
    sentences,
    facts: sentences.filter(({ standsAlone }) => standsAlone),
    ...rivalsIn(sentences),
  };
}

/**
 * The same where a text is but a few lines, or where nothing in it can be asked for by itself: then its sentences can be
 * asked for whatever they name.
 */
export function inPlace(known: Study): Study {
  const { facts, sentences } = known;
  const isEnough = sentences.length > FEW && facts.some(({ terms }) => terms.length);
  return isEnough ? known : { ...known, facts: (facts.length ? facts : sentences).map(withSomeTerm) };
}

function withSomeTerm(fact: Fact): Fact {
  if (fact.terms.length) return fact;
  const named = fact.nouns.filter(({ text, isPhrase }) => !isPhrase && fact.text.split(text).length === 2);
  return { ...fact, terms: named.toSorted((one, other) => other.weight - one.weight) };
}

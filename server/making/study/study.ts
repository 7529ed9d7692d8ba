import { grouped } from '@/lib/grouped';
import { withOneAnswer } from './answers';
import type { Fact } from './fact';
import { isName } from './naming';
import { nounsIn } from './nouns';
import { isOfSchool } from './parts';
import { type Rivals, rivalsIn } from './rivals';
import { type Section, sectionsOf, telling } from './sections';
import { statementsIn } from './statements';
import { isClear, rowsIn, termsIn } from './terms';

/** A text as somebody knows it who has studied it. */
export type Study = Rivals & {
  /** All but the exercises. */
  sections: Section[];
  sentences: Fact[];
  /** Those of them that are true by themselves. */
  facts: Fact[];
};

export function study(pages: string[], firstPage = 1): Study {
  const sections = telling(sectionsOf(pages, firstPage));
  const statements = statementsIn(sections);
  const known = nounsIn(sections, statements);
  const areas = areasOf(sections);
  const named = statements.map(({ words: _, ...statement }, place): Fact => {
    const { nouns = [], joints = new Set<number>() } = known[place] ?? {};
    const { text, section } = statement;
    const area = areas.get(section) ?? '';
    return { ...statement, area, nouns, joints, terms: termsIn(statement, nouns), rows: rowsIn(text, nouns) };
  });
  const sentences = withOneAnswer(named);
  const rivals = new Map(
    [...grouped(sentences, ({ area }) => area)].map(([area, own]) => [area, rivalsIn(own)]),
  );
  return {
    sections,
    sentences,
    facts: sentences.filter(({ standsAlone }) => standsAlone),
    rivalsOf: (fact, term, most) => rivals.get(fact.area)?.rivalsOf(fact, term, most) ?? [],
    isKin: (one, other) => [...rivals.values()].some(({ isKin }) => isKin(one, other)),
  };
}

/** Notes of a whole day name the subject above each part; nothing of one stands beside another's. */
function areasOf(sections: Section[]) {
  let within: Section | undefined;
  return new Map(
    sections.map((section) => {
      if (isOfSchool(section.title)) within = section;
      else if (within && section.level <= within.level) within = undefined;
      return [section, within?.title ?? ''];
    }),
  );
}

const FEW_LINES = 200;

/** The same where a text is but a few lines: then its sentences can be asked for whatever they name. */
export function inPlace(known: Study): Study {
  const length = known.sections.reduce((sum, { text }) => sum + text.length, 0);
  if (length > FEW_LINES) return known;
  const whole = known.sentences.filter(({ text }) => /[。.]$/.test(text));
  return { ...known, facts: (known.facts.length ? known.facts : whole).map(withSomeTerm) };
}

function withSomeTerm(fact: Fact): Fact {
  if (fact.terms.length) return fact;
  const named = fact.nouns.filter(
    (noun) =>
      !noun.isPhrase &&
      isName(noun.text) &&
      isClear(fact.text, noun) &&
      fact.text.split(noun.text).length === 2,
  );
  return { ...fact, terms: named.toSorted((one, other) => other.weight - one.weight) };
}

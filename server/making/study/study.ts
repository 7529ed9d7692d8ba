import { grouped } from '@/lib/grouped';
import { isOneOfList, withOneAnswer } from './answers';
import type { Fact } from './fact';
import { isName } from './naming';
import { nounsIn } from './nouns';
import { isOfSchool } from './parts';
import { type Rivals, rivalsIn } from './rivals';
import type { Section } from './section';
import { sectionsOf, telling } from './sections';
import { statementsIn } from './statements';
import { isClear, rowsIn, type Term, termsIn } from './terms';
import { wordsOf } from './words';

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

/** Half a page of notes. */
const SHORT = 600;
const FEW = 3;

/** The same where a text is short: then its sentences can be asked for what they begin with, and a few for whatever they name. */
export function inPlace(known: Study): Study {
  const length = known.sections.reduce((sum, { text }) => sum + text.length, 0);
  if (length > SHORT) return known;
  const whole = known.sentences.filter(({ text }) => /[。.]$/.test(text));
  const facts = known.facts.length ? known.facts : whole;
  return { ...known, facts: facts.map((fact) => withSomeTerm(fact, known.sentences.length > FEW)) };
}

function withSomeTerm(fact: Fact, isOnlySubject: boolean): Fact {
  const { text, definition, nouns } = fact;
  if (fact.terms.length || definition) return fact;
  const named = [...nouns.filter(({ isPhrase }) => !isPhrase), ...unknownIn(fact)].filter(
    (noun) =>
      isName(noun.text) &&
      isClear(text, noun) &&
      !isOneOfList(fact, noun) &&
      text.split(noun.text).length === 2 &&
      !(isOnlySubject && (noun.at || /^[的、和与：]/.test(text.slice(noun.text.length)))),
  );
  return { ...fact, terms: named.toSorted((one, other) => other.weight - one.weight) };
}

/** What no dictionary knows is a name where something is said of it: "软流层在上地幔的上部". */
function unknownIn({ text }: Fact): Term[] {
  const [opening, next] = wordsOf(text);
  const isSubject = opening?.tag === 'x' && opening.word.length < 5 && /^[vp]/.test(next?.tag ?? '');
  return isSubject ? [{ text: opening.word, at: 0, tag: 'n', weight: 0 }] : [];
}

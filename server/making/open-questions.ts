import { htmlOf } from '../banks/html';
import { IN_OWN_WORDS } from './cited';
import { caseIn, isTranslated } from './spoken';
import type { Fact } from './study/fact';
import { asksForPoints, subjectOf } from './study/sections';
import { passagesOf } from './study/sentences';
import type { Study } from './study/study';
import { rowIn } from './study/tables';
import { stopOf } from './study/words';
import type { About, IsNew, Maker } from './turns';

type OpenQuestion = { question: string; answer: string; explanation: string; about: About };
/** The same in plain text, with what to say one by one. */
type CoreQuestion = { question: string; points: string[]; about: About };

/** Whoever has to name more of them at once learns none. */
const MOST_POINTS = 6;

/** Questions to answer in one's own words: about a section, or a term that is explained. */
export const coreQuestions: Maker<CoreQuestion> = {
  worth: ({ section, definition, terms: [term] }) =>
    (term?.weight ?? 0) + (asksForPoints(section.title) ? 50 : 0) + (definition ? 40 : 0),
  make: (fact, _, known, isNew) =>
    onSection(fact, known, isNew) ?? onDefinition(fact, known, isNew) ?? onCase(fact, isNew),
};

/** As a bank keeps them. */
export const openQuestions: Maker<OpenQuestion> = {
  worth: coreQuestions.worth,
  make(fact, terms, known, isNew) {
    // Of a short text a question about all of it leaves nothing for the others.
    const leavesMore = ({ facts }: About) => facts.length < 2 || 2 * facts.length <= known.facts.length;
    const made = coreQuestions.make(fact, terms, known, (about) => isNew(about) && leavesMore(about));
    return (
      made && {
        question: htmlOf(made.question),
        answer: made.points.map(htmlOf).join('<br>'),
        explanation: IN_OWN_WORDS,
        about: made.about,
      }
    );
  },
};

function onSection({ section, definition }: Fact, { facts, sections }: Study, isNew: IsNew) {
  const asks = asksForPoints(section.title);
  const next = sections[sections.indexOf(section) + 1];
  const subject = subjectOf(section, sections);
  const isIntroduction = next && next.level > section.level;
  if (!subject || isIntroduction || (definition && !asks)) return;
  const points = passagesOf(section.text).flatMap(({ text, items }) => [text, ...items].filter(Boolean));
  // A list of words has no points, nor has a table.
  if (points.some((point) => /^[a-z][^：]*：/i.test(point) || (!asks && rowIn(point)))) return;
  const about = { facts: facts.filter((fact) => fact.section === section), term: section.title };
  if (!points.length || points.length > MOST_POINTS || about.facts.length < 2 || !isNew(about)) return;
  const question = asks ? `简述${subject}。` : `简要说明“${subject}”的要点。`;
  return { question, points, about };
}

function onDefinition(fact: Fact, { facts }: Study, isNew: IsNew) {
  const { definition, section } = fact;
  if (!definition || isTranslated(definition)) return;
  const { name, meaning } = definition;
  // "维生素A" begins with "维生素", and is something else.
  const tells = (other: Fact) =>
    other !== fact && other.section === section && other.nouns.some(({ at, text }) => !at && text === name);
  const more = facts.filter(tells).slice(0, 2);
  const about = { facts: [fact, ...more], term: name };
  const points = [meaning + stopOf(meaning), ...more.map(({ text }) => text)];
  return isNew(about) ? { question: `什么是“${name}”？请简要说明。`, points, about } : undefined;
}

function onCase(fact: Fact, isNew: IsNew) {
  const found = caseIn(fact);
  if (!found) return;
  const about = { facts: [fact], term: found.question };
  return isNew(about) ? { question: found.question, points: [found.answer], about } : undefined;
}

import { refuse } from '../refusal';
import type { Section } from './study/sections';
import { lengthOf, passagesOf, sentencesOf } from './study/sentences';
import { isList } from './study/statements';
import { type Fact, study } from './study/study';
import { NUMBER } from './study/terms';

export type Point = { term?: string; text: string };

const MOST_ITEMS = 8;

/** A text as its summaries know it; one that says nothing is refused. */
export function read(pages: string[], firstPage: number) {
  const known = study(pages, firstPage);
  const { sections, sentences } = known;
  const told = new Map<Section, Fact[]>(sections.map((section) => [section, []]));
  for (const sentence of sentences) told.get(sentence.section)?.push(sentence);
  const isEmpty = !sentences.length && !sections.some((section) => listsOf(section).length);
  return isEmpty ? refuse(400, '资料里没有可以整理的完整句子') : { ...known, told };
}
export type Known = ReturnType<typeof read>;

/** The sentences that say most, in their order: each about something else, and one of each section before a second. */
export function pointsOf(sections: Section[], { told }: Known, most: number): Point[] {
  const points = sections.flatMap((section) => {
    const own = told.get(section) ?? [];
    const clear = own.filter(({ standsAlone }) => standsAlone);
    // Below its heading also a sentence is understood that would say little elsewhere.
    return (clear.length ? clear : own.slice(0, 2))
      .map(({ text, terms }) => {
        const burden = Math.max(0, lengthOf(text) - 60) / 4;
        const term = terms.find(({ tag }) => tag !== NUMBER)?.text;
        return {
          term,
          text,
          place: own.findIndex((one) => one.text === text),
          worth: (terms[0]?.weight ?? 0) - burden,
        };
      })
      .sort((one, other) => other.worth - one.worth)
      .map((point, turn) => ({ ...point, turn, section: sections.indexOf(section) }));
  });
  const seen = new Set<string>();
  return points
    .sort((one, other) => one.turn - other.turn || other.worth - one.worth)
    .filter(({ term }) => !term || (!seen.has(term) && seen.add(term)))
    .slice(0, most)
    .sort((one, other) => one.section - other.section || one.place - other.place);
}

/** What a section lists, each list with the line that leads to it. */
export const listsOf = ({ text }: Section) =>
  passagesOf(text)
    .filter((passage) => passage.text && isList(passage))
    .map(({ text, items }) => ({ text: sentencesOf(text).at(-1) ?? '', items: items.slice(0, MOST_ITEMS) }));

/** A line of a mind map or a slide has room for so much. */
const ROOM = 50;

/** As many clauses as there is room for. */
export function fitting(text: string) {
  const clauses = text.split(/(?<=[，,；;])/);
  while (clauses.length > 1 && lengthOf(clauses.join('')) > ROOM) clauses.pop();
  const told = clauses.join('');
  return told === text ? text : `${told.replace(/[，,；;]$/, '')}…`;
}

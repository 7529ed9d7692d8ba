import { refuse } from '../refusal';
import type { Fact } from './study/fact';
import { type Section, subjectOf } from './study/sections';
import { lengthOf, type Passage, passagesOf, sentencesOf } from './study/sentences';
import { isList } from './study/statements';
import { study } from './study/study';
import { NUMBER } from './study/terms';

export type Point = {
  text: string;
  /** What stands out in it. */
  term?: string;
  /** What it tells of. */
  topic?: string;
};

const MOST_ITEMS = 8;

/** A text as its summaries know it; one that says nothing is refused. */
export function read(pages: string[], firstPage: number) {
  const known = study(pages, firstPage);
  const { sections, sentences } = known;
  const told = new Map<Section, Fact[]>(sections.map((section) => [section, []]));
  for (const sentence of sentences) told.get(sentence.section)?.push(sentence);
  const isEmpty = !sentences.length && !sections.some((section) => itemsIn(section).length);
  return isEmpty ? refuse(400, '资料里没有可以整理的完整句子') : { ...known, told };
}
export type Known = ReturnType<typeof read>;

/** How a text says that something matters. */
const MATTERS = /标志着|开端|转折|意义|根本|核心|实质|本质|关键|决定|最(?!终|后|近|初|惠)|第一[个次部]/;

/** The sentences that say most, in their order: each about something else, and one of each section before a second. */
export function pointsOf(sections: Section[], { told }: Known, most: number): Point[] {
  const points = sections.flatMap((section) => {
    const own = told.get(section) ?? [];
    const subject = subjectOf(section);
    const clear = own.filter(({ standsAlone }) => standsAlone);
    // Below its heading also a sentence is understood that would say little elsewhere.
    return (clear.length ? clear : own.slice(0, 2))
      .map(({ text, terms }) => {
        const burden = Math.max(0, lengthOf(text) - 60) / 4;
        const named = terms.filter(({ tag }) => tag !== NUMBER);
        const topic = named.find(({ at, isExplained }) => at === 0 || isExplained)?.text;
        const matters = MATTERS.test(text) || (subject && text.includes(subject));
        return {
          term: topic ?? named[0]?.text,
          topic,
          text,
          place: own.findIndex((one) => one.text === text),
          worth: (terms[0]?.weight ?? 0) + (matters ? 6 : 0) - burden,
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

/** What a section lists: right below its heading, and each with the line that leads to it. */
export function listsOf({ text }: Section): [opening: string[], lists: { text: string; items: string[] }[]] {
  const lists = passagesOf(text).filter((passage) => passage.items.length && isList(passage));
  const itemsOf = ({ items }: Passage) => items.slice(0, MOST_ITEMS);
  return [
    lists.flatMap((list) => (list.text ? [] : itemsOf(list))),
    lists.flatMap((list) =>
      list.text ? { text: sentencesOf(list.text).at(-1) ?? '', items: itemsOf(list) } : [],
    ),
  ];
}
export const itemsIn = (section: Section) => {
  const [opening, lists] = listsOf(section);
  return [...opening, ...lists.flatMap(({ items }) => items)];
};

/** What a section says beside its lists. */
export function pointsBeside(section: Section, known: Known, most: number) {
  const listed = itemsIn(section);
  return pointsOf([section], known, most).filter(({ text }) => !listed.includes(text));
}

/** A line of a mind map or a slide has room for so much. */
const ROOM = 50;

/** As many clauses as there is room for. */
export function fitting(text: string) {
  const clauses = text.split(/(?<=[，,；;])/);
  while (clauses.length > 1 && lengthOf(clauses.join('')) > ROOM) clauses.pop();
  const told = clauses.join('');
  return told === text ? text : `${told.replace(/[，,；;]$/, '')}…`;
}

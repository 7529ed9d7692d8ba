import { refuse } from '../refusal';
import type { Fact } from './study/fact';
import type { Section } from './study/section';
import { subjectOf } from './study/sections';
import { lengthOf, passagesOf, sentencesOf } from './study/sentences';
import { study } from './study/study';
import { rowIn } from './study/tables';
import { NUMBER } from './study/terms';

export type Point = {
  text: string;
  /** What stands out in it. */
  term?: string;
  /** What it tells of, and what it says that this is. */
  topic?: string;
  meaning?: string;
  /** Its place in the section. */
  paragraph?: number;
};

/** A text as its summaries know it. */
export function readIfPossible(pages: string[], firstPage = 1) {
  const known = study(pages, firstPage);
  const { sections, sentences } = known;
  const told = new Map<Section, Fact[]>(sections.map((section) => [section, []]));
  for (const sentence of sentences) told.get(sentence.section)?.push(sentence);
  const isEmpty = !sentences.length && !sections.some((section) => itemsIn(section).length);
  return isEmpty ? undefined : { ...known, told };
}
export const read = (pages: string[], firstPage: number) =>
  readIfPossible(pages, firstPage) ?? refuse(400, '资料里没有可以整理的完整句子');
export type Known = ReturnType<typeof read>;

/** How a text says that something matters. */
const MATTERS = /标志着|开端|转折|意义|根本|核心|实质|本质|关键|决定|最(?!终|后|近|初|惠)|第一[个次部]/;

/** The sentences that say most, in their order: each about something else, and one of each section before a second. */
export function pointsOf(sections: Section[], known: Known, most: number, listed = ''): Point[] {
  const points = sections.flatMap((section) => {
    const own = (known.told.get(section) ?? []).filter(
      // An item may be cut into statements, each with the words that lead to it.
      ({ text }) => !listed.includes(text.replace(/^[^：]*：|。$/g, '')),
    );
    const subject = subjectOf(section, known.sections);
    const clear = own.filter(({ standsAlone }) => standsAlone);
    // Below its heading also a sentence is understood that would say little elsewhere.
    return (clear.length ? clear : own.slice(0, 2))
      .map(({ text, terms, definition, paragraph }) => {
        const burden = Math.max(0, lengthOf(text) - 60) / 4;
        const named = terms.filter(({ tag }) => tag !== NUMBER);
        const topic = definition?.name ?? named.find(({ at }) => at === 0)?.text;
        const matters = MATTERS.test(text) || (subject && text.includes(subject));
        const isCore = definition && subject?.includes(definition.name);
        return {
          term: topic ?? named[0]?.text,
          topic,
          meaning: definition?.meaning,
          text,
          paragraph,
          place: own.findIndex((one) => one.text === text),
          worth: (terms[0]?.weight ?? 0) + (matters ? 6 : 0) + (isCore ? 30 : definition ? 6 : 0) - burden,
        };
      })
      .sort((one, other) => other.worth - one.worth)
      .map((point, turn) => ({ ...point, turn, section: sections.indexOf(section) }));
  });
  const seen = new Set<string>();
  return points
    .sort((one, other) => one.turn - other.turn || other.worth - one.worth)
    .filter(({ topic }) => !topic || (!seen.has(topic) && seen.add(topic)))
    .slice(0, most)
    .sort((one, other) => one.section - other.section || one.place - other.place);
}

type List = { lead: string; items: string[] };

/** The paragraphs of a section, as far as they list something, each with the line that leads to that, where one does. */
export const listsOf = ({ text, isMistaken }: Section): List[] =>
  passagesOf(text).map((passage) => ({
    lead: passage.items.length ? leadIn(passage.text) : '',
    // What an item goes on to say is no item itself, unless it is more of the same.
    items: isMistaken
      ? passage.items
      : passage.items.map((item) => rowIn(item) ?? item.split(/(?<=[。！？])/, 1)[0] ?? ''),
  }));
/** What leads to a list has no stop. */
function leadIn(text: string) {
  const last = sentencesOf(text).at(-1) ?? '';
  return /[。！.]$/.test(last) ? '' : last;
}

export const itemsIn = (section: Section) => listsOf(section).flatMap(({ items }) => items);

/** What a section says, paragraph by paragraph: its points, and what it lists below them. */
export function paragraphsOf(section: Section, known: Known, most: number): (List & { points: Point[] })[] {
  const listed = passagesOf(section.text).flatMap(({ text, items }) =>
    items.length ? [leadIn(text), ...items] : [],
  );
  const points = pointsOf([section], known, most, listed.join('\n'));
  return listsOf(section)
    .map((list, place) => ({ ...list, points: points.filter(({ paragraph }) => paragraph === place) }))
    .filter((told) => told.points.length || told.items.length);
}

/** A line of a mind map or a slide has room for so much. */
const ROOM = 75;

/** The points that there is room for, and of a definition or the only point as many clauses. */
export function fitting(points: Point[]): Point[] {
  const short = points.filter(({ text, meaning }) => meaning || lengthOf(text) <= ROOM);
  return (short.length ? short : points.slice(0, 1)).map((point) => ({ ...point, text: cut(point.text) }));
}

function cut(text: string) {
  if (lengthOf(text) <= ROOM) return text;
  const clauses = text.split(/(?<=[，,；;])/);
  while (clauses.length > 1 && lengthOf(clauses.join('')) > ROOM) clauses.pop();
  return `${clauses.join('').replace(/[，,；;]$/, '')}…`;
}

import type { Definition } from './definitions';
import type { Section } from './section';
import { isEnglish } from './words';

/** A sentence that is true wherever it is read, with what it can be asked for. */
export type Fact = Told & {
  section: Section;
  /** Where it stands among the others. */
  place: number;
};
export type Told = {
  text: string;
  /** Words that nothing else in the text could stand for, and others of their kind that would be wrong there. */
  answer?: { text: string; at: number; rivals: string[] };
  /** Asks for the answer as one says it; without it, there is only a gap in its place. */
  question?: string;
  definition?: Definition & { others: Definition[] };
  /** What could be taken for it is still to be looked for around it. */
  isAlone?: boolean;
  /** The list that it stands in: only there is what could be taken for it. */
  list?: unknown;
  /** What a line announces, or a section says, one by one. */
  items?: string[];
  /** It is asked for a whole part of the text. */
  isPart?: boolean;
};

/** "预付年金" is a "年金", too. */
const areKindred = (one: Definition, other: Definition) =>
  other.name.includes(one.name) || one.meaning.endsWith(other.name);

/** What gives a name away where it stands again: "惯" and "性" side by side, or any of its longer words. */
const partsOf = (name: string) =>
  isEnglish(name)
    ? (name.toLowerCase().match(/[a-z]{3,}/g) ?? [])
    : [...name].map((_, at) => name.slice(at, at + 2)).filter((pair) => pair.length > 1);
export const givesAway = (text: string, name: string, besides = '') =>
  partsOf(name).some((part) => text.toLowerCase().includes(part) && !besides.toLowerCase().includes(part));

type Named = Pick<Definition, 'name' | 'meaning'>;
/** "两位数以上的通货膨胀" can only be a "通货膨胀", and "形成三角洲" only tells of a "三角洲". */
const tellsItself = ({ name, meaning }: Named, other: Named) => givesAway(meaning, name, other.name);

/** Whether of two things either could be taken for the other. */
export const areAlike = (one: Named, other: Named) =>
  !tellsItself(one, other) &&
  !tellsItself(other, one) &&
  // "受要约人同意要约的意思表示" can't be the "要约".
  !one.meaning.includes(other.name) &&
  !other.meaning.includes(one.name);

/** A definition is asked for its name, among those that stand beside it. */
export function asked(definition: Definition, at: number, beside: Definition[]) {
  const apart = beside.filter(
    (other) =>
      other.isSure === definition.isSure &&
      // "民主集中制是…原则" and "人大代表是…人员" have nothing in common.
      (definition.isSure || other.name.at(-1) === definition.name.at(-1)) &&
      areAlike(definition, other) &&
      !areKindred(definition, other) &&
      !areKindred(other, definition),
  );
  const others = [...new Map(apart.map((other) => [other.name, other])).values()];
  return {
    definition: { ...definition, others },
    answer: { text: definition.name, at, rivals: others.map(({ name }) => name) },
  };
}

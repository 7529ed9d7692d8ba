import type { Definition } from './definitions';
import type { Section } from './section';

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
  /** The list that it stands in: only there is what could be taken for it. */
  list?: unknown;
  /** What a line announces, or a section says, one by one. */
  items?: string[];
};

/** "预付年金" is a "年金", too. */
const areKindred = (one: Definition, other: Definition) =>
  other.name.includes(one.name) || one.meaning.endsWith(other.name);

/** A definition is asked for its name, among those that stand beside it. */
export function asked(definition: Definition, at: number, beside: Definition[]) {
  // "两位数以上的通货膨胀" can only be a "通货膨胀".
  const kind = definition.name.slice(-2);
  const isTold = definition.meaning.includes(kind);
  const apart = beside.filter(
    (other) =>
      other.isSure === definition.isSure &&
      (!isTold || other.name.endsWith(kind)) &&
      !areKindred(definition, other) &&
      !areKindred(other, definition),
  );
  const others = [...new Map(apart.map((other) => [other.name, other])).values()];
  return {
    definition: { ...definition, others },
    answer: { text: definition.name, at, rivals: others.map(({ name }) => name) },
  };
}

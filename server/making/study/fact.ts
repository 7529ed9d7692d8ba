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

/** A definition is asked for its name, among those that stand beside it. */
export function asked(definition: Definition, at: number, beside: Definition[]) {
  const others = [...new Map(beside.map((other) => [other.name, other])).values()];
  return {
    definition: { ...definition, others },
    answer: { text: definition.name, at, rivals: others.map(({ name }) => name) },
  };
}

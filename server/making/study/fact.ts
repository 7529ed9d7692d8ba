import type { Noun } from './nouns';
import type { Statement } from './statements';
import type { Row, Term } from './terms';

/** A sentence with what is known about it. */
export type Fact = Omit<Statement, 'words'> & {
  /** The school subject that it belongs to, where the text is of several. */
  area: string;
  nouns: Noun[];
  /** What it can be asked for, the best first. */
  terms: Term[];
  rows: Row[];
  /** The places between its words. */
  joints: Set<number>;
};

import type { Frame } from './frames';

/** A line as it is set on its page; heights grow upwards. */
export type Line = {
  /** Empty where it can't be read. */
  text: string;
  left: number;
  right: number;
  y: number;
  size: number;
  isBold: boolean;
  /** Set as on a typewriter. */
  isCode?: boolean;
  /** Begins a footnote, whose mark is left out. */
  isNote?: boolean;
  /** A bookmark leads to it: 1 for a chapter. */
  level?: number;
  /** What stands apart on it, as the cells of a table do. */
  parts?: Line[];
  /** What is ruled around it. */
  frame?: Frame;
  /** A whole table, told in lines of its own. */
  isTable?: boolean;
};

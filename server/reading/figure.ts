import type { Place } from './picture-frames';

/** A picture in a text, by the last letters before it. */
export type PlacedFigure = {
  path: string;
  before: string;
  /** What is written in it, as a text has it that was read from a page. */
  words?: string[];
  /** No higher than a line or two: a formula, or nothing but decoration. */
  isSmall?: boolean;
};
export type Figure = Omit<PlacedFigure, 'path'> & { bytes: Uint8Array };
/** A picture on a page that is one itself. */
export type DrawnFigure = Omit<PlacedFigure, 'path'> & { place: Place };

/** So many letters before it are kept. */
export const LONGEST_BEFORE = 40;

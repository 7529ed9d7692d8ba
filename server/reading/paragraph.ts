import { between } from '@/lib/library/unwrapped';
import type { Line } from './line';

/** A line as it stands before the next one of its paragraph. */
const beforeNext = (line: string, next: string) =>
  /[a-z]-$/.test(line) && /^\p{L}/u.test(next) ? line.slice(0, -1) : line + between(line, next);

export const joined = (lines: string[]) =>
  lines
    .map((line, place) => (place + 1 < lines.length ? beforeNext(line, lines[place + 1] ?? '') : line))
    .join('');

/** What no program breaks: a word, or a character with the punctuation around it, as in "志》、《永" and "A、D、E，". */
const [OPENING, CLOSING] = ['[（《“‘「【(]', '[，。、；：！？”’）》」】…—]'];
const BEGINNING = new RegExp(
  `^${OPENING}{0,3}(?:[\\x21-\\x7e’]{1,20}|.)` +
    `(?:${CLOSING}{0,4}${OPENING}{1,3}(?:\\w{1,9}|.)|${CLOSING}{1,4} ?\\w{1,9}){0,8}${CLOSING}{0,4}`,
  'u',
);
const WIDE = /[\u2e80-\uffff]/g;

/** How much room a line's beginning would have taken on the line above, or a little more. */
export function beginningOf({ text, size }: Line) {
  const [beginning = ''] = BEGINNING.exec(text) ?? [];
  const wide = beginning.match(WIDE)?.length ?? 0;
  return Math.max(2, 1 + wide + (beginning.length - wide) * 0.5) * size;
}

/** The lines of a cell whose words reach to this edge. One that ends early ends a paragraph. */
export const textOfCell = (lines: Line[], edge: number) =>
  lines
    .map(({ text, right }, place) => {
      const next = lines[place + 1];
      if (!next) return text;
      return right + Math.max(beginningOf(next), 3 * next.size) > edge
        ? beforeNext(text, next.text)
        : `${text}\n`;
    })
    .join('');

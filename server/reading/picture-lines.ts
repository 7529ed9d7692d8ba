import { grouped } from '@/lib/grouped';
import type { Line } from './line';
import type { Words } from './picture-words';

/** Documents are set in letters of about this size, which tells what is near in them. */
const USUAL_SIZE = 10;
/** No two frames are of quite the same height; a heading is larger by more. */
const ALIKE = 0.25;

/** What stands on one line of a page, from left to right. */
function rowsOf(lines: Line[]) {
  const rows: Line[][] = [];
  for (const line of lines.toSorted((one, other) => other.y - one.y)) {
    const row = rows.at(-1);
    const isBeside =
      row?.[0] && row[0].y - line.y < line.size / 2 && !row.some((other) => overlap(other, line));
    if (isBeside) row.push(line);
    else rows.push([line]);
  }
  return rows.map((row): Line => {
    const parts = row.toSorted((one, other) => one.left - other.left);
    const [first] = parts as [Line];
    if (parts.length < 2) return first;
    const text = parts.map((part) => part.text).join(' ');
    return { ...first, text, right: Math.max(...parts.map(({ right }) => right)), parts };
  });
}
const overlap = (one: Line, other: Line) => one.left < other.right && other.left < one.right;

/** A column of text is wider than that, in heights of its letters; one of a table isn't. */
const LEAST_COLUMN = 12;
const LEAST_LINES = 3;
/** The columns of a page, one after the other, as far as nothing stands across both. */
function columnsOf(lines: Line[]): Line[][] {
  const middle =
    (Math.max(...lines.map(({ right }) => right)) + Math.min(...lines.map(({ left }) => left))) / 2;
  const sideOf = ({ left, right }: Line): 'left' | 'right' | 'across' =>
    right < middle ? 'left' : left > middle ? 'right' : 'across';
  const wide = grouped(
    lines.filter(({ left, right }) => right - left > LEAST_COLUMN * USUAL_SIZE),
    sideOf,
  );
  const [lefts = 0, rights = 0, across = 0] = (['left', 'right', 'across'] as const).map(
    (side) => wide.get(side)?.length,
  );
  if (Math.min(lefts, rights) < LEAST_LINES || across > (lefts + rights) / 2) return [lines];
  const columns: Line[][] = [];
  let below = { left: [] as Line[], right: [] as Line[] };
  for (const line of lines.toSorted((one, other) => other.y - one.y)) {
    const side = sideOf(line);
    if (side !== 'across') below[side].push(line);
    else {
      columns.push(below.left, below.right, [line]);
      below = { left: [], right: [] };
    }
  }
  return [...columns, below.left, below.right];
}

/** The words in a picture of a page, as lines that can be set like those of a document. */
export function linesOf(words: Words[]): Line[] {
  const [first] = words;
  if (!first) return [];
  const heights = words.flatMap(({ height, text }) => Array<number>(text.length).fill(height));
  const usual = heights.sort((one, other) => one - other)[Math.floor(heights.length / 2)] ?? 1;
  const turn = (first.turn * Math.PI) / 180;
  const lines = words.map(({ text, x, y, width, height }): Line => {
    const [across, down] = [
      x * Math.cos(turn) + y * Math.sin(turn),
      y * Math.cos(turn) - x * Math.sin(turn),
    ].map((place) => (place * USUAL_SIZE) / usual) as [number, number];
    const half = (width / 2 / usual) * USUAL_SIZE;
    const size = (height / usual) * USUAL_SIZE;
    return {
      text,
      left: across - half,
      right: across + half,
      y: -down,
      size: Math.abs(height / usual - 1) < ALIKE ? USUAL_SIZE : Math.round(size),
      isBold: false,
    };
  });
  return columnsOf(lines).flatMap(rowsOf);
}

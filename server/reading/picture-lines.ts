import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import type { Frame } from './frames';
import type { Line } from './line';
import { lyingBy, type Place, ROOMY, type Words } from './picture-frames';
import { withRuledTables } from './ruled-tables';

/** Documents are set in letters of about this size, which tells what is near in them. */
const USUAL_SIZE = 10;
/** No two frames are of quite the same height; a heading is larger by more. */
const ALIKE = 0.25;
/** Short as it is, its frame may come out too high. */
const OPTION = /^[A-H][.．、]/;

/** Cells of a table are further apart, in heights of their letters. */
const CLOSE = 2;
/** So much of the height of a frame is left free at each of its ends. */
const FREE = 0.25;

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
    const parts = row.toSorted((one, other) => one.left - other.left).reduce(withNext, []);
    const [first] = parts as [Line];
    if (parts.length < 2) return first;
    const text = parts.map((part) => part.text).join(' ');
    return { ...first, text, right: Math.max(...parts.map(({ right }) => right)), parts };
  });
}
/** What stands close to the last words belongs to them, as what follows the mark of an option; so does what closes a bracket. */
function withNext(parts: Line[], next: Line): Line[] {
  const last = parts.at(-1);
  const isClosing = last?.text.endsWith(ROOM) && /^[)）]/.test(next.text);
  if (!last || (!isClosing && next.left - last.right > CLOSE * USUAL_SIZE)) return [...parts, next];
  const own = isClosing ? next.text.slice(1) : next.text;
  const text = `${last.text}${ROOMY.test(last.text) ? '' : ' '}${own}`;
  return [...parts.slice(0, -1), { ...last, text, right: next.right }];
}
/** By more than a letter: a gap may reach over what stands beside it. */
const overlap = (one: Line, other: Line) =>
  Math.min(one.right, other.right) - Math.max(one.left, other.left) > USUAL_SIZE;

/** A column of text is wider than that, in heights of its letters; one of a table isn't. */
const LEAST_COLUMN = 10;
const LEAST_LINES = 2;
/** Options that go down one side make two columns, however short they are. */
const GO_DOWN = /^A.*\nB.*\nC/m;
/** The columns of a page, one after the other, as far as nothing stands across both. */
function columnsOf(lines: Line[]): Line[][] {
  const texts = lines.filter(({ left, right }) => right - left > LEAST_COLUMN * USUAL_SIZE);
  const crossing = (place: number) => lines.filter(({ left, right }) => left < place && right > place).length;
  // The second column begins where the fewest lines go on.
  const first = Math.min(...texts.map(({ left }) => left)) + LEAST_COLUMN * USUAL_SIZE;
  const last = Math.max(...texts.map(({ left }) => left));
  const begins = lines.flatMap(({ left }) => (left > first && left <= last ? left - USUAL_SIZE / 2 : []));
  const [middle = 0] = begins.sort((one, other) => crossing(one) - crossing(other));
  const sideOf = ({ left, right }: Line): 'left' | 'right' | 'across' =>
    right < middle ? 'left' : left > middle ? 'right' : 'across';
  const wide = grouped(texts, sideOf);
  const [lefts = 0, rights = 0, across = 0] = (['left', 'right', 'across'] as const).map(
    (side) => wide.get(side)?.length,
  );
  const right = lines.toSorted((one, other) => other.y - one.y).filter((one) => sideOf(one) === 'right');
  const least = GO_DOWN.test(right.map(({ text }) => text).join('\n')) ? 1 : LEAST_LINES;
  if (Math.min(lefts, rights) < least || across > (lefts + rights) / 2) return [lines];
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

/** Tells where places lie on a page that is set in letters of the usual size, as far as they aren't free at their ends. */
export function pageOf(words: Words[]) {
  const heights = words.flatMap(({ height, text }) => Array<number>(text.length).fill(height));
  const usual = heights.sort((one, other) => one - other)[Math.floor(heights.length / 2)] ?? 1;
  const turn = ((words[0]?.turn ?? 0) * Math.PI) / 180;
  const onPage = ({ x, y, width, height }: Place, free = 0): Frame => {
    const [across, down] = [x * Math.cos(turn) + y * Math.sin(turn), y * Math.cos(turn) - x * Math.sin(turn)];
    const [half, above] = [width / 2 - free, height / 2];
    const [left, right, top, bottom] = [across - half, across + half, above - down, -above - down].map(
      (at) => (at * USUAL_SIZE) / usual,
    ) as [number, number, number, number];
    return { left, right, top, bottom };
  };
  return { onPage, usual };
}

/** The words in a picture of a page, as lines that can be set like those of a document. */
export function linesOf(words: Words[]): Line[] {
  const [first] = words;
  if (!first) return [];
  const { onPage, usual } = pageOf(words);
  // What most words stand in is no cell, but the paper on a dark table, or a line around the page.
  const frames = new Map(
    [...countsOf(words.map(({ frame }) => frame))].map(([frame, count]) => [
      frame,
      frame && 2 * count <= words.length ? onPage(lyingBy(first.turn, frame)) : undefined,
    ]),
  );
  const lines = words.map((one): Line => {
    const { text, height, frame } = one;
    const { left, right, top, bottom } = onPage(one, FREE * height);
    const isUsual = Math.abs(height / usual - 1) < ALIKE || OPTION.test(text);
    return {
      text,
      left,
      right,
      y: (top + bottom) / 2,
      size: isUsual ? USUAL_SIZE : Math.round((height / usual) * USUAL_SIZE),
      isBold: false,
      frame: frames.get(frame),
    };
  });
  const inCells = [...grouped(lines, ({ frame }) => frame)].flatMap(([frame, some]) =>
    frame ? rowsOf(some) : some,
  );
  const page = withRuledTables([inCells]).flat();
  const read = withNumbers(columnsOf(page).flatMap(rowsOf));
  return read.length > 1 && PAGE_HEAD.test(read[0]?.text ?? '') ? read.slice(1) : read;
}

/** "行政法 · 第四章 行政处罚 87" stands over a page of a book, and tells nothing of its own. */
const PAGE_HEAD = /^(?=\d{1,4}\s|.*\s\d{1,4}$).*第[\d一二三四五六七八九十]{1,3}[编篇章节]/u;

/** No blank is told between Chinese words: "第四节学习动机". */
const HEAD_NUMBER = /^第[\d一二三四五六七八九十]{1,3}[章节](?=(?!课)\p{Script=Han}{2,16}$)/u;

/** Stands for a bracket that opens at the end of words: the other one stands beyond the room for an answer. */
export const ROOM = '（ ）';
/** Stands for a sign before a line that can't be read, … */
export const UNREAD = '○';
/** … as most of these can't, of which some are taken for others: who sees "④" above it knows that it is "⑤". */
const RINGS = '①②③④⑤⑥⑦⑧⑨⑩⑪⑫⑬⑭⑮⑯⑰⑱⑲⑳';

/** "3.16周岁的小王…" after "2.自然人…", "3、2/5的倒数": a number that goes on from the last one is an item's, and no part of another. */
function withNumbers(lines: Line[]) {
  let [last, ring] = [0, 0];
  return lines.map((one, at) => {
    const [first = '', words] = [one.text[0], one.text.replace(UNREAD, '')];
    const isRinged = first === RINGS[0] || (ring > 0 && (UNREAD + RINGS).includes(first));
    // What begins a list anew has its second below it.
    const next = lines.slice(at + 1).find(({ text }) => RINGS.includes(text[0] ?? ' '))?.text[0];
    const isNew = first === RINGS[0] && (!next || next === RINGS[1]);
    const whole = isRinged ? (RINGS[isNew ? 0 : ring] ?? '') + one.text.slice(1) : words;
    ring = isRinged ? RINGS.indexOf(whole.match(/[①-⑳]/g)?.at(-1) ?? '') + 1 : 0;
    const line = { ...one, text: whole.replace(HEAD_NUMBER, '$& ') };
    const [, number] = /^(\d{1,3})[.．、]/.exec(line.text) ?? [];
    if (Number(number) !== 1 && Number(number) !== last + 1) return line;
    last = Number(number);
    return { ...line, text: line.text.replace(/^(\d+(?:[.．]|、(?=\d))) ?/, '$1 ') };
  });
}

import { grouped } from '@/lib/grouped';

/** A line as it is set on its page; heights grow upwards. */
export type Line = { text: string; left: number; right: number; y: number; size: number; isBold: boolean };
/** With the edges of its column, and how far it stands below the line before it there. */
type Placed = Line & { leftEdge: number; rightEdge: number; gap: number };

const BULLET = /^[•●▪·◆■]\s*/;
const ITEM = /^(?:[•●▪·◆■]|\d+[.、)）](?!\d)|[（(]\d+[)）]|[①-⑳]|[一二三四五六七八九十]+、|[A-H][.、．])/;
const PAGE_NUMBER = /^[-–—\s]*\d+(\s*\/\s*\d+)?[-–—\s]*$/;
/** How much larger than the text headings are set. */
const HEADINGS = [
  { from: 1.5, mark: '# ' },
  { from: 1.15, mark: '## ' },
  { from: 1.05, mark: '### ' },
];
const LONGEST_HEADING = 60;

/** The text of each page, a line for each paragraph, with headings and lists marked as in Markdown. */
export function textOf(pages: Line[][]) {
  const bodySize = usual(pages.flat().map(({ size, text }) => [size, text.length]));
  const columns = withoutHeads(pages, bodySize).map(columnsOf);
  const place = placer(columns.flat());
  const placed = columns.map((page) => page.flatMap(place));
  const usualGap = usual(placed.flat().map(({ gap }) => [gap, gap && 1]));
  const isBoldUsual = usual(pages.flat().map(({ isBold, text }) => [Number(isBold), text.length])) === 1;
  const write = ({ text, size, isBold }: Paragraph) =>
    headingMark(text, size / bodySize, isBold && !isBoldUsual) + text.replace(BULLET, '- ');
  return placed.map((lines) => paragraphsOf(lines, usualGap).map(write).join('\n'));
}

/** The number that weighs most, as the size in which most of the text is set. */
function usual(weighed: [number, number][]) {
  const weights = new Map<number, number>();
  for (const [value, weight] of weighed) weights.set(value, (weights.get(value) ?? 0) + weight);
  return [...weights].sort(([, one], [, other]) => other - one)[0]?.[0] ?? 0;
}

/**
 * Running heads stand at one height on more than half of the pages: they repeat each other, digits aside, or are
 * the small line at the top that names each chapter.
 */
function withoutHeads(pages: Line[][], bodySize: number) {
  const marked = pages.map((page) => {
    const top = page.reduce((highest, { y }) => Math.max(highest, Math.round(y)), 0);
    return page.map((line) => {
      const height = Math.round(line.y);
      const words = `${height} ${line.text.replace(/[\d\s]/g, '')}`;
      return { line, marks: height === top && line.size < bodySize ? [words, `${height}`] : [words] };
    });
  });
  const counts = new Map<string, number>();
  for (const page of marked)
    for (const mark of new Set(page.flatMap(({ marks }) => marks)))
      counts.set(mark, (counts.get(mark) ?? 0) + 1);
  const repeats = (mark: string) => (counts.get(mark) ?? 0) > Math.max(pages.length / 2, 1);
  return marked.map((page) => page.flatMap(({ line, marks }) => (marks.some(repeats) ? [] : line)));
}

/** Lines that stand below each other; one above the last, or beside it, begins the next column. */
function columnsOf(page: Line[]) {
  const columns: Line[][] = [];
  for (const line of page.filter(({ text }, order) => order < page.length - 1 || !PAGE_NUMBER.test(text))) {
    const column = columns.at(-1);
    const last = column?.at(-1);
    const near = 4 * line.size;
    const isBelow =
      last && line.y < last.y + line.size && line.left < last.right + near && line.right > last.left - near;
    if (column && isBelow) column.push(line);
    else columns.push([line]);
  }
  return columns;
}

/** Columns with the same left edge have the same right one, which is where at least two of their lines end. */
function placer(columns: Line[][]) {
  const leftOf = (column: Line[]) =>
    Math.round(column.reduce((least, { left }) => Math.min(least, left), Number.POSITIVE_INFINITY));
  const rightFrom = new Map(
    [...grouped(columns, leftOf)].map(([leftEdge, alike]) => {
      const ends = alike.flat().toSorted((one, other) => other.right - one.right);
      const shared = ends.find(({ right, size }, order) => right - (ends[order + 1]?.right ?? 0) < size);
      return [leftEdge, (shared ?? ends[0])?.right ?? 0];
    }),
  );
  return (column: Line[]) => {
    const leftEdge = leftOf(column);
    const rightEdge = rightFrom.get(leftEdge) ?? 0;
    return column.map((line, order): Placed => {
      const above = column[order - 1]?.y ?? line.y;
      return { ...line, leftEdge, rightEdge, gap: Math.round(above - line.y) };
    });
  };
}

type Paragraph = Pick<Line, 'text' | 'size' | 'isBold'>;

function paragraphsOf(lines: Placed[], usualGap: number) {
  const paragraphs: Paragraph[] = [];
  let last: Placed | undefined;
  for (const line of lines) {
    const paragraph = paragraphs.at(-1);
    if (paragraph && last && goesOn(last, line, usualGap)) paragraph.text = joined(paragraph.text, line.text);
    else paragraphs.push({ ...line });
    last = line;
  }
  return paragraphs;
}

/** A line that runs to the right edge goes on in the next, unless that stands apart or begins something. */
function goesOn(last: Placed, line: Placed, usualGap: number) {
  const isFull = last.right + beginningOf(line) > last.rightEdge;
  const isAtEdge = line.left < line.leftEdge + line.size / 2;
  const isUnderLast = Math.abs(line.left - last.left) < 1 || ITEM.test(last.text);
  const isApart = line.size !== last.size || line.isBold !== last.isBold || line.gap > usualGap * 1.3;
  return isFull && (isAtEdge || isUnderLast) && !isApart && !ITEM.test(line.text);
}

/** How much room a line's first word would have taken on the line above; Chinese breaks nearly anywhere. */
function beginningOf({ text, left, right, size }: Line) {
  const word = /^[\w'’(-]+/.exec(text)?.[0] ?? '';
  return Math.max(2 * size, ((right - left) * (word.length + 2)) / text.length);
}

function headingMark(text: string, largeness: number, isBold: boolean) {
  if (text.length > LONGEST_HEADING || /[。；，]$/.test(text)) return '';
  return HEADINGS.find(({ from }) => largeness > from)?.mark ?? (isBold ? '### ' : '');
}

function joined(before: string, after: string) {
  if (/[a-z]-$/.test(before)) return before.slice(0, -1) + after;
  return before + (/[\w,.;:)]$/.test(before) && /^[\w(]/.test(after) ? ' ' : '') + after;
}

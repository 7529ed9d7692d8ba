import { allOf, type Line, linesOf, NUMBER_OF_PAGE } from './lines';
import { withoutAsides } from './told';

/** "描述", and neither "词  最小的语言单位" nor a line of a program */
const NAME = /^(?!.*(?:\s{2}|[，,。；;：:]))[\p{Lu}\p{Lo}\d《“（(/][^{}<>=;_\t\u3000]*$/u;
/** A verse above another, or the words of a list, say no more than the first. */
const SAYS = /[^\p{Script=Han}]|.{12}/u;
const LONGEST = 80;
/** It has lines below it, and makes no statement itself. */
const couldHead = ({ text, number, hasMark, isHeading, isItem, isTitle, below }: Line) =>
  !isTitle &&
  text.length <= LONGEST &&
  (isHeading || (below.length > 0 && NAME.test(number ? withoutAsides(text).replace(/\s+/g, ' ') : text))) &&
  (!isItem || !!number) &&
  (hasMark || below.some((one) => one.below.length > 0 || SAYS.test(one.text)));

/** "（二）附加刑：罚金" beside "（一）主刑" would seem to stand below it: where most of what is counted alike says something, none is a heading. */
function isAmongSaid({ number, above }: Line, lines: Line[]) {
  const kindOf = (number: string) => number.replace(/[一二三四五六七八九十\d]+/g, '');
  const alike = (above?.below ?? lines).filter((one) => one.number && kindOf(one.number) === kindOf(number));
  return 2 * alike.filter((one) => !one.below.length && !couldHead(one)).length >= alike.length;
}

/** Marked headings are all that there are, but for those that stand beside them, however each is written. */
function headingsIn(lines: Line[]) {
  const heads = allOf(lines).filter(
    (line) => couldHead(line) && (line.isHeading || !line.number || !isAmongSaid(line, lines)),
  );
  const marked = heads.filter(({ hasMark, isItem }) => hasMark && !isItem);
  const beside = new Set(marked.map(({ above }) => above));
  return new Set(
    marked.length ? heads.filter((one) => marked.includes(one) || beside.has(one.above)) : heads,
  );
}

/** A heading as it stands in the text: "第1节 细胞膜". */
export const titleOf = ({ number, text }: Line) => number + text;

const MARKED = /^#{1,6} (.{1,120})$/gm;
/** So ends what goes on in the next line, of a page whose every line looks like a heading. */
const GOES_ON = /\p{Script=Han}.*[，、；和与及]$/u;
/** Without what stands over each page with its number: "第2节 选项 5". */
export function withoutPageHeads(pages: string[], firstPage = 1) {
  const titles = new Set(pages.flatMap((page) => Array.from(page.matchAll(MARKED), ([, title]) => title)));
  return pages.map((page, place) =>
    page.replace(NUMBER_OF_PAGE, '').replace(MARKED, (line, title: string) => {
      const [, first, words = '', last] = /^(?:(\d+)\s+)?(.*?)\s*(\d+)?$/.exec(title) ?? [];
      if (Number(first ?? last) === firstPage + place && titles.has(words)) return '';
      return GOES_ON.test(title) ? title : line;
    }),
  );
}

export type Document = ReturnType<typeof documentOf>;

/** However many empty lines stand there, they say what one does. */
const EMPTY = /\n(?:[^\S\n]*\n){2,}/g;

/** A document with its own structure. */
export function documentOf(written: string[], firstPage = 1, chosen = (lines: Line[]) => lines) {
  const pages = written.map((page) => page.replace(EMPTY, '\n\n'));
  const text = pages.join('\n');
  const all = chosen(linesOf(text));
  const headings = headingsIn(all);
  // What everything stands under names the whole.
  const [only] = all.length === 1 ? all : [];
  const title = all.find(({ isTitle }) => isTitle) ?? (only && headings.has(only) ? only : undefined);
  if (title) headings.delete(title);
  const starts = [0];
  for (const page of pages) starts.push((starts.at(-1) ?? 0) + page.split('\n').length);
  return {
    text,
    title,
    lines: all.flatMap((line) => (line === title ? line.below : line)),
    headings,
    hasPages: pages.length > 1,
    pageOf: ({ at }: Pick<Line, 'at'>) => firstPage + starts.findLastIndex((start) => start <= at),
  };
}

/** What stands under one heading, or between two without one. */
export type Part = { heading?: Line; lines: Line[] };

/** Lines as their headings divide them; where there are none, as their pages do. */
export function partsOf(lines: Line[], { headings, pageOf }: Document) {
  const parts: Part[] = [];
  for (const line of lines) {
    const last = parts.at(-1);
    const [before] = last?.heading ? [] : (last?.lines ?? []);
    if (headings.has(line)) parts.push({ heading: line, lines: line.below });
    else if (before && (headings.size || pageOf(before) === pageOf(line))) last?.lines.push(line);
    else parts.push({ lines: [line] });
  }
  return parts;
}

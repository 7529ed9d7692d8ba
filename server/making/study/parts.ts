import { allOf, type Line, linesOf, NUMBER_OF_PAGE } from './lines';

const [LONGEST, LONGEST_PLAIN] = [80, 20];
const STATEMENT = /[，,。；;：:]$|[。；;：].|，.*，/;
/** "描述", and neither "词  最小的语言单位" nor a line of a program */
const NAME = /^(?!.*(?:\s{2}|[，,。；;：:]))[\p{Lu}\p{Lo}\d《“（(/][^{}<>=;_\t\u3000]*$/u;
/** A verse above another, or the words of a list, say no more than the first. */
const SAYS = /[^\p{Script=Han}]|.{12}/u;
/** It has lines below it, and makes no statement itself. */
const couldHead = ({ text, number, hasMark, isHeading, isItem, isTitle, below }: Line) =>
  (below.length > 0 || isHeading) &&
  !isTitle &&
  (!isItem || number) &&
  text.length <= (hasMark ? LONGEST : LONGEST_PLAIN) &&
  (isHeading || (!STATEMENT.test(text) && NAME.test(number ? text.replace(/\s+/g, ' ') : text))) &&
  (hasMark || below.some((one) => one.below.length > 0 || SAYS.test(one.text)));

/** Marked headings are all that there are, unless they leave too much without one. */
const ENOUGH = 0.6;
function headingsIn(lines: Line[]) {
  const all = allOf(lines);
  const heads = all.filter(couldHead);
  // "1.1 小数"
  const marked = new Set(
    heads.filter(({ hasMark, isItem, number }) => hasMark && (!isItem || /^\d+\.\d/.test(number))),
  );
  const below = (line: Line): number => (marked.has(line) ? allOf([line]).length : sumOf(line.below));
  const sumOf = (lines: Line[]): number => lines.reduce((sum, line) => sum + below(line), 0);
  if (marked.size && sumOf(lines) > ENOUGH * all.length) return marked;
  const plain = heads.filter(({ isItem }) => !isItem);
  const beside = new Set(plain.map(({ above }) => above));
  return new Set(
    plain.length > 1 ? heads.filter(({ isItem, above }) => !isItem || beside.has(above)) : heads,
  );
}

/** A heading as it stands in the text: "第1节 细胞膜". */
export const titleOf = ({ number, text }: Line) => number + text;

const MARKED = /^#{1,6} (.{1,120})$/gm;
const compact = (title: string) => title.replace(/\s/g, '');
/** So ends what goes on in the next line, of a page whose every line looks like a heading. */
const GOES_ON = /\p{Script=Han}.*[，、；和与及]$/u;
/** Without what stands over each page with its number: "第 2 节 选项 5", where another is "第2节选项". */
export function withoutPageHeads(pages: string[], firstPage = 1) {
  const titles = new Set(
    pages.flatMap((page) => [...page.matchAll(MARKED)].map(([, title = '']) => compact(title))),
  );
  return pages.map((page, place) =>
    page.replace(NUMBER_OF_PAGE, '').replace(MARKED, (line, title: string) => {
      const [, first, words = '', last] = /^(?:(\d+)\s+)?(.*?)\s*(\d+)?$/.exec(title) ?? [];
      const isOfPage = Number(first ?? last) === firstPage + place || /^第.{1,4}[章节]/.test(words);
      if (isOfPage && (first ?? last) && titles.has(compact(words))) return '';
      return GOES_ON.test(title) ? title : line;
    }),
  );
}

/** "三、游戏" alone in its line, and "四、最近发展区——维果茨基提出…" */
const HEAD = /^[一二三四五六七八九十]{1,3}、[^，。；：:—\n]{2,20}$/gm;
const HEAD_AND_TEXT = /^([一二三四五六七八九十]{1,3}、[^。；\n]{2,30}?)(?:——|[：:])[^\S\n]*(?=\S{4})/gm;
/** Where some head what stands below them, what others of their kind say stands below them, too. */
const withHeadsApart = (page: string) =>
  (page.match(HEAD)?.length ?? 0) > 1 ? page.replace(HEAD_AND_TEXT, '$1\n') : page;

export type Document = ReturnType<typeof documentOf>;

/** A document with its own structure. */
export function documentOf(written: string[], firstPage = 1, chosen = (lines: Line[]) => lines) {
  const pages = written.map(withHeadsApart);
  const text = pages.join('\n');
  const all = chosen(linesOf(text));
  const headings = headingsIn(all);
  // What everything stands under names the whole.
  const [only] = all.length === 1 ? all : [];
  const title = all.find(({ isTitle }) => isTitle) ?? (only && headings.has(only) ? only : undefined);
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

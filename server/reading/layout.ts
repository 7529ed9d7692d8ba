import { grouped } from '@/lib/grouped';
import { type Bookmark, withBookmarks } from './bookmarks';
import { isCutOff } from './broken-lines';
import { asWritten } from './characters';
import { withFootnotes } from './footnotes';
import { HYPHEN, withHyphens } from './hyphens';
import type { Line } from './line';
import { usual, withoutFrame } from './page-frame';
import { withTables } from './page-tables';
import { beginningOf, joined } from './paragraph';
import { inFences, isCodeUsual, runsOf } from './program';
import { withRuledTables } from './ruled-tables';

/** With the edges of its column, and how far it stands below the line before it there. */
type Placed = Line & { leftEdge: number; rightEdge: number; gap: number };

const BULLET = /^(?:[•●▪·◆■◦‣▸►➢➤❖◇○❑]|[–∗](?=\s))\s*/;
/** "（√）1、" and "【答案】" begin something as well. */
const ITEM =
  /^(?:[【[]\p{Script=Han}{2,6}[】\]]|(?:[(（]\s*[A-H√×]{0,5}\s*[)）]\s*)?\d+[.．、)）](?!\d)|[•●▪·◆■◦‣▸►➢➤❖◇❑]|○(?![一二三四五六七八九○]{0,3}[年～）])|[–∗]\s|[（(]\d+[)）]|[①-⑳]|[一二三四五六七八九十]+、|[A-H][.、．](?![A-Z][、，]))/u;
const PAGE_NUMBER = /^[-–—\s]*(?:\d+(\s*\/\s*\d+)?|[ivxl]+)[-–—\s]*$/;
/** A heading is larger than the text by this, and than the one below it. */
const LARGER = 1.08;
const DEEPEST = 6;
const MOST_INDENT = 40;
const LONGEST_HEADING = 60;
/** What ends so goes on below, or is told as a whole. */
const SENTENCE = /[。；，]$|.{20}(?:[:：]|[a-z)]\.)$/;
/** To the lines of a program, as no address does that breaks after "http:". */
const LEADS = /(?<!https?)[:：]$/;
/** "balance, 16, 18–21", "页码 · 145", "资源 18" */
const OF_INDEX = /^[^,]+(?:, ?\d+(?:[–-]\d+)?)+$|[^,\d] \d{1,3}$/;
const WITH_PAGE = /\s\d{1,4}$/;
/** A line of a paragraph has more room, in heights of its letters. */
const SHORTEST = 12;
const ENDED = /[。！？；：.!?;:][”’"')）」』]*$/;
/** "答：", "贷：库存现金" */
const NAMED = /^[^\s，。：:]{1,10}[：:](?!\/\/)/;
/** "图 2.1 细胞膜", "Figure 3: …" */
const CAPTION = /^(?:图|表|fig(?:ure|\.)|table|listing)\s*[\dA-Z]+(?:[.\-–]\d+)*(?:[:.：\s]|$)/i;

/**
 * The text of each page, a line for each paragraph, with headings and lists marked as in Markdown. Bookmarks are the
 * headings of a document that has them, and what else looks like one stands below them.
 */
export function textOf(pages: Line[][], bookmarks: Bookmark[][] = []) {
  // Programs may be longer than the text around them.
  const bodySize = usual(
    pages.flat().map(({ size, text, isCode }) => [size, text.length / (isCode ? 9 : 1)]),
  );
  const read = withFootnotes(withoutFrame(withHyphens(pages), bodySize), bodySize);
  const headed = read.map((page, place) => withBookmarks(page, bookmarks[place] ?? []));
  const columns = withTables(withRuledTables(headed)).map(columnsOf);
  const place = placer(columns.flat());
  const set = columns.map((page) => page.flatMap(place));
  // Lines of programs and notes, closer to each other, may be the most.
  const isText = ({ size, isCode }: Line) => size === bodySize && !isCode;
  const leading = leadingOf(set.flat().map((line) => [line.gap, isText(line) ? 1 : 0.001])) / bodySize;
  const placed = overPages(set, leading, bodySize);
  const length = lengthOf(pages.flat());
  const isBoldUsual = 2 * lengthOf(pages.flat().filter(({ isBold }) => isBold)) > length;
  const areCodeUsual = isCodeUsual(pages.flat());
  const areNotes = isOfNotes(set.flat());
  const paragraphs = placed.map((lines) =>
    paragraphsOf(lines, leading, bodySize, areNotes).filter(({ text }) => text.replace(BULLET, '')),
  );
  const marked = bookmarks.flat().reduce((deepest, { level }) => Math.max(deepest, level), 0);
  const sizes = headingSizes(paragraphs.flat(), bodySize);
  const ranks = sizes.filter((size, place) => (sizes[place - 1] ?? Number.POSITIVE_INFINITY) > size * LARGER);
  const rankOf = ({ text, size, isBold, isCode, isTable, level }: Line) => {
    if (level || isCode || isTable || !canHead(text)) return level;
    if (sizes.includes(size)) return marked + ranks.filter((larger) => larger >= size).length;
    return isBold && !isBoldUsual ? marked + ranks.length + 1 : undefined;
  };
  const write = (paragraph: Line) => {
    const rank = rankOf(paragraph);
    if (rank) return `${'#'.repeat(Math.min(rank, DEEPEST))} ${paragraph.text}`;
    return asWritten(paragraph.text).replace(BULLET, '- ');
  };
  return paragraphs.map((page) =>
    runsOf(page, ({ isCode, level }) => Boolean(isCode && !level && !areCodeUsual))
      .map(([isCode, run]) => (isCode ? asCode(run) : run.map(write).join('\n')))
      .join('\n')
      .replaceAll(HYPHEN, '-'),
  );
}

/** The least distance that is no rare one: where paragraphs have a line or two, those between them are the most. */
function leadingOf(gaps: [number, number][]) {
  const weights = new Map<number, number>();
  for (const [gap, weight] of gaps) if (gap > 0) weights.set(gap, (weights.get(gap) ?? 0) + weight);
  const most = Math.max(...weights.values());
  return Math.min(...[...weights].flatMap(([gap, weight]) => (weight > most / 5 ? gap : [])));
}

const lengthOf = (lines: Line[]) => lines.reduce((length, { text }) => length + text.length, 0);

/** The sizes in which headings are set, the largest first, and hardly anything else: a text may have several of its own. */
function headingSizes(paragraphs: Line[], bodySize: number) {
  const larger = paragraphs.filter(
    ({ size, level, isTable }) => !level && !isTable && size > bodySize * LARGER,
  );
  return [...grouped(larger, ({ size }) => size)]
    .filter(([, alike]) => 3 * lengthOf(alike.filter(({ text }) => canHead(text))) > 2 * lengthOf(alike))
    .map(([size]) => size)
    .sort((one, other) => other - one);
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

/**
 * Columns with the same left edge have the same right one, which is where some of their lines end; those of programs
 * and tables end anywhere.
 */
function placer(columns: Line[][]) {
  const leftOf = (column: Line[]) =>
    Math.round(
      column.reduce(
        (least, { left, isTable }) => (isTable ? least : Math.min(least, left)),
        Number.POSITIVE_INFINITY,
      ),
    );
  const rightFrom = new Map(
    [...grouped(columns, leftOf)].map(([leftEdge, alike]) => {
      const lines = alike.flat().filter(({ isTable }) => !isTable);
      const texts = lines.filter(({ isCode }) => !isCode);
      const ends = (texts.length ? texts : lines).sort((one, other) => other.right - one.right);
      const some = Math.ceil(ends.length / 20);
      const shared = ends.find(
        ({ right, size }, order) => right - (ends[order + some]?.right ?? 0) < size / 2,
      );
      return [leftEdge, Math.max((shared ?? ends[0])?.right ?? 0, ends[some]?.right ?? 0)];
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

/** "（别用白酒！）" ends no sentence. */
const STOP = /[。！？?](?![^（(]*[）)])|[a-z]\.(?:\s|$)/;
/** So many lines have a stop where somebody writes sentences. */
const OFTEN = 0.2;
function isOfNotes(lines: Line[]) {
  const texts = lines.filter(({ isTable, isCode }) => !isTable && !isCode);
  return texts.filter(({ text }) => STOP.test(text)).length <= OFTEN * texts.length;
}
/** The lines of notes end anywhere, and each tells something itself, unless it surely breaks off, or an item or a sentence goes on. */
function ofNotes(paragraph: Placed[], bodySize: number) {
  const [first, ...others] = paragraph;
  const isSentence = !!paragraph.at(-1)?.text.endsWith('。');
  if (!first || isSentence || ITEM.test(first.text) || first.size > LARGER * bodySize) return [paragraph];
  const parts = [[first]];
  for (const [place, line] of others.entries()) {
    const last = paragraph[place]?.text ?? '';
    if (!/\p{Script=Han}/u.test(last + line.text) || isCutOff(last, line.text)) parts.at(-1)?.push(line);
    else parts.push([line]);
  }
  return parts;
}

function paragraphsOf(lines: Placed[], leading: number, bodySize: number, areNotes: boolean) {
  const paragraphs: Placed[][] = [];
  for (const line of lines) {
    const paragraph = paragraphs.at(-1);
    const last = paragraph?.at(-1);
    if (last && (goesOn(last, line, leading) || headsOn(last, line, leading, bodySize)))
      paragraph?.push(line);
    else paragraphs.push([line]);
  }
  const told = areNotes ? paragraphs.flatMap((one) => ofNotes(one, bodySize)) : paragraphs;
  return told.flatMap((paragraph): Line[] => {
    const [first, ...others] = paragraph;
    if (!first || !others.length) return paragraph;
    return [{ ...first, text: joined(paragraph.map(({ text }) => text)), isCode: false }];
  });
}

/** A line that runs to the right edge goes on in the next, unless that stands apart or begins something. */
function goesOn(last: Placed, line: Placed, leading: number): boolean {
  // In Chinese, what stops within a sentence, and just before the edge, goes on.
  const least = ENDED.test(last.text) || !/^\p{Script=Han}/u.test(line.text) ? 0 : 4 * line.size;
  const isFull = last.right + Math.max(beginningOf(line), least) > last.rightEdge;
  const isAtEdge = line.left < line.leftEdge + line.size / 2;
  const isUnderLast = line.left < last.left + 1 || ITEM.test(last.text);
  const isCode = line.isCode && (last.isCode || LEADS.test(last.text));
  const isNext = NAMED.test(line.text) && (NAMED.test(last.text) || ENDED.test(last.text) || !!last.parts);
  return (
    last.text !== '' &&
    line.text !== '' &&
    isFull &&
    (isAtEdge || isUnderLast) &&
    !isApart(last, line, leading) &&
    !isCode &&
    !isNext &&
    !line.isNote &&
    !ITEM.test(line.text)
  );
}

/** A heading in the middle of its column may take two lines as well. */
function headsOn(last: Placed, line: Placed, leading: number, bodySize: number) {
  const isCentred = Math.abs(last.left + last.right - line.left - line.right) < line.size / 2;
  const isFull = last.right - last.left + beginningOf(line) > 0.9 * (last.rightEdge - last.leftEdge);
  return line.size > bodySize * LARGER && isCentred && isFull && !isApart(last, line, leading);
}

/** The end of a paragraph that goes on with the next page, put where the rest of it is: before footnotes and the like. */
function overPages(pages: Placed[][], leading: number, bodySize: number) {
  /** Tables, footnotes and captions may stand between. */
  const isBody = (page: Placed[]) => {
    let isCaption = false;
    return page.map((line, order) => {
      const last = page[order - 1];
      isCaption = CAPTION.test(line.text) || (isCaption && !!last && goesOn(last, line, leading));
      // "图 6 展示了…" begins a text, which no caption would go on as over the page.
      const isText = !isCaption || (order === page.length - 1 && isOpen(line) && !CAPTION.test(line.text));
      return !line.isTable && isText && LARGER * line.size > bodySize;
    });
  };
  /** What ends a page, with its lines on the next ones. */
  type Open = { page: number; at: number; last: Placed; rest: Placed[] };
  const told: Placed[][] = [];
  const opened: Open[] = [];
  let open: Open | undefined;
  for (const [number, page] of pages.entries()) {
    const body = isBody(page);
    const [from, end] = [body.indexOf(true), body.lastIndexOf(true)];
    const first = page[from] && { ...page[from], gap: 0 };
    let to = from;
    if (first && open && !WITH_PAGE.test(first.text) && goesOn(open.last, first, leading)) {
      to++;
      while (to < page.length && goesOn(page[to - 1] as Placed, page[to] as Placed, leading)) to++;
      for (const line of [first, ...page.slice(from + 1, to)]) open.rest.push(line);
    }
    told.push(page.filter((_, place) => place < from || place >= to));
    const last = page[end];
    if (!last || !isOpen(last)) open = undefined;
    else if (open && to > end && to > from) open.last = last;
    else {
      open = { page: number, at: end + 1 - (to - from), last, rest: [] };
      opened.push(open);
    }
  }
  for (const { page, at, rest } of opened)
    told[page] = [...(told[page] ?? []).slice(0, at), ...rest, ...(told[page] ?? []).slice(at)];
  return told;
}

const isOpen = ({ text, left, right, size }: Line) => !ENDED.test(text) && right - left > SHORTEST * size;

/** The last words of a paragraph may be bold. */
const isBoldApart = (last: Placed, line: Placed) =>
  line.isBold !== last.isBold && (last.isBold || ENDED.test(last.text) || !/[.。!！)）]$/.test(line.text));

const isApart = (last: Placed, line: Placed, leading: number) =>
  last.isTable ||
  line.isTable ||
  line.frame !== last.frame ||
  (OF_INDEX.test(last.text) && OF_INDEX.test(line.text)) ||
  Math.max(line.size, last.size) > LARGER * Math.min(line.size, last.size) ||
  isBoldApart(last, line) ||
  line.level !== last.level ||
  line.gap > line.size * leading * 1.3;

/** Lines of a program between two fences, each as far in as it was set. */
function asCode(lines: Line[]) {
  const edge = lines.reduce((least, { left }) => Math.min(least, left), Number.POSITIVE_INFINITY);
  const indented = lines.map(({ text, left, right }) => {
    const width = (right - left) / text.length;
    return ' '.repeat(Math.min(Math.round((left - edge) / width), MOST_INDENT)) + text;
  });
  return inFences(indented.join('\n'));
}

const canHead = (text: string) =>
  text.length <= LONGEST_HEADING * (/\p{Script=Han}/u.test(text) ? 1 : 1.5) &&
  !SENTENCE.test(text) &&
  !BULLET.test(text) &&
  !CAPTION.test(text) &&
  /\p{Script=Han}|\p{L}{2}/u.test(text);

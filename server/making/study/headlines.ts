import { isFence } from '@/lib/markdown';
import { ITEM, isHeadline, TRANSLATED, withoutRemarks } from './sentences';

/** A title without a mark: the short line that a text begins with. */
const TITLE = /^(?![-*+•] )(?:[^。，；：、,.;:?？!！|\t　]|(?<=\d)\.(?=\d)){2,40}$/;
export const isTitle = (line: string) => TITLE.test(line) && !TRANSLATED.test(line);

/** What follows a part of some notes and has no heading of its own. */
export const OTHERS = '其他';

/** A line in English may be longer and still head what follows: "Capturing and dropping pieces". */
const ENGLISH = /^(?!(?:Figure|Table|Note|Fig)\b)[A-Z][\w'’/&()-]*(?: [\w'’/&()-]+){0,7}$/;
const CHINESE = /\p{Script=Han}/u;
/** "普利类 干咳" says something of itself, as a row does; "二 光" only counts. */
const PAIR = /[→—=＝+]|\p{Script=Han}\s+\S|\S\s{2,}\S|\t/u;
const COUNTED = /^(?:[一二三四五六七八九十]+|\d{1,2}|案\d+)[\s.、]+(?=\S)/;
/** What may stand before a title, and says nothing: "★", "🎵". */
const SIGNS = /^(?:\p{So}|\uFE0F|●)+\s*/u;
/** "总览 SYNOPSIS" says the same twice. */
const TWICE = /(?<=\p{Script=Han}) [A-Z][A-Z ]{3,}$/u;
const BEGINS = /^[\p{L}\p{N}“《【[（(]/u;
const LONGEST = 100;
/** "颜色：", but not "但是有两个例外：", which leads to them. */
const LONGEST_LABEL = 7;
/** What learners add to the title of their notes: "（妈妈帮我打的）". */
const ASIDE = /\s*[（(][^（）()]{4,}[)）]$/;
/** What is shorter is a verse, or a word of a list. */
const PROSE = 20;
const LONG_PROSE = 40;

const nameIn = (line: string) =>
  withoutRemarks(line.trim().replace(SIGNS, ''))
    .replace(/[：:]$|(?<=[!！].*)。$/, '')
    .trim();

/** Whether a line by itself could be a heading: it is short, and ends without a stop. */
function couldHead(line: string) {
  if (line.length > LONGEST) return false;
  const said = line.trim().replace(SIGNS, '');
  const words = nameIn(line).replace(COUNTED, '').replace(TWICE, '');
  return (
    BEGINS.test(said) &&
    !/。$/.test(said) &&
    !(/[：:]$/.test(said) && said.length > LONGEST_LABEL) &&
    !ITEM.test(said) &&
    !PAIR.test(words) &&
    (CHINESE.test(words) ? words.length === 1 || isHeadline(words) : ENGLISH.test(words))
  );
}

type Block = { page: number; place: number; lines: string[] };

function blocksOf(pages: string[]) {
  const blocks: Block[] = [];
  for (const [page, text] of pages.entries()) {
    let isOpen = false;
    let isCode = false;
    for (const [place, line] of text.split('\n').entries()) {
      if (isFence(line)) isCode = !isCode;
      if (isOpen && (line.trim() || isCode)) blocks.at(-1)?.lines.push(line);
      else if (line.trim()) blocks.push({ page, place, lines: [line] });
      isOpen = isCode || line.trim() !== '';
    }
  }
  return blocks;
}

const depthOf = (line = '') => line.length - line.trimStart().length;
const isRow = (line: string) => PAIR.test(line.trim());
/** Whether what stands below says more than a poem, or the words of a list. */
const tells = (lines: string[]) =>
  lines.some((line) => /[\p{L}\d]/u.test(line) && (!isHeadline(line) || isRow(line)));
const isProse = (line = '', least = PROSE) =>
  line.trim().length >= least && !ITEM.test(line.trim()) && !PAIR.test(line.trim().slice(0, PROSE));

/**
 * A text in which no heading is marked, with marks for those that stand in it: short lines apart from what is above,
 * over prose or over several lines. There are none where hardly anything else is said.
 */
export function withHeadlines(pages: string[]): string[] | undefined {
  const blocks = blocksOf(pages);
  const first = nameIn(blocks[0]?.lines[0]?.slice(0, LONGEST) ?? '').replace(ASIDE, '');
  // One heading alone may be marked, and stands over all.
  const marks = blocks.reduce(
    (most, { lines: [line = ''] }) => Math.max(most, /^#{1,5}(?= )/.exec(line)?.[0].length ?? 0),
    0,
  );
  const hasTitle = !marks && isTitle(first) && !/\S\s{3,}\S/.test(first);
  const below = '#'.repeat((marks || 1) + 1);
  const heads = blocks.filter(({ lines: [line = '', ...rest] }, order) => {
    if ((hasTitle && !order) || !couldHead(line)) return false;
    // "例如：" leads to the next paragraph.
    return rest.length ? tells(rest) : !/[：:]$/.test(line.trim()) && isProse(blocks[order + 1]?.lines[0]);
  });
  const depth = heads.reduce(
    (least, { lines }) => Math.min(least, depthOf(lines[0])),
    Number.POSITIVE_INFINITY,
  );
  const outer = new Set(heads.filter(({ lines }) => depthOf(lines[0]) === depth));
  const count = blocks.reduce((sum, { lines }) => sum + lines.length, 0);
  if (outer.size < 2 || count < outer.size * 3) return;

  const marked = pages.map((text) => text.split('\n'));
  const mark = ({ page, place }: Block, change: (line: string) => string) => {
    const lines = marked[page] ?? [];
    lines[place] = change(lines[place] ?? '');
  };
  if (hasTitle && blocks[0]) mark(blocks[0], () => `# ${first}`);
  /** Whether a heading stands right over its lines, with which its part ends. */
  let isNote = false;
  for (const block of blocks) {
    const [line = '', next] = block.lines;
    if (outer.has(block)) mark(block, () => `${below} ${nameIn(line)}`);
    else if (isNote && depthOf(line) <= depth && !isProse(line, LONG_PROSE))
      mark(block, () => `${below} ${OTHERS}\n${line}`);
    else continue;
    isNote = outer.has(block) && next !== undefined;
  }
  return marked.map((text) => text.join('\n'));
}

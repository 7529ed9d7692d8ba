import { outsidePrograms } from '@/lib/markdown';
import { CELL } from './cell';
import { withEntries } from './entries';

/** What parts two cells of a table. */
const TAB = '\t';

/** "× 民主党派是在野党" with what is right, beside it or below: who only reads the first learns what is wrong. */
const MISTAKE =
  /^[^\S\n]*(?:\d+[.、．]?[^\S\n]*)?(?:(?:错误?|误)[^\S\n]*[：:]|[×✗❌])[^\S\n]*(\S.*?)[\s，；]+(?:(?:对|正确?)[^\S\n]*[：:]|[√✓✔✅])[^\S\n]*(\S.*)$/gm;
/** "炽(chì)热", "耄耋（mào dié）", but not "病毒(virus)" */
const SOUNDED =
  /^(\p{Script=Han}+)[^\S\n]?[（(]((?=.*[à-ǜ])[a-zà-ɡ]+(?:[ '’]?[a-zà-ɡ]+)*)[）)](\p{Script=Han}*)$/gmu;
/** How the characters before a sound are read in their word. */
function readAs(_: string, before: string, sound: string, after: string) {
  const read = before.slice(-(sound.match(/[à-ǜ]/g)?.length ?? 0));
  const word = before + after;
  return (word === read ? word : `${word}：${read}`) + CELL + sound;
}

type Write = (lines: string[]) => string[];
/** What comes after the last column belongs to that. */
const inColumns = (between: RegExp) => (lines: string[]) => {
  const rows = lines.map((line) => line.trim().split(between));
  const width = rows.reduce((least, { length }) => Math.min(least, length), Infinity);
  return rows.map((row) => [...row.slice(0, width - 1), row.slice(width - 1).join(' ')].join(TAB));
};
const as = (like: RegExp, written: string) => (lines: string[]) =>
  lines.map((line) => line.replace(like, written));

/** "佛教的创始人是（乔达摩）": who covers the bracket is asked for what stands in it. */
const FILLED = /(?<=[是为在于以了由称叫到])（([^（）]+)）/g;
const covered = (line: string) =>
  line.replace(/^\s*\d+\s*[、.．]?\s*/, '').replace(FILLED, '（　　）') +
  CELL +
  Array.from(line.matchAll(FILLED), ([, answer]) => answer).join('；');

/** What a single line wouldn't show, and several do that are written alike. */
const ALIKE: { like: RegExp; least: number; write: Write }[] = [
  // "唐 周昉 《簪花仕女图》"
  {
    like: /^(?=\P{L}*\p{Script=Han})(?!.*[=＝] )(?:[^\s\p{P}=→|]{1,6} ){2}\S/u,
    least: 4,
    write: inColumns(/ /),
  },
  { like: /^\s*\d.*[是为在于以了由称叫到]（[^（）]+）/, least: 3, write: (lines) => lines.map(covered) },
  ...[
    // "林黛玉（潇湘馆）"
    /^(\s*(?:[-*•·]\s+)?[^\s（(，。；：:=＝→]{2,14}?)\s?[（(]([^（）()]{2,})[）)]$/,
    // "主细胞 胃蛋白酶原"
    /^(\s*(?:[-*•·]\s+)?(?=\S*\p{Script=Han})[^\s，。；：:=＝→]{2,16}) (?=[^\s÷×+−=＝→/|])(?!.*\s{2}\S+ )([^：:=＝→。]+)$/u,
  ].map((like) => ({ like, least: 3, write: as(like, '$1  $2') })),
];

/** "原形 过去式 过去分词 意思" over lines with as many words */
const HEAD = /^(?:\p{Script=Han}{2,5} ){2,}\p{Script=Han}{2,5}$/u;
const LEAST_ROWS = 4;

/** Below the head of a table that is drawn. */
const RULE = /^[\s|:-]*-[\s|:-]*$/;

/** Lines that stand together, as what they have in common tells to take them. */
function taken(lines: string[]) {
  if (lines.some((line) => RULE.test(line))) return lines;
  const written = [...lines];
  /** Writes anew each run of so many lines that go on. */
  function each(least: number, goesOn: (at: number, from: number) => boolean, write: Write) {
    for (let from = 0; from < written.length; ) {
      let end = from;
      while (end < written.length && goesOn(end, from)) end++;
      if (end - from >= least)
        for (const [place, line] of write(written.slice(from, end)).entries()) written[from + place] = line;
      from = Math.max(end, from + 1);
    }
  }
  const widthAt = (at: number) => (written[at] ?? '').trim().split(' ').length;
  each(
    LEAST_ROWS,
    (at, from) => HEAD.test(written[from] ?? '') && widthAt(at) === widthAt(from),
    inColumns(/ /),
  );
  for (const { like, least, write } of ALIKE)
    each(least, (at) => like.test(written[at] ?? '') && !written[at]?.includes(TAB), write);
  return written;
}

/** A text in which signs stand where its writer left them out, since lines alike need none. */
export const withSigns = (text: string) =>
  outsidePrograms(text, (part) =>
    withEntries(part)
      .replace(MISTAKE, `错：$1${CELL}$2`)
      .replace(SOUNDED, readAs)
      // "问 警察节是哪天" above "答 1月10日"
      .replace(/^([^\S\n]*[问答])[^\S\n]+(?=\S)/gm, '$1：')
      .split(/(\n\s*\n)/)
      .map((block, place) => (place % 2 ? block : taken(block.split('\n')).join('\n')))
      .join(''),
  );

import { asPaper } from '../../reading/question-table';
import { FIGURE } from './marks';

/** Parts the lines of code and of pictures from the line that they belong to, and from each other. */
export const HELD = '\v';
const CODE = new RegExp(String.raw`\n\s*(\x60{3}[\s\S]*?\n[^\S\n]*\x60{3}.*|${FIGURE})`, 'u');

/** What is written now so and now otherwise, and says the same. */
const SAME: [RegExp, string | ((sign: string) => string)][] = [
  // "<summary>点我看答案</summary>"; other tags only fold answers away, or dress words.
  [/<summary>.{0,40}?(?:答案|解析|answer).{0,40}?<\/summary>\s*/gi, '答案：'],
  [/<\/?(?:details|summary|b|i|em|strong|span|font)>/gi, ''],
  [/<br\s*\/?>/gi, '；'],
  [/<\/?u>/gi, '__'],
  // Letters, digits and brackets as wide as Chinese characters, and "⑴"
  [/[Ａ-Ｚａ-ｚ０-９［］－⑴-⒇]/g, (sign) => sign.normalize('NFKC')],
  [/(?<=^\s*)[-*+] \[ \](?= )/gm, '○'],
  [/(?<=^\s*)[-*+] \[[xX]\](?= )|\[[xX]\]|[✅✓✔☑◉]/gm, '√'],
  [/[❌✗✘]/g, '×'],
  [/│/g, '|'],
  // "l.下列" and "l.C", as photos have it
  [/(?<=^[^\S\n]*(?:[一二三四五六七八九十]、)?)l(?=[.．、 ][^\S\n]*(?:[A-H]|[^\s\w]))/gm, '1'],
  [/(\d)\uFE0F?\u20E3/g, '$1. '],
  [/\\(?=[_.．、*()（）[\]#|~-])/g, ''],
  // "二、6. ±4" in a key
  [/(?<=^[^\S\n]*[一二三四五六七八九十]{1,3}[.．、])[^\S\n]*(?=\d{1,3}[.．、](?!\d))/gm, '\n'],
  // "公 元 前 221 年", as scans have it: no two characters stand together.
  [
    /^(?!.*\p{Script=Han}{2}).*\p{Script=Han} \p{Script=Han}.*$/gmu,
    (line) => line.replace(/(?<=\S) (?=\S)/g, ''),
  ],
];

/** The cells of a table in Markdown, or with tabs or blanks between them. */
export function rowsOf(table: string) {
  const lines = table.replace(/\n+$/, '').split('\n');
  const sign = ['\t', '|'].find((one) => lines.every((line) => line.includes(one))) ?? /\s{2,}/;
  return lines
    .map((line) => line.replace(/^\s*\||\|\s*$/g, '').split(sign))
    .map((row) => row.map((cell) => cell.trim()))
    .filter((row) => !row.every((cell) => /^:?-+:?$/.test(cell)));
}

const ROWS = /(?:^.*\t.*(?:\n|$)){2,}|(?:^.*\|.*(?:\n|$)){2,}/gm;
/** Tables of questions as papers print them: "题目 | A | B | 答案". */
export const withoutTables = (text: string) =>
  text.replace(ROWS, (table) => asPaper(rowsOf(table), true)?.concat('\n') ?? table);

/** Tables in Markdown or with tabs between their cells, below the line that they belong to. */
const TABLE = /(?<=\S)\n\s*((?:^[^\S\n]*\|.*\|[^\S\n]*(?:\n|$)){2,}|(?:^[^\t\n]*\t.*(?:\n|$)){2,})/gm;
/** Asks, answers or is still to be filled in. */
const ASKS =
  /[?？_]|题|答案|得分|answer|[(（]\s*[)）]|[|\t]\s*[A-O√×]\s*[|\t]|^\s*\|?\s*[(（]?(?:\d{1,3}|[A-H])[)）.．、](?!\d)/im;
const withTablesHeld = (text: string) =>
  text.replace(TABLE, (all, table: string) =>
    ASKS.test(table) ? all : `${HELD}${table.trimEnd().replaceAll('\n', HELD)}\n`,
  );

/** Signs that say the same are written alike, but for those of code. */
export const alike = (text: string) =>
  text
    .split(CODE)
    .map((part, place) =>
      place % 2
        ? `${HELD}${part.replaceAll('\n', HELD)}`
        : SAME.reduce((written, [way, same]) => written.replace(way, same as string), withTablesHeld(part)),
    )
    .join('');

const ASKS_IN_WORDS = /[?？]|_{2,}|[(（]\s*[)）]|什么|哪|多少|几|谁|怎/;
/** What asks in most of its lines is no notes: "赔多少 最高50万" */
export function asksInMost(text: string) {
  const lines = text.split('\n').filter((line) => line.trim());
  return lines.length > 3 && 2 * lines.filter((line) => ASKS_IN_WORDS.test(line)).length > lines.length;
}

/** "语文试卷 第 1 页（共 8 页）", "- 3 -", and the points that a website gave: "2.00/2.00" */
const PAGE =
  /第\s*\d+\s*页\s*[,，/]?\s*[（(]?(?:共\s*\d+\s*页)?[)）]?$|^[-–—·]\s*[\dl]+\s*[-–—·]$|^Page\s*\d+(?:\s*(?:of|\/)\s*\d+)?$|^\d+\.\d+\/\d+\.\d+$/i;
export const isPageNumber = (line: string) => PAGE.test(line.trim());
export const withoutPages = (text: string) =>
  text
    .split('\n')
    .filter((line) => !isPageNumber(line))
    .join('\n');

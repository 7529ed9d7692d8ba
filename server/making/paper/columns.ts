import { countsOf } from '@/lib/counts';

/** "语文试卷 第 1 页（共 8 页）", "- 3 -", and the points that a website gave: "2.00/2.00" */
const PAGE =
  /第\s*\d+\s*页\s*[,，/]?\s*[（(]?(?:共\s*\d+\s*页)?[)）]?$|^[-–—·]\s*[\dl]+\s*[-–—·]$|^Page\s*\d+(?:\s*(?:of|\/)\s*\d+)?$|^\d+\.\d+\/\d+\.\d+$/i;
export const isPageNumber = (line: string) => PAGE.test(line.trim());
export const withoutPages = (text: string) =>
  text
    .split('\n')
    .filter((line) => !isPageNumber(line))
    .join('\n');

/** Chinese characters take two places. */
const WIDE = /[\u2e80-\u9fff\uf900-\ufaff\uff00-\uff60]/g;
const widthOf = (text: string) => text.length + (text.match(WIDE)?.length ?? 0);
function partedAt(line: string, column: number) {
  let place = 0;
  for (let width = 0; place < line.length && width < column; place++) width += widthOf(line[place] ?? '');
  return [line.slice(0, place), line.slice(place)] as const;
}

/** "（ B ）1." */
const FRONT = '(?:[(（【[][^()（）]{0,6}[)）】\\]]\\s*)?';
const NUMBER = new RegExp(`^[^\\S\\n]*${FRONT}(\\d{1,3})[.．、]`, 'gm');
/** How often a number follows the one before it. */
function turnsIn(text: string) {
  const numbers = Array.from(text.matchAll(NUMBER), ([, number]) => Number(number));
  return numbers.filter((number, place) => number === (numbers[place - 1] ?? 0) + 1).length;
}

const WITHIN = new RegExp(
  `(?<=[。？?！!)）A-H√×对错确误]\\s*|(?<![A-Za-z])\\s|^)${FRONT}\\d{1,3}(?=[.．、]\\s*[^\\d\\s])`,
  'gm',
);
/** A page whose questions run on within its lines, as some pages copy them: "答案：B 2.最长的河是" */
export function inOwnLines(text: string) {
  const own = text.replace(WITHIN, '\n$&');
  return turnsIn(own) > 2 * turnsIn(text) ? own : text;
}

/** A question that begins behind a gap: "1. 最大的洲是      5. 最长的河是" */
const BESIDE = /(?<=\S)\s{2,}(?=\d{1,3}[.．、]\s*[^\d\s])/g;
/** Stands below both columns: "答案", "—— 参考答案 ——", but not "把正确答案的序号填在括号里。" */
const KEY = /^[^，。？?]{0,20}答案(?!的|选项|填)|^\s*(?:Answers?|Keys?)\b/i;
/** A page that prints its questions in two columns, read one after the other. */
export function inOneColumn(text: string) {
  const lines = text.split('\n');
  const begins = lines.flatMap((line) =>
    Array.from(line.matchAll(BESIDE), ({ 0: gap, index }) => widthOf(line.slice(0, index + gap.length))),
  );
  const [[column, count] = [0, 0]] = [...countsOf(begins)].sort(([, one], [, other]) => other - one);
  if (count < 2) return text;
  const done: string[] = [];
  const beside: string[] = [];
  let isKey = false;
  for (const line of lines) {
    const [left, right] = partedAt(line, column);
    isKey ||= KEY.test(line);
    const isAcross = isKey || (right.trim() && /\S\s?$/.test(left));
    if (isAcross || isPageNumber(line)) done.push(...beside.splice(0));
    done.push(isAcross ? line : left);
    if (!isAcross && right.trim()) beside.push(right);
  }
  const own = [...done, ...beside].join('\n');
  return turnsIn(own) > turnsIn(text) ? own : text;
}

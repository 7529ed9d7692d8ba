import { countsOf } from '@/lib/counts';

/** "语文试卷 第 1 页（共 8 页）", "- 3 -" */
const PAGE =
  /第\s*\d+\s*页\s*[,，/]?\s*[（(]?(?:共\s*\d+\s*页)?[)）]?$|^[-–—·]\s*[\dl]+\s*[-–—·]$|^Page\s*\d+(?:\s*(?:of|\/)\s*\d+)?$/i;
export const isPageNumber = (line: string) => PAGE.test(line.trim());
/** "第三章  安全技术      ·37·", "114    软件设计师考试辅导" */
const BESIDE_NUMBER = /^\s*[·–—-]?\s*\d{1,4}\s*[·–—-]?\s{3,}|\s{3,}[·–—-]?\s*\d{1,4}\s*[·–—-]?\s*$/;
/** What stands again and again beside a number heads the pages. */
export function withoutPages(text: string) {
  const lines = text.split('\n');
  const nameOf = (line: string) => (BESIDE_NUMBER.test(line) ? line.replace(BESIDE_NUMBER, '').trim() : '');
  const times = countsOf(lines.map(nameOf));
  const isHead = (line: string) =>
    /\p{Script=Han}{4}/u.test(nameOf(line)) && (times.get(nameOf(line)) ?? 0) > 1;
  return lines.filter((line) => !isPageNumber(line) && !isHead(line)).join('\n');
}

/** Chinese characters take two places. */
const WIDE = /[\u2e80-\u9fff\uf900-\ufaff\uff00-\uff60]/g;
const widthOf = (text: string) => text.length + (text.match(WIDE)?.length ?? 0);
function partedAt(line: string, column: number) {
  let place = 0;
  for (let width = 0; place < line.length && width < column; place++) width += widthOf(line[place] ?? '');
  return [line.slice(0, place), line.slice(place)] as const;
}

/** A question that begins behind a gap: "1. 最大的洲是      5. 最长的河是" */
const BESIDE = /(?<=\S)\s{2,}(?=\d{1,3}[.．、]\s*[^\d\s])/g;
/** "（ B ）1." */
const FRONT = '[(（【[][^()（）]{0,6}[)）】\\]]\\s*';
const NUMBER = new RegExp(`^\\s*(?:${FRONT})?(\\d{1,3})[.．、]`);
const numberOf = (text: string) => Number(NUMBER.exec(text)?.[1] ?? 0);
/** Stands below both columns: "答案", "—— 参考答案 ——", but not "把正确答案的序号填在括号里。" */
const KEY = /^[^，。？?]{0,20}答案(?!的|选项|填)|^\s*(?:Answers?|Keys?)\b/i;
const isBeside = (line: string) => /\S\s{2,}\S/.test(line);

/** How often a number follows the one before it. */
function turnsIn(lines: string[]) {
  const numbers = lines.map(numberOf).filter(Boolean);
  return numbers.filter((number, place) => number === (numbers[place - 1] ?? 0) + 1).length;
}

/** A page whose questions run on within its lines, as some pages copy them: "答案：B 2.最长的河是" */
export function inOwnLines(text: string) {
  // Where answers stand in front, they go with their questions.
  const front = new RegExp(`^\\s*${FRONT}\\d`, 'm').test(text) ? `(?:${FRONT})?` : '';
  const begin = `(?<=[。？?！!)）A-H√×对错确误]\\s*|(?<![A-Za-z])\\s|^)${front}\\d{1,3}(?=[.．、]\\s*[^\\d\\s])`;
  const own = text.replace(new RegExp(begin, 'gm'), (sign, at) =>
    text.slice(text.lastIndexOf('\n', at - 1) + 1, at).trim() ? `\n${sign}` : sign,
  );
  return turnsIn(own.split('\n')) > 2 * turnsIn(text.split('\n')) ? own : text;
}

/** A page that prints its questions in two columns, read one after the other. */
export function inOneColumn(text: string) {
  const lines = text.split('\n');
  const columns = countsOf(
    lines.flatMap((line) =>
      Array.from(line.matchAll(BESIDE), ({ 0: gap, index }) => widthOf(line.slice(0, index + gap.length))),
    ),
  );
  const [column, count] = [...columns].reduce((most, one) => (one[1] > most[1] ? one : most), [0, 0]);
  if (count < 2) return text;
  const written = () => {
    const done: string[] = [];
    const beside: string[] = [];
    let isKey = false;
    for (const line of lines) {
      const [left, right] = partedAt(line, column);
      isKey ||= !isBeside(line) && KEY.test(line);
      const isAcross = isKey || (right.trim() && /\S\s?$/.test(left));
      if (isAcross || isPageNumber(line)) done.push(...beside.splice(0));
      done.push(isAcross ? line : left);
      if (!isAcross && right.trim()) beside.push(right);
    }
    return [...done, ...beside];
  };
  const ways = [lines, written()];
  return ways.reduce((best, one) => (turnsIn(one) > turnsIn(best) ? one : best)).join('\n');
}

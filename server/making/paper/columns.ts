import { isPageNumber } from './lines';

const WIDE = /[\u2e80-\u9fff\uf900-\ufaff\uff00-\uff60]/;
/** What stands before a column, and from there on; Chinese characters take two places. */
function partedAt(line: string, column: number) {
  let [width, place] = [0, 0];
  while (place < line.length && width < column) width += WIDE.test(line[place++] ?? '') ? 2 : 1;
  return [line.slice(0, place), line.slice(place)] as const;
}
const widthOf = (text: string) => text.length + (text.match(new RegExp(WIDE, 'g'))?.length ?? 0);

/** A question that begins behind a gap: "1. 最大的洲是      5. 最长的河是" */
const BESIDE = /(?<!\s)\s{2,}(?=\d{1,3}[.．、]\s*[^\d\s])/g;
const numberOf = (text: string) => Number(/^\s*(\d{1,3})[.．、]/.exec(text)?.[1] ?? 0);
const LEAST = 2;
/** Stands below both columns. */
const KEY = /答案|^\s*(?:Answers?|Keys?)\b/i;

/** How often a number follows the one before it. */
function turnsIn(lines: string[]) {
  const numbers = lines.map(numberOf).filter(Boolean);
  return numbers.filter((number, place) => number === (numbers[place - 1] ?? 0) + 1).length;
}

/** A page that prints its questions in two columns, read one after the other. */
export function inOneColumn(text: string) {
  const lines = text.split('\n');
  const found = new Map<number, number>();
  for (const line of lines)
    for (const { 0: gap, index } of line.matchAll(BESIDE)) {
      const column = widthOf(line.slice(0, index + gap.length));
      if (index > 0 && line.slice(0, index).trim()) found.set(column, (found.get(column) ?? 0) + 1);
    }
  const [column = 0, count = 0] = [...found].reduce((most, one) => (one[1] > most[1] ? one : most), [0, 0]);
  if (count < LEAST) return text;

  const written = (isOver: (left: string, right: string) => boolean) => {
    const done: string[] = [];
    let beside: string[] = [];
    const end = () => {
      done.push(...beside);
      beside = [];
    };
    let isKey = false;
    for (const line of lines) {
      const [left, right] = partedAt(line, column);
      isKey ||= !right.trim() && KEY.test(left);
      const isAcross = isKey || (right.trim() && /\S\s?$/.test(left));
      if (isAcross || isPageNumber(line) || isOver(left, right)) end();
      done.push(isAcross ? line : left);
      if (!isAcross && right.trim()) beside.push(right);
    }
    end();
    return done;
  };
  const ways = [written(() => false), written((left, right) => Boolean(numberOf(left) && numberOf(right)))];
  return [lines, ...ways].reduce((best, one) => (turnsIn(one) > turnsIn(best) ? one : best)).join('\n');
}

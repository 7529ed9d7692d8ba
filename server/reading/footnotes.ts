import type { Line } from './line';

const NUMBERED = /^(\d{1,3})\s?(?=[^\d\s.,:%、）)])/;

/** Pages whose footnotes begin anew, each without its number. They stand below the text, in smaller letters, and are counted. */
export function withFootnotes(pages: Line[][], bodySize: number) {
  let last = 0;
  return pages.map((page) => {
    const below = page.findLastIndex(({ size }) => size > 0.93 * bodySize);
    return page.map((line, place) => {
      const isBelow = place > below && !line.isCode;
      const [mark = '', number] = (isBelow && NUMBERED.exec(line.text)) || [];
      if (!mark || (Number(number) !== last + 1 && Number(number) !== 1)) return line;
      last = Number(number);
      return { ...line, text: line.text.slice(mark.length), isNote: true };
    });
  });
}

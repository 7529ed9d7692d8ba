import type { Line } from './line';

/** "3.1 网络 . . . . . 8" */
const OF_CONTENTS = /(?:[.…·]\s?){4}\s*(?:\d+|[ivxlc]+)$/;
const WITH_PAGE = /\s(?:\d+|[ivxlc]+)$/;
const AFTER_PAGE = /^(?:\d+|[ivxlc]+)\s/;
/** What fewer pages or lines have in common they have by chance. */
const ENOUGH = 4;

const hasPage = (text: string) => WITH_PAGE.test(text) || AFTER_PAGE.test(text);

/** Pages without what stands around their text: running heads and lists of contents. */
export const withoutFrame = (pages: Line[][], bodySize: number) =>
  withoutHeads(pages, bodySize).map(withoutContents);

/**
 * Running heads stand at one height on more than half of the pages: they repeat each other, digits aside, or are a
 * line apart from the text, as one that names each chapter.
 */
function withoutHeads(pages: Line[][], bodySize: number) {
  const heightsOf = (page: Line[]) => [...new Set(page.map(({ y }) => Math.round(y)))];
  const gaps = pages.flatMap((page) => heightsOf(page).map((y, order, all) => (all[order - 1] ?? y) - y));
  const apart = usual(gaps.map((gap) => [gap, Number(gap > 0)])) * 1.3;
  const marked = pages.map((page) => {
    const heights = heightsOf(page).sort((one, other) => other - one);
    const [top = 0, second = top] = heights;
    const [bottom = 0, last = bottom] = heights.toReversed();
    const isHead = ({ text, size, isBold }: Line, height: number) => {
      if (pages.length < ENOUGH || size > (hasPage(text) ? 1.2 : 1) * bodySize) return false;
      // A slide's title may be no larger than its text, and below a text stand footnotes too.
      const mayHead = size < bodySize || !isBold || hasPage(text);
      return (
        (height === top && top - second > apart && mayHead) ||
        (height === bottom && last - bottom > apart && hasPage(text))
      );
    };
    return page.map((line) => {
      const height = Math.round(line.y);
      const words = `${height} ${line.text.replace(/[\d\s]/g, '')}`;
      return { line, marks: isHead(line, height) ? [words, `${height}`] : [words] };
    });
  });
  const counts = new Map<string, number>();
  for (const page of marked)
    for (const mark of new Set(page.flatMap(({ marks }) => marks)))
      counts.set(mark, (counts.get(mark) ?? 0) + 1);
  const repeats = (mark: string) => (counts.get(mark) ?? 0) > Math.max(pages.length / 2, 1);
  const texts = marked.map((page) => page.flatMap(({ line, marks }) => (marks.some(repeats) ? [] : line)));
  return texts.some(({ length }) => length) ? texts : pages;
}

/** Where dots lead to page numbers, the other lines with a number are of the list of contents too. */
function withoutContents(page: Line[]) {
  if (page.filter(({ text }) => OF_CONTENTS.test(text)).length < ENOUGH) return page;
  return page.filter(({ text }) => !OF_CONTENTS.test(text) && !WITH_PAGE.test(text));
}

/** The number that weighs most, as the size in which most of the text is set. */
export function usual(weighed: [number, number][]) {
  const weights = new Map<number, number>();
  for (const [value, weight] of weighed) weights.set(value, (weights.get(value) ?? 0) + weight);
  return [...weights].sort(([, one], [, other]) => other - one)[0]?.[0] ?? 0;
}

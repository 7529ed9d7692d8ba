import { countsOf } from '@/lib/counts';
import type { Line } from './line';

/** Belongs to its word, and stays when the lines that it stands between are joined. */
export const HYPHEN = '\u2011';

const BROKEN = /([\p{Script=Latin}\d]*[a-z])-$/u;
const BEGINNING = /^[\p{Script=Latin}\d]+/u;
const WORDS = /[\p{Script=Latin}\d]+(?:-[\p{Script=Latin}\d]+)*/gu;

/**
 * Lines that end in a hyphen of their own, as "mail-" before "order", are marked: the text has the word with it
 * elsewhere. Of what stands nowhere else, the other words tell whether this text breaks any.
 */
export function withHyphens(pages: Line[][]) {
  const counts = countsOf(pages.flat().flatMap(({ text }) => text.toLowerCase().match(WORDS) ?? []));
  /** Above 0 where the hyphen is its own. */
  const weights = new Map<Line, number>();
  for (const page of pages)
    for (const [place, line] of page.entries()) {
      const [, before = ''] = BROKEN.exec(line.text) ?? [];
      const [after = ''] = BEGINNING.exec(page[place + 1]?.text ?? '') ?? [];
      if (!before || !after) continue;
      const countOf = (word: string) => counts.get(word.toLowerCase()) ?? 0;
      const weight = countOf(`${before}-${after}`) - countOf(before + after);
      weights.set(line, weight || Number(/^\p{Lu}/u.test(after)));
    }
  const all = [...weights.values()];
  const isWhole = all.some((weight) => weight > 0) && all.every((weight) => weight >= 0);
  return pages.map((page) =>
    page.map((line) => {
      const weight = weights.get(line) ?? -1;
      return weight > 0 || (!weight && isWhole) ? { ...line, text: line.text.slice(0, -1) + HYPHEN } : line;
    }),
  );
}

import { countsOf } from '@/lib/counts';
import { outsidePrograms } from '@/lib/markdown';

const RULE = /^\s*([=\-*~^"+])\1{2,}\s*$/;
/** A row of a table has columns. */
const ROW = /^[|+]|\S {3,}\S|\t\S|^\s*(?:[-*+>] |\d+[.)] )/;
const LONGEST = 100;
/** A Chinese character is as wide as two letters, and not every writer counts so. */
const widthOf = (text: string) => text.length + (text.match(/[^\0-\u2e7f]/g)?.length ?? 0);

/** "S H O G I  R U L E S" */
const SPACED = /^(?:\S {1,3})+\S$/;
const closed = (title: string) =>
  (SPACED.test(title) ? title.replace(/(\S) (?=\S)/g, '$1') : title).replace(/ +/g, ' ');

/** A text in which titles that are underlined have the marks of Markdown instead. */
export const withMarkedTitles = (text: string) => {
  const levels: string[] = [];
  const counts = countsOf(text.split('\n').flatMap((line) => RULE.exec(line)?.[1] ?? []));
  return outsidePrograms(text, (part) => {
    const lines = part.split('\n');
    const written: string[] = [];
    for (let place = 0; place < lines.length; place++) {
      const [line = '', below = ''] = [lines[place], lines[place + 1]];
      const [, sign] = RULE.exec(below) ?? [];
      const last = written.at(-1) ?? '';
      const isBetween = !!sign && last.trim() === below.trim();
      // One alone within a text belongs to an example.
      const isAlone = counts.get(sign ?? '') === 1 && written.some((one) => one.trim());
      if (!sign || isAlone || (last.trim() && !isBetween) || !isTitle(line, below)) {
        written.push(line);
        continue;
      }
      if (isBetween) written.pop();
      const style = isBetween ? sign + sign : sign;
      if (!levels.includes(style)) levels.push(style);
      written.push(
        `${'#'.repeat(Math.min(levels.indexOf(style) + 1, 6))} ${closed(line.trim()).replace(/[:：]$/, '')}`,
      );
      place++;
    }
    return written.join('\n');
  });
};

function isTitle(line: string, rule: string) {
  const title = line.trim();
  const length = rule.trim().length;
  return (
    title.length <= LONGEST &&
    /\p{L}/u.test(title) &&
    !/^#/.test(title) &&
    !RULE.test(line) &&
    !ROW.test(title) &&
    length >= title.length - 2 &&
    length <= widthOf(title) + 4
  );
}

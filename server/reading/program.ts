import { FENCE } from './characters';

/** How styles for programs are called in documents, and the fonts that programs are set in. */
export const CODE_STYLE = /preformatted|预设格式|^(?:source ?)?code|^代码|listing/i;
export const TYPEWRITER = /mono|courier|typewriter|consolas|menlo/i;

export type Written = { text: string; isCode?: boolean };

/** Lines, with each program between two fences. */
export const withPrograms = (lines: Written[]) =>
  runsOf(lines, ({ isCode }) => Boolean(isCode))
    .map(([isCode, run]) => {
      const text = run.map((line) => line.text).join('\n');
      return isCode ? inFences(text) : text;
    })
    .join('\n');

export const inFences = (program: string) => `${FENCE}\n${program}\n${FENCE}`;

/** Neighbours that are alike in this. */
export function runsOf<Part>(parts: Part[], is: (part: Part) => boolean) {
  const runs: [boolean, Part[]][] = [];
  for (const part of parts) {
    const last = runs.at(-1);
    if (last?.[0] === is(part)) last[1].push(part);
    else runs.push([is(part), [part]]);
  }
  return runs;
}

import { sum } from '@/lib/sum';
import { FENCE } from './characters';

/** How styles for programs are called in documents, and the fonts that programs are set in. */
export const CODE_STYLE = /preformatted|预设格式|^(?:source ?)?code|^代码|listing/i;
export const TYPEWRITER = /mono|courier|typewriter|consolas|menlo/i;

export type Written = { text: string; isCode?: boolean };

/** A text that was saved or typed like this as a whole is no program; a manual may be one for the most part. */
const MOST_CODE = 0.9;
export function isCodeUsual(lines: Written[]) {
  const lengthOf = (some: Written[]) => sum(some.map(({ text }) => text.length));
  return lengthOf(lines.filter(({ isCode }) => isCode)) > MOST_CODE * lengthOf(lines);
}

/** Lines, with each program between two fences. */
export function withPrograms(lines: Written[]) {
  const isUsual = isCodeUsual(lines);
  return runsOf(lines, ({ isCode }) => !!isCode && !isUsual)
    .map(([isCode, run]) => {
      const text = run.map((line) => line.text).join('\n');
      return isCode ? inFences(text) : text;
    })
    .join('\n');
}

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

/** "int t = *p;", "def f(x):", "SELECT *" */
const STATEMENT =
  /[;{}]\s*$|^\s*(?:#include\b|(?:SELECT|FROM|WHERE|GROUP BY|ORDER BY|INSERT|UPDATE|CREATE)\b|(?:for|while|if|else|def|class|return|int|void)\b.*[():]\s*$)/;
/** Remarks and texts in it may be in any language. */
const REMARKS = /\/\*.*?\*\/|\/\/.*|"[^"]*"|'[^']*'/g;
/** Fewer lines are an example within a sentence. */
const LEAST_LINES = 3;

/** A text with the programs that somebody typed along between fences, unless it marks some itself. */
export function withTypedPrograms(text: string) {
  const isStatement = (line: string) => {
    const bare = line.replace(REMARKS, '');
    return STATEMENT.test(bare) && !/\p{Script=Han}/u.test(bare);
  };
  if (text.includes(FENCE)) return text;
  const runs = runsOf(text.split('\n'), isStatement);
  const lines = runs.flatMap(([is, run]) =>
    run.map((line): Written => ({ text: line, isCode: is && run.length >= LEAST_LINES })),
  );
  return withPrograms(lines);
}

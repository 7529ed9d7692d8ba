import { HEADING } from './headings';
import type { Line } from './lines';
import { labelsIn, markOf, SIGNED } from './marks';

/** "> 巴甫洛夫", "→ B", or "B" by itself */
const POINTER = new RegExp(`^\\s*(?:(?:>|[-=]+>|[→⇒➜➔☞▶►👉])\\s*|(?=${SIGNED}\\s*$))`, 'u');
const OPTION = /^[(（]?[A-H](?![A-Za-z])/;
/**
 * What is quoted, stands behind an arrow, or is only a letter, below most questions answers them. A text to read stands
 * above a question or its options, and notes that ask nothing quote examples.
 */
export function labelPointed(lines: Line[]) {
  const isPointed = (line?: Line) => POINTER.test(line?.printed ?? '');
  const isCounted = ({ text }: Line) => Boolean(markOf(text)) && !HEADING.test(text);
  const isOption = (line?: Line) => OPTION.test(line?.text ?? '');
  const questions = lines.filter((line) => !isPointed(line) && isCounted(line));
  const answers = lines.flatMap((line, at) =>
    isPointed(line) && !isPointed(lines[at - 1]) ? { line, at } : [],
  );
  const areAnswers =
    answers.length > 1 &&
    2 * answers.length > questions.length &&
    (answers.at(-1)?.at ?? 0) > lines.indexOf(questions.at(-1) as Line) &&
    answers.every(({ at }) => {
      const above = lines[at - 1];
      const below = lines.slice(at).find((line) => !isPointed(line));
      return above && (isCounted(above) || isOption(above)) && !isOption(below);
    }) &&
    lines.some((line) => isOption(line) || /[?？]$/.test(line.text));
  for (const { line } of areAnswers ? answers : [])
    if (!labelsIn(line.text).length) line.text = `答案：${line.text.replace(POINTER, '')}`;
}

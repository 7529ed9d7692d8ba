import { type Block, type Line, type Picture, type Run, readQuestionHtml } from './question-html';
import { raisedDigits } from './raised';

type Passage = string | Picture;
const isText = (passage: Passage) => typeof passage === 'string';

/** What a question's HTML says where it can't be drawn: texts of some lines, and the pictures between them. */
export function passagesOf(html: string) {
  const passages: Passage[] = [];
  for (const line of linesOf(readQuestionHtml(html))) {
    const before = passages.at(-1);
    if (isText(line) && before !== undefined && isText(before)) passages.splice(-1, 1, `${before}\n${line}`);
    else passages.push(line);
  }
  return passages;
}

/** Its text alone. */
export const stripHtml = (html?: string | null) =>
  passagesOf(html ?? '')
    .filter(isText)
    .join('\n')
    .trim();

function linesOf(blocks: Block[]): Passage[] {
  return blocks.flatMap((block) => {
    if (block.kind === 'break') return [];
    if (block.kind === 'line') return linesOfRuns(block.runs);
    if (block.tag === 'tr') return rowOf(block.blocks.map((cell) => linesOf([cell])));
    const [first, ...more] = linesOf(block.blocks);
    if (first === undefined) return [];
    return [block.bullet && isText(first) ? `${block.bullet} ${first}` : first, ...more];
  });
}

const rowOf = (cells: Passage[][]) =>
  cells.flat().every(isText) ? [cells.map((lines) => lines.join(' ')).join(' | ')] : cells.flat();

function linesOfRuns(runs: Line['runs']) {
  const lines: Passage[] = [];
  let text = '';
  const endText = () => {
    // What is typed with a wide blank, or in a text that stands as it is, is indented.
    lines.push(
      ...text
        .replaceAll('\u00a0', ' ')
        .split('\n')
        .map((line) => line.trimEnd()),
    );
    text = '';
  };
  for (const run of runs)
    if ('uri' in run) {
      endText();
      lines.push(run);
    } else text += text || !lines.length ? written(run) : written(run).trimStart();
  endText();
  return lines.filter(Boolean);
}

function written({ text, emphasis }: Run) {
  const place = emphasis.find((one) => one === 'sub' || one === 'sup');
  return (place && raisedDigits(text, place)) || text;
}

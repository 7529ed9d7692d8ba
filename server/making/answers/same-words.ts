import { readFileSync } from 'node:fs';

/** Words that people use for the same, or for what goes with it: in a line each. */
const SAME = 'server/making/answers/same-words.txt';

let lines: string[][] | undefined;

/** What is said, each thing by itself with all words for it: "挂水" is told of as "输液", "点滴". */
export function thingsIn(text: string) {
  lines ??= readFileSync(SAME, 'utf8')
    .trimEnd()
    .split('\n')
    .map((line) => line.toLowerCase().split(' '));
  return lines.flatMap((line) => {
    const said = line.filter((word) => text.includes(word));
    return said.length ? [{ said, others: line.filter((word) => !said.includes(word)) }] : [];
  });
}

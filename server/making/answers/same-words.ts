import { readFileSync } from 'node:fs';

/** Words that people use for the same, or for what goes with it: in a line each. */
const SAME = 'server/making/answers/same-words.txt';

let lines: string[][] | undefined;
function known() {
  lines ??= readFileSync(SAME, 'utf8')
    .trimEnd()
    .split('\n')
    .map((line) => line.toLowerCase().split(' '));
  return lines;
}

/** What is said, each thing by itself with all words for it: "挂水" is told of as "输液", "点滴". */
export const thingsIn = (text: string) =>
  known().flatMap((line) => {
    const said = line.filter((word) => text.includes(word));
    return said.length ? [{ said, others: line.filter((word) => !said.includes(word)) }] : [];
  });

/** Whether two texts may say the same in other words. */
export const meanAlike = (one: string, other: string) =>
  known().some((line) => [one, other].every((text) => line.some((word) => text.includes(word))));

import { readFileSync, writeFileSync } from 'node:fs';

/** One of several that was right, each with all that can be seen of it in words. */
export type Choice = { options: string[][]; right: number };
/** How much each word speaks for what it is seen of. */
type Worths = Map<string, number>;

/** How likely each of several is, together 1. */
function likelihoods(worths: Worths, options: string[][]) {
  const sums = options.map((words) => words.reduce((sum, word) => sum + (worths.get(word) ?? 0), 0));
  const most = Math.max(...sums);
  const powers = sums.map((sum) => Math.exp(sum - most));
  const all = powers.reduce((sum, power) => sum + power, 0);
  return powers.map((power) => power / all);
}

const [ROUNDS, STEP, FADING] = [6, 0.2, 2e-4];
/** What is surer than this teaches nothing more. */
const SURE = 0.01;
/** What says less is left out, and the rest told in steps of it. */
const LEAST = 0.1;
/** What was seen less often tells nothing of others. */
const LEAST_SEEN = 4;

/** Writes down what choices teach, where `chosenBy` looks it up. */
export function writeChoices(all: Choice[], file: string) {
  const worths: Worths = new Map();
  const slips = new Map<string, number>();
  for (let turn = 0; turn < ROUNDS * all.length; turn++) {
    // Neighbours are alike, so they don't follow each other.
    const { options, right } = all[(turn * 7919) % all.length] as Choice;
    for (const [place, likely] of likelihoods(worths, options).entries()) {
      const slip = (place === right ? 1 : 0) - likely;
      if (Math.abs(slip) < SURE) continue;
      for (const word of options[place] ?? []) {
        const sum = (slips.get(word) ?? 1) + slip * slip;
        slips.set(word, sum);
        worths.set(word, (worths.get(word) ?? 0) * (1 - FADING) + (STEP * slip) / Math.sqrt(sum));
      }
    }
  }
  const seen = new Map<string, number>();
  for (const word of all.flatMap(({ options }) => [...new Set(options.flat())]))
    seen.set(word, (seen.get(word) ?? 0) + 1);
  const lines = [...worths].flatMap(([word, worth]) => {
    const steps = Math.round(worth / LEAST);
    return steps && (seen.get(word) ?? 0) >= LEAST_SEEN ? `${steps} ${word}` : [];
  });
  writeFileSync(file, `${lines.join('\n')}\n`);
}

const known = new Map<string, Worths>();
function worthsOf(file: string) {
  const worths =
    known.get(file) ??
    new Map(
      readFileSync(file, 'utf8')
        .split('\n')
        .map((line) => [line.slice(line.indexOf(' ') + 1), LEAST * Number.parseInt(line, 10)]),
    );
  known.set(file, worths);
  return worths;
}

/** How likely each of several is, by what was learnt from others. */
export const likeliestBy = (file: string, options: string[][]) => likelihoods(worthsOf(file), options);

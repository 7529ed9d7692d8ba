import { readFileSync, writeFileSync } from 'node:fs';

/** Several options with how much of each thing can be seen of them, and which of them are right. */
export type Choice = { options: Seen[]; isRight: boolean[] };
export type Seen = Record<string, number>;
type Weights = Record<string, number>;

const worthOf = (weights: Weights, seen: Seen) => {
  let worth = 0;
  for (const name in seen) worth += (weights[name] ?? 0) * (seen[name] ?? 0);
  return worth;
};

/** How likely each of several is, together 1. */
function likelihoods(weights: Weights, options: Seen[]) {
  const worths = options.map((seen) => worthOf(weights, seen));
  const most = worths.reduce((most, worth) => Math.max(most, worth), -Infinity);
  const powers = worths.map((worth) => Math.exp(worth - most));
  const all = powers.reduce((sum, power) => sum + power, 0);
  return powers.map((power) => power / all);
}

const [ROUNDS, STEP, FADING] = [150, 1.5, 0.1];
/** What is less likely teaches nothing. */
const LEAST = 1e-4;

function weightsFrom(all: Choice[]): Weights {
  const weights: Weights = {};
  const slips: Weights = {};
  for (let round = 0; round < ROUNDS; round++) {
    const sums: Weights = {};
    for (const name in weights) sums[name] = -FADING * (weights[name] ?? 0);
    for (const { options, isRight } of all) {
      const likely = likelihoods(weights, options);
      const right = likely.reduce((sum, one, at) => sum + (isRight[at] ? one : 0), 0);
      for (const [at, one] of likely.entries()) {
        const slip = (isRight[at] ? one / right : 0) - one;
        if (Math.abs(slip) < LEAST) continue;
        const seen = options[at] ?? {};
        for (const name in seen) sums[name] = (sums[name] ?? 0) + slip * (seen[name] ?? 0);
      }
    }
    for (const [name, sum] of Object.entries(sums)) {
      const all = (slips[name] ?? 1e-6) + sum * sum;
      slips[name] = all;
      weights[name] = (weights[name] ?? 0) + (STEP * sum) / Math.sqrt(all);
    }
  }
  return weights;
}

/** Learns how much each thing that can be seen speaks for an option, and writes it down. */
export const writeWeights = (all: Choice[], file: string) =>
  writeFileSync(
    file,
    Object.entries(weightsFrom(all))
      .map(([name, weight]) => `${name} ${weight.toFixed(2)}\n`)
      .join(''),
  );

const known = new Map<string, Weights>();
export function likeliestOf(file: string, options: Seen[]) {
  const weights =
    known.get(file) ??
    Object.fromEntries(
      readFileSync(file, 'utf8')
        .trimEnd()
        .split('\n')
        .map((line) => line.split(' '))
        .map(([name, weight]) => [name, Number(weight)]),
    );
  known.set(file, weights);
  return likelihoods(weights, options);
}

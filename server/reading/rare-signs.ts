import { readFileSync } from 'node:fs';
import { NEUTRAL } from '../learnt/roles';

/** The model was never shown "俶" and "翕", and takes "怆" for "枪". What it sees of them tells them apart all the same. */
export const SEEN = 'transpose_51.tmp_0';
/** Each such sign, and how much each thing that is seen speaks for it, in letters; the last speaks for it by itself. */
export const RARE_SIGNS = 'server/reading/learnt/rare-signs.txt';
/** So much a letter more in the alphabet speaks for it. */
export const [LETTER, LAST_LETTER] = [0.03, 0.5];

/** What the model is so sure of is no other sign. */
const SURE = 0.98;
/** Which sign it is so sure of in a step, if any: 0 is none. */
export function surelyIn(told: Float32Array) {
  for (let kind = 0; kind < told.length; kind++) if ((told[kind] ?? 0) > SURE) return kind;
}
/** What is a rare sign as surely as this is no common one, though that may make a word: "佁然" isn't "怡然". */
const SURELY_RARE = 0.85;

export type RareSigns = { rare: string[]; worths: Float32Array };
let known: RareSigns | undefined;
export function rareSigns(): RareSigns {
  if (known) return known;
  const lines = readFileSync(RARE_SIGNS, 'utf8')
    .trimEnd()
    .split('\n')
    .map((line) => [...line]);
  const worths = lines.flatMap(([, ...letters]) =>
    letters.map(
      (letter, at) => (letter.charCodeAt(0) - NEUTRAL) * (at < letters.length - 1 ? LETTER : LAST_LETTER),
    ),
  );
  known = { rare: lines.map(([sign = '']) => sign), worths: Float32Array.from(worths) };
  return known;
}

/** How much likelier each rare sign is than anything that the model knows, by what it sees and how likely it takes that for nothing. */
export function oddsOf({ rare, worths }: RareSigns, seen: Float32Array, nothing: number) {
  const wide = seen.length + 1;
  const odds = new Float32Array(rare.length);
  for (let sign = 0; sign < rare.length; sign++) {
    let worth = worths[sign * wide + wide - 1] ?? 0;
    for (let at = 0, from = sign * wide; at < seen.length; at++)
      worth += (worths[from + at] ?? 0) * (seen[at] ?? 0);
    odds[sign] = nothing * Math.exp(worth);
  }
  return odds;
}

/** Those among the signs of the model that it was never shown come behind them. */
export const withRare = (signs: string[]) => [...new Set([...signs, ...rareSigns().rare])];

/** Tells of a line, step by step, what the model would tell if it had been shown the rare signs as well. */
export function rareReader(signs: string[]) {
  const known = rareSigns();
  const places = known.rare.map((sign) => signs.indexOf(sign));
  return (told: Float32Array, seen: Float32Array, steps: number) => {
    const [kinds, wide] = [told.length / steps, seen.length / steps];
    const all = new Float32Array(steps * signs.length);
    const rows = Array.from({ length: steps }, (_, step) => told.subarray(step * kinds, (step + 1) * kinds));
    const sures = rows.map(surelyIn);
    for (const [step, own] of rows.entries()) {
      const row = all.subarray(step * signs.length, (step + 1) * signs.length);
      row.set(own);
      // Beside a sure sign only its edge is seen.
      if (sures[step] !== undefined || sures[step - 1] || sures[step + 1]) continue;
      const odds = oddsOf(known, seen.subarray(step * wide, (step + 1) * wide), own[0] ?? 0);
      let [sum, most] = [1, 0];
      for (let at = 0; at < odds.length; at++) {
        sum += odds[at] ?? 0;
        most = Math.max(most, odds[at] ?? 0);
      }
      const isRare = most > SURELY_RARE * sum;
      for (let kind = 0; kind < kinds; kind++) row[kind] = isRare ? 0 : (own[kind] ?? 0) / sum;
      for (let at = 0; at < odds.length; at++) {
        const place = places[at] ?? 0;
        row[place] = (row[place] ?? 0) + (odds[at] ?? 0) / sum;
      }
    }
    return all;
  };
}

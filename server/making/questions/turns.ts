import { shuffled } from '@/lib/shuffled';
import type { Pair } from '../study/pairs';

/** Makes something of a pair where it can, perhaps with others that are still left. */
export type Maker<Thing, One extends Pair> = (
  pair: One,
  left: One[],
) => { made: Thing; about: One[] } | undefined;

/** What none of the earlier questions, each with what it was made from, was about. */
export const notIn =
  (asked: string[]) =>
  ({ text, name, back }: Pair) =>
    !asked.some((one) => one.includes(text) || (one.includes(name) && one.includes(back)));

/** Goes all over a text, list by list, and takes nothing twice. What isn't `open` only helps to ask for the others. */
export function turnsIn<One extends Pair>(pairs: One[], isOpen: (pair: One) => boolean = () => true) {
  const turns = new Map<unknown, number>();
  const ranked = shuffled(pairs).map((pair) => {
    const turn = turns.get(pair.line.above) ?? 0;
    turns.set(pair.line.above, turn + 1);
    return { pair, turn };
  });
  let left = ranked.sort((one, other) => one.turn - other.turn).map(({ pair }) => pair);
  const open = new Set(pairs.filter(isOpen));
  return function next<Thing>(make?: Maker<Thing, One>): Thing | undefined {
    if (!make) return;
    for (const pair of left) {
      const found = open.has(pair) && make(pair, left);
      if (!found) continue;
      left = left.filter((one) => !found.about.includes(one));
      return found.made;
    }
  };
}

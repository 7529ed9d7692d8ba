import { shuffled } from '@/lib/shuffled';
import { refuse } from '../../refusal';
import type { Pair } from '../study/pairs';

/** Makes something of a pair where it can, perhaps with others that are still left. */
export type Maker<Thing, One extends Pair> = (
  pair: One,
  left: One[],
) => { made: Thing; about: One[] } | undefined;

/** As what a maker refuses to repeat what earlier ones asked. */
export const ALL_ASKED = 409;
export const refuseRepeating = () => refuse(ALL_ASKED, '资料里的内容都已经出过题了');

/** Pages leave out every blank beside another. */
const compact = (text: string) => text.replace(/\s+/g, '');

/** What none of the earlier questions, each with what it was made from, was about. */
export function notIn(asked: string[]) {
  const earlier = asked.map(compact);
  return ({ text, name, back }: Pair) => {
    const [whole = '', ...sides] = [text, name, back].map(compact);
    return !earlier.some((one) => one.includes(whole) || sides.every((side) => one.includes(side)));
  };
}

/** Goes all over a text, list by list, and takes nothing twice. */
export function turnsIn<One extends Pair>(pairs: One[]) {
  const turns = new Map<unknown, number>();
  const ranked = shuffled(pairs).map((pair) => {
    const turn = turns.get(pair.line.above) ?? 0;
    turns.set(pair.line.above, turn + 1);
    return { pair, turn };
  });
  let left = ranked.sort((one, other) => one.turn - other.turn).map(({ pair }) => pair);
  return function next<Thing>(make?: Maker<Thing, One>): Thing | undefined {
    for (const pair of make ? left : []) {
      const found = make?.(pair, left);
      if (!found) continue;
      left = left.filter((one) => !found.about.includes(one));
      return found.made;
    }
  };
}

import { shuffled } from '@/lib/shuffled';
import type { Fact } from './study/fact';

/** Makes something of a fact where it can, perhaps with others that are still left. */
export type Maker<Thing> = (fact: Fact, left: Fact[]) => { made: Thing; about: Fact[] } | undefined;

/** Goes through the facts of a text, the surest first and yet all over it, and takes none twice. */
export function turnsIn(facts: Fact[]) {
  const turns = new Map<unknown, number>();
  const ranked = shuffled(facts).map((fact) => {
    const turn = turns.get(fact.section) ?? 0;
    turns.set(fact.section, turn + 1);
    const isClear = fact.definition || fact.question;
    return { fact, rank: fact.isPart ? 2 : isClear ? 0 : 1, turn };
  });
  let left = ranked
    .sort((one, other) => one.rank - other.rank || one.turn - other.turn)
    .map(({ fact }) => fact);
  return function next<Thing>(make: Maker<Thing>): Thing | undefined {
    for (const fact of left) {
      const found = make(fact, left);
      if (!found) continue;
      left = left.filter((one) => !found.about.includes(one));
      return found.made;
    }
  };
}

export type Person = number | string;

/**
 * Lets people have their work done in turn: so much at once, and so much of it for one person. Whoever has least
 * under way comes first, then who has waited longest since the last turn; the last free place is for somebody who
 * has none.
 */
export function openTurns(most: number, mostForOne: number) {
  const waiting = new Map<Person, (() => void)[]>();
  const working: Person[] = [];
  const lastTurns = new Map<Person, number>();
  let turns = 0;

  const countOf = (person: Person) => working.filter((one) => one === person).length;
  function hasTurn(person: Person) {
    const own = countOf(person);
    return own < mostForOne && working.length < (own ? most - 1 : most);
  }
  function beginNext() {
    const lastOf = (person: Person) => lastTurns.get(person) ?? 0;
    const [next] = [...waiting.keys()]
      .filter(hasTurn)
      .sort((one, other) => countOf(one) - countOf(other) || lastOf(one) - lastOf(other));
    if (next === undefined) return;
    const [begin, ...others] = waiting.get(next) ?? [];
    if (others.length) waiting.set(next, others);
    else waiting.delete(next);
    lastTurns.set(next, ++turns);
    working.push(next);
    begin?.();
  }

  return {
    /** How much of somebody's waits. */
    waitingOf: (person: Person) => waiting.get(person)?.length ?? 0,
    /** Fails once the signal tells that nobody waits for it any more. */
    async inTurn<Result>(person: Person, work: () => Promise<Result>, signal?: AbortSignal) {
      signal?.throwIfAborted();
      await new Promise<void>((begin, fail) => {
        waiting.set(person, [...(waiting.get(person) ?? []), begin]);
        signal?.addEventListener('abort', () => {
          const left = waiting.get(person)?.filter((one) => one !== begin);
          if (left?.length) waiting.set(person, left);
          else waiting.delete(person);
          fail(signal.reason);
        });
        beginNext();
      });
      try {
        return await work();
      } finally {
        working.splice(working.indexOf(person), 1);
        beginNext();
      }
    },
  };
}

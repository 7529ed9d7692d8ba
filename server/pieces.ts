import { setImmediate } from 'node:timers/promises';

const PIECE = 500;

/** Works through a long list piece by piece, so that others are answered in between. */
export async function inPieces<Entry, Result>(list: Entry[], work: (piece: Entry[]) => Result[]) {
  const results: Result[] = [];
  for (let at = 0; at < list.length; at += PIECE) {
    results.push(...work(list.slice(at, at + PIECE)));
    await setImmediate();
  }
  return results;
}

const MOMENT = 20;

/** Takes steps that are kept, for a moment at a time, so that others are answered in between. */
export async function inMoments(steps: Iterator<unknown>, together: (work: () => boolean) => boolean) {
  const isOver = () => {
    const end = performance.now() + MOMENT;
    while (performance.now() < end) if (steps.next().done) return true;
    return false;
  };
  while (!together(isOver)) await setImmediate();
}

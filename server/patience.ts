import { setTimeout as pause } from 'node:timers/promises';

const FULL = /^(SQLITE_FULL|ENOSPC|EDQUOT)/;
const PASSING = /^(SQLITE_(BUSY|LOCKED|IOERR|READONLY|CANTOPEN)|EROFS|EIO|EMFILE|ENFILE)/;

const isCoded = (code: RegExp, error: unknown) =>
  error instanceof Error && 'code' in error && code.test(String(error.code));
export const isFull = (error: unknown) => isCoded(FULL, error);
/** The database or the disk takes nothing for the moment: it is locked, full or worn out. */
export const isPassing = (error: unknown) => isFull(error) || isCoded(PASSING, error);

/** For what may as well not be kept, such as a count of readers. */
export function ifPossible(work: () => unknown) {
  try {
    work();
  } catch (error) {
    if (!isPassing(error)) throw error;
  }
}

/** For what a start or a clock does by itself: what fails for one thing fails for it alone, and is logged. */
export function eachAlone<Thing>(things: Iterable<Thing>, work: (thing: Thing) => void) {
  for (const thing of things)
    try {
      work(thing);
    } catch (error) {
      console.error(error);
    }
}

/** For what nobody can be told about: it is tried again for as long as nothing can be kept. */
export async function untilKept<Result>(work: () => Result): Promise<Result> {
  for (;;) {
    try {
      return work();
    } catch (error) {
      if (!isPassing(error)) throw error;
      await pause(1000);
    }
  }
}

import { AppState } from 'react-native';
import { LONGEST_PAUSE } from './pause';

/** What is left again sooner, and without an answer, was only looked at. */
const LONGEST_LOOK = 30_000;

/** How long something has been studied, in milliseconds by `studyTime`. */
export type StudyClock = {
  /** Until the learner did something last. Of a round that is left only this counts: they may have gone long before. */
  took: number;
  /** When that was. */
  since: number;
};

const isBehind = (state: unknown) => state === 'background';
let away = 0;
let leftAt = isBehind(AppState.currentState) ? Date.now() : null;
AppState.addEventListener('change', (state) => {
  if (isBehind(state)) leftAt ??= Date.now();
  else if (leftAt !== null) {
    away += Date.now() - leftAt;
    leftAt = null;
  }
});

/** Like `Date.now()`, but it stands still while the app is in the background. */
export const studyTime = () => (leftAt ?? Date.now()) - away;

export const beginClock = (now: number, took = 0): StudyClock => ({ took, since: now });

/** A pause that is longer than `longest` counts as long as that. */
export const timeTaken = ({ took, since }: StudyClock, now: number, longest = LONGEST_PAUSE) =>
  took + Math.min(Math.max(0, now - since), longest);

/** The learner has done something: what they have taken so far counts. */
export const goOnWith = (clock: StudyClock, now: number, longest?: number): StudyClock =>
  beginClock(now, timeTaken(clock, now, longest));

export const isOnlyLook = (took: number, answered: number) => !answered && took < LONGEST_LOOK;

/** What is told of a round that ends now: as if all of it had been studied at one go. */
export const studiedUntilNow = (took: number) => ({ startedAt: Date.now() - took, took });

/*
 * Checks with made-up times that a study clock adds up the pauses between answers, counts a long
 * one as five minutes and one that runs backwards as nothing, and that time in the background
 * isn't counted.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { beginClock, goOnWith, isOnlyLook, studyTime, timeTaken } from './clock';

const [SECOND, MINUTE, HOUR] = [1000, 60_000, 3600_000];
afterEach(() => vi.useRealTimers());

test.each([
  ['answers in a row', [20 * SECOND, 40 * SECOND], MINUTE],
  ['nine hours away between two', [10 * SECOND, 9 * HOUR], 5 * MINUTE + 10 * SECOND],
  ['a clock that was put back', [10 * SECOND, -HOUR], 10 * SECOND],
])('%s', (_, pauses, expected) => {
  let now = 7 * HOUR;
  let clock = beginClock(now);
  for (const pause of pauses) {
    now += pause;
    clock = goOnWith(clock, now);
  }
  expect(clock.took).toBe(expected);
  expect(timeTaken(clock, now + 3 * SECOND)).toBe(expected + 3 * SECOND);
  // A clock that is begun with an earlier sum keeps it, and the hour that follows adds no more
  // than five minutes.
  expect(timeTaken(beginClock(now, clock.took), now + HOUR)).toBe(expected + 5 * MINUTE);
});

test('the time of study stands still in the background', () => {
  vi.useFakeTimers();
  const show = (state: string) => {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state as DocumentVisibilityState);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  // The time spent away is kept by the module and outlives a test, so only differences can be
  // compared.
  const begun = studyTime();
  vi.advanceTimersByTime(2 * SECOND);
  show('hidden');
  vi.advanceTimersByTime(HOUR);
  expect(studyTime() - begun).toBe(2 * SECOND);
  show('visible');
  vi.advanceTimersByTime(SECOND);
  expect(studyTime() - begun).toBe(3 * SECOND);
});

test('a short look without an answer is no study', () => {
  expect([isOnlyLook(3 * SECOND, 0), isOnlyLook(3 * SECOND, 1), isOnlyLook(MINUTE, 0)]).toEqual([
    true,
    false,
    false,
  ]);
});

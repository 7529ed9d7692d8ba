/*
 * Drives the countdown with fake timers, moving the clock and the timers apart to imitate a device
 * that slept.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useCountdown } from './use-countdown';

test('counts by the clock, also past a sleep', () => {
  vi.useFakeTimers();
  const { result } = renderHook(useCountdown);
  act(() => result.current.start(60));
  const after = (ms: number) => {
    act(() => vi.advanceTimersByTime(ms));
    return result.current.seconds;
  };
  expect([result.current.seconds, after(999), after(1), after(1000)]).toEqual([60, 60, 59, 58]);
  // Moves the clock without firing a timer. The next tick finds 41 seconds gone: 58 - 41 = 17, and
  // after another 41 it stops at 0.
  vi.setSystemTime(Date.now() + 40_000);
  expect(after(1000)).toBe(17);
  vi.setSystemTime(Date.now() + 40_000);
  expect(after(1000)).toBe(0);
  vi.useRealTimers();
});

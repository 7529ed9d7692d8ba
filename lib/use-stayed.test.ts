/*
 * Replaces animation frames with a queue emptied by hand, so that drawing can lag behind the
 * timers.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useStayed } from './use-stayed';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('what a slow device is still drawing has not been on its screen', () => {
  vi.useFakeTimers();
  const frames: (() => void)[] = [];
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => frames.push(draw));
  const { result } = renderHook(() => useStayed(400));
  const pass = (time: number) => act(() => vi.advanceTimersByTime(time));
  pass(1000);
  expect(result.current).toBe(false);
  // The first frame asks for a second, which this loop runs as well. Only then do the 400
  // milliseconds begin.
  while (frames.length) frames.shift()?.();
  pass(399);
  expect(result.current).toBe(false);
  pass(1);
  expect(result.current).toBe(true);
});

/*
 * Checks that `openPath` drops a repeated address only within its short window. The fake timers
 * also stand in for `Date.now()`, which it reads.
 */
import { router } from 'expo-router';
import { expect, test, vi } from 'vitest';
import { openPath } from './navigation';

test('a double press opens a page once', () => {
  const push = vi.spyOn(router, 'push').mockImplementation(() => {});
  vi.useFakeTimers();
  openPath('/folder/[id]', { id: 1 });
  openPath('/folder/[id]', { id: 1 });
  openPath('/folder/[id]', { id: 2 });
  expect(push).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(1000);
  openPath('/folder/[id]', { id: 2 });
  expect(push).toHaveBeenCalledTimes(3);
});

/*
 * Holds one piece of work open by hand to see what useBusy does with a second press, a failure and
 * a press after that.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { questions } from './platform/questions';
import { useBusy } from './use-busy';

test('a second press waits for the first, and a failure is told once', async () => {
  let fail = (_: Error) => {};
  let begun = 0;
  const work = () => {
    begun++;
    return new Promise((_, reject) => {
      fail = reject;
    });
  };
  const { result } = renderHook(() => useBusy(work, { failed: '保存失败' }));
  // Both presses fall before the next drawing, when `busy` is still false for both. Only the ref
  // can stop the second.
  act(() => {
    result.current.run();
    result.current.run();
  });
  expect([begun, result.current.busy]).toEqual([1, true]);
  await act(async () => fail(new Error('磁盘已满')));
  expect(result.current.busy).toBe(false);
  expect(questions.get().map(({ title, message }) => [title, message])).toEqual([['保存失败', '磁盘已满']]);
  act(() => {
    result.current.run();
  });
  expect(begun).toBe(2);
});

/*
 * Checks that a part whose load fails shows a retry button each time, and that pressing it runs
 * the load again until the part appears.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { later } from './later';

test('a part that a lost connection kept back can be fetched again', async () => {
  // The queued rejections go first: calls one and two fail, and the third succeeds.
  const load = vi
    .fn(async () => ({ default: ({ words }: { words: string }) => <Text>{words}</Text> }))
    .mockRejectedValueOnce(new Error('offline'))
    .mockRejectedValueOnce(new Error('offline'));
  const Part = later(load);
  render(<Part words="到了" />);
  fireEvent.click(await screen.findByText('重试'));
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(2));
  fireEvent.click(await screen.findByText('重试'));
  expect(await screen.findByText('到了')).toBeTruthy();
});

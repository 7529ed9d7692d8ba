/*
 * Checks sizes, times and paths at their edges: zero gives no text, 1023 is still bytes, and
 * beyond TB the number just grows.
 */
import { expect, test } from 'vitest';
import { formatTime, humanSize, joinPath, splitPath } from './entries';

test.each([
  [0, ''],
  [500, '500 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [10 * 1024, '10 KB'],
  [1024 ** 2, '1.0 MB'],
  [3000 * 1024 ** 4, '3000 TB'],
])('%s bytes', (bytes, text) => expect(humanSize(bytes)).toBe(text));

test('a time in seconds, by the clock of the phone', () => {
  // Built from local parts, so the test passes in whatever time zone it runs.
  expect(formatTime(new Date(2026, 2, 6, 14, 7).getTime() / 1000)).toBe('2026-03-06 14:07');
  expect(formatTime(0)).toBe('');
});

test('a path and its parts', () => {
  expect(splitPath('/A/B/')).toEqual(['A', 'B']);
  expect([joinPath(['A', 'B']), joinPath([])]).toEqual(['/A/B', '/']);
});

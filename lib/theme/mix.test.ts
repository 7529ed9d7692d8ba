/*
 * Pins `mixHex` and `contrastFgForBg` to known results, with three-digit colours among the
 * targets.
 */
import { expect, test } from 'vitest';
import { contrastFgForBg, mixHex } from './mix';

// Red in the first row: 246 + (255 - 246) * 0.38 = 249.42, rounded to 249, which is f9.
test.each([
  ['#F6F0E6', '#ffffff', 0.38, '#f9f6f0', '#1a1a1a'],
  ['#F6F0E6', '#6A4040', 0.16, '#e0d4cb', '#1a1a1a'],
  ['#6A4040', '#fff', 0.38, '#a38989', '#ffffff'],
  ['#6A4040', '#000', 0.2, '#553333', '#ffffff'],
])('%s on the way to %s', (from, to, share, mixed, words) => {
  expect([mixHex(from, to, share), contrastFgForBg(mixed)]).toEqual([mixed, words]);
});

/*
 * Checks how signs drawn apart become one: composed within a single text, and overlaid where one
 * text ends and the next begins.
 */
import { expect, test } from 'vitest';
import { composed, overlaid } from './composed';

test('signs that are set of two are one', () => {
  const signs = [
    ['y\u0338 = x', 'y ≠ x'],
    ['D \u0338 = 1', 'D ≠ 1'],
    ['u /∈ Q', 'u ∉ Q'],
    ['x ↦ → x²', 'x ↦ x²'],
    ['A −−→ B ⇐⇒ C', 'A → B ⇔ C'],
    ['a − b / c = d', 'a − b / c = d'],
  ];
  for (const [set, read] of signs) expect(composed(set ?? '')).toBe(read);
  expect(overlaid('caf´', 'e')).toBe('café');
  expect(overlaid('Mart´', 'ınez')).toBe('Martínez');
  expect(overlaid('c', '¸a')).toBe('ça');
  expect(overlaid('1', '2')).toBe('12');
});

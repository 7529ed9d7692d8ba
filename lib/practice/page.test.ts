// @vitest-environment node
import { expect, test } from 'vitest';
import { optionState } from './option-state';
import { pageOffset, swipeDirection } from './swipe';

const right = { picked: true, verdict: 'correct' };
const missed = { picked: false, verdict: 'correct' };
const wrong = { picked: true, verdict: 'wrong' };
const picked = { picked: true };
/**
 * `toEqual` ignores properties that are undefined, so this also matches a state whose verdict is
 * undefined.
 */
const open = { picked: false };

// The states are those of the options a, B and C. In the last row "AB" has no separator and stays
// one label, which neither A nor B equals, so both picks are wrong.
test.each([
  ['single_choice', 'b', 'A', false, [picked, open, open]],
  ['single_choice', 'b', 'A', true, [wrong, missed, open]],
  ['single_choice', 'b', '', true, [open, missed, open]],
  ['multiple_choice', 'A、B', 'A,C', false, [picked, open, picked]],
  ['multiple_choice', 'A、B', 'A,C', true, [right, missed, wrong]],
  ['multiple_choice', 'AB', 'A,B', true, [wrong, wrong, open]],
])(
  '%s with the answer %s, picked "%s", answer shown: %s',
  (question_type, answer, selection, shown, states) => {
    const item = { question_type, answer };
    expect(['a', 'B', 'C'].map((label) => optionState(item, label, selection, shown))).toEqual(states);
  },
);

const both = { prev: true, next: true };
// Of 400 points, 101 turn the page and 99 don't, but at 701 a second 30 are enough. Where `ways`
// rules a direction out, even a drag of the full width gives null.
test.each([
  [101, 0, both, 'prev'],
  [99, 0, both, null],
  [30, 701, both, 'prev'],
  [-101, 0, both, 'next'],
  [-30, -701, both, 'next'],
  [50, -1200, both, null],
  [-200, 1200, both, 'prev'],
  [-200, 1200, { prev: false, next: true }, null],
  [400, 2000, { prev: false, next: true }, null],
  [-400, -2000, { prev: true, next: false }, null],
])('letting go at %i points, %i a second, of a page 400 wide', (dx, velocity, ways, direction) => {
  expect(swipeDirection(dx, velocity, 400, ways)).toBe(direction);
});

test('a page follows the finger, and barely gives way at the ends of the round', () => {
  const last = { prev: true, next: false };
  // With a previous page the offset equals the drag; with no next one, 100 points to the left move
  // the page only 18.
  expect([pageOffset(100, last), pageOffset(-100, last)]).toEqual([100, -18]);
});

/*
 * Checks the geometry of a coach mark on a 360 by 640 window: where hole, card and arrow go, and
 * which frames count as visible.
 */
import { expect, test } from 'vitest';
import { isInSight, placesFor } from './coachmark';

const screen = { width: 360, height: 640 };

test.each([
  [
    'at the left edge',
    { x: 0, y: 100, width: 40, height: 40 },
    { left: 8, card: 16, isAbove: false, arrow: 18 },
  ],
  [
    'in the middle',
    { x: 160, y: 400, width: 40, height: 40 },
    { left: 154, card: 20, isAbove: true, arrow: 152 },
  ],
  [
    'at the right edge',
    { x: 330, y: 100, width: 30, height: 40 },
    { left: 324, card: 24, isAbove: false, arrow: 294 },
  ],
])('what lies %s is pointed at from within the window', (_, frame, expected) => {
  // In the middle case the centre is 180, so the card starts at 180 - 160 = 20 and the arrow at
  // 180 - 20 - 8 = 152.
  const { hole, card, arrow } = placesFor(frame, screen);
  expect({ left: hole.left, card: card.left, isAbove: card.isAbove, arrow }).toEqual(expected);
});

test('what isn’t laid out, or scrolled away, is not pointed at', () => {
  const frame = { x: 10, y: 10, width: 100, height: 40 };
  // Both shifted frames only touch the window's edge, which counts as outside.
  const seen = [frame, { ...frame, height: 0 }, { ...frame, y: 640 }, { ...frame, y: -40 }];
  expect(seen.map((one) => isInSight(one, screen))).toEqual([true, false, false, false]);
});

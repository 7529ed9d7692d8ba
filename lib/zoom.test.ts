import { expect, test } from 'vitest';
import { moved, scaled, WHOLE, type Zoom } from './zoom';

const size = { width: 400, height: 800 };

test('what lies under the fingers stays there while it grows', () => {
  const shownAt = (x: number, zoom: Zoom) => (x - zoom.x) / zoom.scale;
  const once = scaled(WHOLE, 2, 100, -50, size);
  const twice = scaled(once, 3, -40, 10, size);
  expect(shownAt(100, once)).toBeCloseTo(100);
  expect(shownAt(-40, twice)).toBeCloseTo(shownAt(-40, once));
});

test('it never shrinks below the window, grows beyond measure or leaves its place', () => {
  const far = scaled(WHOLE, 99, 200, 400, size);
  expect(far.scale).toBe(5);
  expect(moved(far, -9999, 9999, size)).toEqual({ scale: 5, x: -800, y: 1600 });
  for (const { scale, x, y } of [scaled(far, 0.2, 30, 30, size), moved(WHOLE, 50, 50, size)])
    expect([scale, Math.hypot(x, y)]).toEqual([1, 0]);
});

/*
 * Checks the arithmetic of fitting, zooming, pinching and following on a canvas of 400 by 600. The
 * maps are sized so that scales come out round: 704 wide plus two margins of 48 makes 800, which
 * fits at 0.5.
 */
import { expect, test } from 'vitest';
import {
  createPinchPanSession,
  createViewport,
  follow,
  onTouchEnd,
  onTouchMove,
  onTouchStart,
  resetViewToFit,
  scaleOf,
  screenToWorld,
  zoomViewportAtCenter,
} from './viewport';

const boundsOf = (w: number, h: number) => ({ minX: 0, minY: -h / 2, maxX: w, maxY: h / 2, w, h });
const CANVAS = { width: 400, height: 600 };
const MIDDLE = { x: 200, y: 300 };
const ORIGIN = { x: 0, y: 0 };
/**
 * A new viewport counts as not moved, so `follow` only fits the map and the two origins have no
 * effect.
 */
function shown(w: number, h: number) {
  const viewport = createViewport();
  follow(viewport, CANVAS, boundsOf(w, h), ORIGIN, ORIGIN);
  return viewport;
}

test('a map shows whole, and a small one no more than twice its size', () => {
  expect(scaleOf(shown(704, 900))).toBe(0.5);
  const small = shown(80, 44);
  expect(scaleOf(small)).toBe(2);
  expect(screenToWorld(small, MIDDLE)).toEqual({ x: 40, y: 0 });
});

// This map fits at about 0.01, so the upper limit is 2 / fitScale, near 200, instead of 4.
test('zooming keeps the middle, and comes close enough to read the largest map', () => {
  const viewport = shown(1000, 60_000);
  for (let step = 0; step < 100; step++) zoomViewportAtCenter(viewport, 1.15);
  expect(scaleOf(viewport)).toBeCloseTo(2);
  expect(screenToWorld(viewport, MIDDLE).x).toBeCloseTo(500);
  for (let step = 0; step < 100; step++) zoomViewportAtCenter(viewport, 1 / 1.15);
  expect(viewport.userScale).toBe(0.35);
});

test('two fingers hold the points under them, and the last one moves on from where it is', () => {
  const viewport = shown(704, 900);
  const session = createPinchPanSession();
  const between = screenToWorld(viewport, { x: 150, y: 100 });
  onTouchStart(session, [{ x: 100, y: 100 }], viewport);
  onTouchStart(
    session,
    [
      { x: 100, y: 100 },
      { x: 200, y: 100 },
    ],
    viewport,
  );
  // The fingers go from 100 to 200 apart, which doubles 0.5 to 1, while their middle moves from
  // (150, 100) to (200, 200).
  onTouchMove(
    session,
    [
      { x: 100, y: 200 },
      { x: 300, y: 200 },
    ],
    viewport,
  );
  expect(scaleOf(viewport)).toBe(1);
  expect(screenToWorld(viewport, { x: 200, y: 200 })).toEqual(between);

  // The pan starts anew at the finger left, so its step of (10, -20) takes the held point to (210,
  // 180).
  onTouchEnd(session, [{ x: 300, y: 200 }], viewport);
  onTouchMove(session, [{ x: 310, y: 180 }], viewport);
  expect(screenToWorld(viewport, { x: 210, y: 180 })).toEqual(between);
  onTouchEnd(session, [], viewport);
  onTouchMove(session, [{ x: 0, y: 0 }], viewport);
  expect(screenToWorld(viewport, { x: 210, y: 180 })).toEqual(between);
});

test('what the learner has moved stays in its place when the map changes', () => {
  const viewport = shown(704, 900);
  zoomViewportAtCenter(viewport, 2);
  const [was, is] = [screenToWorld(viewport, MIDDLE), { x: 300, y: -80 }];
  // The width still decides the fit, which stays 0.5; the learner's zoom of 2 keeps the scale at
  // 1.
  follow(viewport, CANVAS, boundsOf(704, 500), was, is);
  expect(scaleOf(viewport)).toBeCloseTo(1);
  expect(screenToWorld(viewport, MIDDLE)).toEqual(is);
  resetViewToFit(viewport, boundsOf(704, 500));
  expect(scaleOf(viewport)).toBe(0.5);
});

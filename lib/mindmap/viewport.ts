import type { Bounds } from './layout';

// All of this also runs where phones follow the fingers. Like the fingers, it changes the records in place.

type Point = { x: number; y: number };

/** How the map lies on the canvas. */
export type MindmapViewport = {
  canvasW: number;
  canvasH: number;
  /** The point of the map that a fitted view has in its middle. */
  worldCx: number;
  worldCy: number;
  fitScale: number;
  /** The learner's own zoom and way from there. */
  userScale: number;
  tx: number;
  ty: number;
};

/** What the fingers on the canvas have begun. */
export type PinchPanSession = {
  mode: 'none' | 'pan' | 'pinch';
  panStart: Point;
  startTx: number;
  startTy: number;
  pinchStartDist: number;
  /** The point of the map that stays between the fingers. */
  pinchWorldAnchor: Point;
  startUserScale: number;
};

const MIN_ZOOM = 0.35;
const MAX_ZOOM = 4;
const MARGIN = 48;
const MOST_MAGNIFIED = 2;

/** Before the canvas has a size. */
export const createViewport = (): MindmapViewport => ({
  canvasW: 0,
  canvasH: 0,
  worldCx: 0,
  worldCy: 0,
  fitScale: 1,
  userScale: 1,
  tx: 0,
  ty: 0,
});

export const createPinchPanSession = (): PinchPanSession => ({
  mode: 'none',
  panStart: { x: 0, y: 0 },
  startTx: 0,
  startTy: 0,
  pinchStartDist: 0,
  pinchWorldAnchor: { x: 0, y: 0 },
  startUserScale: 1,
});

export function scaleOf({ fitScale, userScale }: MindmapViewport) {
  'worklet';
  return fitScale * userScale;
}

export function screenToWorld(viewport: MindmapViewport, { x, y }: Point): Point {
  'worklet';
  const scale = scaleOf(viewport);
  return {
    x: (x - viewport.tx - viewport.canvasW / 2) / scale + viewport.worldCx,
    y: (y - viewport.ty - viewport.canvasH / 2) / scale + viewport.worldCy,
  };
}

/** Lets the map follow its new bounds, where the learner's zoom and way stay. */
export function syncFitAndWorldCenterFromBounds(viewport: MindmapViewport, bounds: Bounds) {
  'worklet';
  viewport.fitScale = Math.min(
    viewport.canvasW / (Math.max(bounds.w, 80) + 2 * MARGIN),
    viewport.canvasH / (Math.max(bounds.h, 80) + 2 * MARGIN),
    MOST_MAGNIFIED,
  );
  viewport.worldCx = (bounds.minX + bounds.maxX) / 2;
  viewport.worldCy = (bounds.minY + bounds.maxY) / 2;
}

/** Shows the whole map. */
export function resetViewToFit(viewport: MindmapViewport, bounds: Bounds) {
  'worklet';
  syncFitAndWorldCenterFromBounds(viewport, bounds);
  viewport.userScale = 1;
  viewport.tx = 0;
  viewport.ty = 0;
}

/** Zooms so that a point of the map comes to lie at a point of the canvas. */
function zoomTo(viewport: MindmapViewport, userScale: number, world: Point, at: Point) {
  'worklet';
  // However small a large map is when it fits, its words can be read.
  const most = Math.max(MAX_ZOOM, MOST_MAGNIFIED / viewport.fitScale);
  viewport.userScale = Math.min(Math.max(userScale, MIN_ZOOM), most);
  const scale = scaleOf(viewport);
  viewport.tx = at.x - viewport.canvasW / 2 - (world.x - viewport.worldCx) * scale;
  viewport.ty = at.y - viewport.canvasH / 2 - (world.y - viewport.worldCy) * scale;
}

/** Zooms about a point of the canvas, which keeps what it shows. */
export function zoomViewportAt(viewport: MindmapViewport, factor: number, at: Point) {
  'worklet';
  zoomTo(viewport, viewport.userScale * factor, screenToWorld(viewport, at), at);
}

export function zoomViewportAtCenter(viewport: MindmapViewport, factor: number) {
  'worklet';
  zoomViewportAt(viewport, factor, { x: viewport.canvasW / 2, y: viewport.canvasH / 2 });
}

/**
 * Takes in new bounds, or a canvas of another size. A map that shows whole goes on to; in one that the learner has
 * moved, the point that was `was` and now is `is` stays where it lay.
 */
export function follow(
  viewport: MindmapViewport,
  canvas: { width: number; height: number },
  bounds: Bounds,
  was: Point,
  is: Point,
) {
  'worklet';
  const scale = scaleOf(viewport);
  const isMoved = viewport.userScale !== 1 || viewport.tx !== 0 || viewport.ty !== 0;
  const fromMiddle = {
    x: (was.x - viewport.worldCx) * scale + viewport.tx,
    y: (was.y - viewport.worldCy) * scale + viewport.ty,
  };
  viewport.canvasW = canvas.width;
  viewport.canvasH = canvas.height;
  syncFitAndWorldCenterFromBounds(viewport, bounds);
  const at = { x: canvas.width / 2 + fromMiddle.x, y: canvas.height / 2 + fromMiddle.y };
  if (isMoved) zoomTo(viewport, scale / viewport.fitScale, is, at);
}

function between(one: Point, other: Point): Point {
  'worklet';
  return { x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 };
}

function startPan(session: PinchPanSession, { x, y }: Point, { tx, ty }: MindmapViewport) {
  'worklet';
  session.mode = 'pan';
  session.panStart = { x, y };
  session.startTx = tx;
  session.startTy = ty;
}

export function onTouchStart(session: PinchPanSession, touches: Point[], viewport: MindmapViewport) {
  'worklet';
  const [first, second] = touches;
  if (first && second) {
    session.mode = 'pinch';
    session.pinchStartDist = Math.hypot(first.x - second.x, first.y - second.y);
    session.pinchWorldAnchor = screenToWorld(viewport, between(first, second));
    session.startUserScale = viewport.userScale;
  } else if (first) startPan(session, first, viewport);
}

export function onTouchMove(session: PinchPanSession, touches: Point[], viewport: MindmapViewport) {
  'worklet';
  const [first, second] = touches;
  if (session.mode === 'pan' && first) {
    viewport.tx = session.startTx + first.x - session.panStart.x;
    viewport.ty = session.startTy + first.y - session.panStart.y;
  }
  // Fingers that went down on one spot tell no distance to go by.
  if (session.mode !== 'pinch' || !first || !second || session.pinchStartDist < 1) return;
  const growth = Math.hypot(first.x - second.x, first.y - second.y) / session.pinchStartDist;
  zoomTo(viewport, session.startUserScale * growth, session.pinchWorldAnchor, between(first, second));
}

/** `touches` are those still down: the last one of a pinch goes on as a pan. */
export function onTouchEnd(session: PinchPanSession, touches: Point[], viewport: MindmapViewport) {
  'worklet';
  const [first, second] = touches;
  if (!first) session.mode = 'none';
  else if (!second && session.mode === 'pinch') startPan(session, first, viewport);
}

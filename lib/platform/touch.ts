type Point = { x: number; y: number };

/** Where on something a finger is, in the measure of its own layout. A phone tells just that. */
export function pointOn(touch: Point, _scale: number, _turnedHeight?: number): Point {
  'worklet';
  return { x: touch.x, y: touch.y };
}

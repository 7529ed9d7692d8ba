import type { pointOn as onPhone } from './touch';

/** A browser tells it in the window's measure: the page may be drawn larger, or on its side `turnedHeight` high. */
export const pointOn: typeof onPhone = ({ x, y }, scale, turnedHeight) =>
  turnedHeight ? { x: y / scale, y: turnedHeight - x / scale } : { x: x / scale, y: y / scale };

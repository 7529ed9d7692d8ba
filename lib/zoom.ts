/** How something that fills the window is enlarged, and how far its middle lies from the window's. */
export type Zoom = { scale: number; x: number; y: number };
type Size = { width: number; height: number };

export const MIN_SCALE = 1;
export const MAX_SCALE = 5;
export const WHOLE: Zoom = { scale: MIN_SCALE, x: 0, y: 0 };

const within = (value: number, least: number, most: number) => {
  'worklet';
  return Math.min(Math.max(value, least), most);
};

/** Moves it as far as it goes without uncovering what lies behind its edges. */
export function moved({ scale, x, y }: Zoom, dx: number, dy: number, { width, height }: Size): Zoom {
  'worklet';
  const spareX = ((scale - 1) * width) / 2;
  const spareY = ((scale - 1) * height) / 2;
  return { scale, x: within(x + dx, -spareX, spareX), y: within(y + dy, -spareY, spareY) };
}

/** Enlarges it around a point, seen from the window's middle: what is shown there stays there. */
export function scaled({ scale, x, y }: Zoom, to: number, atX: number, atY: number, size: Size): Zoom {
  'worklet';
  const next = within(to, MIN_SCALE, MAX_SCALE);
  const growth = next / scale - 1;
  return moved({ scale: next, x, y }, (x - atX) * growth, (y - atY) * growth, size);
}

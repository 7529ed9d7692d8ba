/** In the units of the screen, from the corner of its window. */
export type Frame = { x: number; y: number; width: number; height: number };
type Size = { width: number; height: number };

const EDGE = 16;
/** How much of what lies around the thing shows with it. */
const ROOM = 6;

const within = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value));

/** Nothing can be pointed at that has no size yet, or lies outside the window. */
export const isInSight = ({ x, y, width, height }: Frame, screen: Size) =>
  width > 0 && height > 0 && x + width > 0 && x < screen.width && y + height > 0 && y < screen.height;

/** Where a dimmed screen stays open around a thing, and where the card that tells of it stands. */
export function placesFor({ x, y, width, height }: Frame, screen: Size) {
  const hole = {
    left: Math.max(8, x - ROOM),
    top: y - ROOM,
    width: Math.min(screen.width - EDGE, width + 2 * ROOM),
    height: height + 2 * ROOM,
  };
  const cardWidth = Math.min(screen.width - 2 * EDGE, 320);
  const middle = x + width / 2;
  const left = within(middle - cardWidth / 2, EDGE, screen.width - EDGE - cardWidth);
  return {
    hole,
    card: { left, width: cardWidth, isAbove: hole.top > screen.height / 2 },
    /** Of the arrow, from the card's edge. */
    arrow: within(middle - left - 8, 18, cardWidth - 26),
  };
}

type Frame = { x: number; y: number; width: number; height: number };

export const POPOVER_HEIGHT = 62;
const GAP = 12;
const EDGE = 12;
const LEAST_TOP = 56;
const CARET_WIDTH = 12;
const LEAST_CARET = 18;

type Place = { frame: Frame; touch: { x: number; y: number } };
type Size = { width: number; height: number };

/**
 * Where a bubble about a passage goes: above it where there is room, else below, and pointing to where it was pressed.
 * Of a passage that fills the window, it stands above the finger.
 */
export function placePopover({ frame, touch }: Place, window: Size) {
  const width = Math.min(304, window.width - 2 * EDGE);
  const above = frame.y - POPOVER_HEIGHT - GAP;
  const below = frame.y + frame.height + GAP;
  const fits = above >= LEAST_TOP || below + POPOVER_HEIGHT <= window.height;
  const top = above >= LEAST_TOP ? above : fits ? below : touch.y - POPOVER_HEIGHT - GAP;
  const aim = touch.x < 0 ? frame.x + frame.width / 2 : touch.x;
  const left = within(EDGE, Math.round(aim - width / 2), window.width - EDGE - width);
  return {
    width,
    left,
    top: Math.max(top, LEAST_TOP),
    isAbove: top !== below,
    caret: within(LEAST_CARET, aim - left, width - LEAST_CARET) - CARET_WIDTH / 2,
  };
}

const within = (least: number, value: number, most: number) => Math.max(least, Math.min(value, most));

/** Whether a mouse that goes down there begins to mark text. A phone has its long press for that. */
export function marksText(_x: number, _y: number) {
  'worklet';
  return false;
}

/** Called while something is dragged: letting go of it presses nothing. A phone sees to that itself. */
export function pressNothing() {
  'worklet';
}

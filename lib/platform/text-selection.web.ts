/**
 * Tells whether the topmost element at a point of the viewport has selectable text by its computed
 * style; false outside the viewport.
 */
export function marksText(x: number, y: number) {
  const element = document.elementFromPoint(x, y);
  return element !== null && getComputedStyle(element).userSelect === 'text';
}

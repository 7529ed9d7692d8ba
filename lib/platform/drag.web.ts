export function marksText(x: number, y: number) {
  const element = document.elementFromPoint(x, y);
  return element !== null && getComputedStyle(element).userSelect === 'text';
}

/** A browser takes a mouse that went down and up on the same button for a click, however far it went between. */
export function pressNothing() {
  const stop = (event: Event) => event.stopPropagation();
  window.addEventListener('click', stop, true);
  window.addEventListener(
    'pointerup',
    () => setTimeout(() => window.removeEventListener('click', stop, true)),
    {
      once: true,
    },
  );
}

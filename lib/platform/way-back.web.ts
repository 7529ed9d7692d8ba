import { useEffect, useEffectEvent } from 'react';
import { questions } from './questions';

/** A browser's back button walks its own history. */
export const WayBack = (_: { onBack: () => void }) => null;

/** What the browser's way back does in place of leaving the page, where it `isMeant`. */
type Layer = { isMeant: () => boolean; back: () => void };
/** The topmost last. */
let layers: Layer[] = [];

/** Steps that the app takes itself, of which the browser hasn't told yet: the router's, and those that take back another. */
let awaited: { takesBack: boolean }[] = [];
/** However busy a device is, it tells of a step within this time, if there was anywhere to go. */
const TELLING = 5000;
const go = window.history.go.bind(window.history);
function step(by: number, takesBack: boolean) {
  const one = { takesBack };
  awaited.push(one);
  setTimeout(() => {
    awaited = awaited.filter((other) => other !== one);
  }, TELLING);
  go(by);
}
window.history.go = (by = 0) => step(by, false);

/** How far the browser has just gone back. Some don't tell. */
let gone = 1;
window.navigation?.addEventListener('currententrychange', ({ from }) => {
  gone = from.index - (window.navigation.currentEntry?.index ?? 0) || 1;
});

/**
 * The step is taken back, and the topmost layer acts. The start sees to it that the router, which listens to the same,
 * does so later: a window calls its listeners in their order.
 */
window.addEventListener('popstate', (event) => {
  const own = awaited.shift();
  const layer = own ? undefined : layers.findLast(({ isMeant }) => isMeant());
  if (!own?.takesBack && !layer) return;
  event.stopImmediatePropagation();
  if (!layer) return;
  step(gone, true);
  layer.back();
});

function useLayer(isThere: boolean, onBack: () => void, isInFront: () => boolean) {
  const back = useEffectEvent(onBack);
  const isMeant = useEffectEvent(isInFront);
  useEffect(() => {
    if (!isThere) return;
    const layer = { back: () => back(), isMeant: () => isMeant() };
    layers.push(layer);
    return () => {
      layers = layers.filter((other) => other !== layer);
    };
  }, [isThere]);
}

/** The browser's way back closes what lies over a page, as a phone's does. */
export const useClosedByBack = (isOpen: boolean, onClose: () => void) =>
  useLayer(isOpen, onClose, () => !questions.get().length);

/** While a page is held, the browser's own ways off it do what its way back does. */
export const useHeldBack = useLayer;

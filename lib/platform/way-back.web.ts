import { useEffect, useEffectEvent } from 'react';
import { questions } from './questions';

/** A browser's back button walks its own history. */
export const WayBack = (_: { onBack: () => void }) => null;

/** What the browser's way back does in place of leaving the page, where it `isMeant`. */
type Layer = { isMeant: () => boolean; back: () => void };
/** The topmost last. */
let layers: Layer[] = [];
let isReturning = false;
/** Steps that the app takes itself arrive within this time. */
const ARRIVING = 300;

/** When the router took its last step, as back from a page that lay over a form. */
let stepped = Number.NEGATIVE_INFINITY;
const go = window.history.go.bind(window.history);
window.history.go = (steps) => {
  stepped = performance.now();
  go(steps);
};

/** How far the browser has just gone back. Some don't tell. */
let steps = 1;
window.navigation?.addEventListener('currententrychange', ({ from }) => {
  steps = from.index - (window.navigation.currentEntry?.index ?? 0) || 1;
});

/**
 * The step is taken back, and the topmost layer acts. The start sees to it that the router, which listens to the same,
 * does so later: a window calls its listeners in their order.
 */
window.addEventListener('popstate', (event) => {
  const isOwn = performance.now() - stepped < ARRIVING;
  const layer = isOwn ? undefined : layers.findLast(({ isMeant }) => isMeant());
  if (!isReturning && !layer) return;
  event.stopImmediatePropagation();
  if (isReturning) isReturning = false;
  else if (layer) {
    isReturning = true;
    go(steps);
    // There may be nothing to return to.
    setTimeout(() => {
      isReturning = false;
    }, ARRIVING);
    layer.back();
  }
});

function useLayer(isThere: boolean, onBack: () => void, isMeantNow: () => boolean) {
  const back = useEffectEvent(onBack);
  const isMeant = useEffectEvent(isMeantNow);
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
export const useHeldBack = (isHeld: boolean, onBack: () => void, isInFront: boolean) =>
  useLayer(isInFront, onBack, () => isHeld);

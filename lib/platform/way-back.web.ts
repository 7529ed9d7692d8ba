import { useEffect, useEffectEvent } from 'react';
import { questions } from './questions';

/** A browser's back button walks its own history. */
export const WayBack = (_: { onBack: () => void }) => null;

type Layer = { close: () => void; since: number };
/** What lies over the page, the topmost last. */
let layers: Layer[] = [];
let isReturning = false;
/** The app's own steps back arrive within this time, and may be what brought the layer. */
const ARRIVING = 300;

/**
 * The step is taken back, and the topmost layer goes in place of the page. The start sees to it that the router, which
 * listens to the same, does so later: a window calls its listeners in their order.
 */
window.addEventListener('popstate', (event) => {
  const layer = layers.at(-1);
  const isMeant = layer && performance.now() - layer.since > ARRIVING && !questions.get().length;
  if (!isReturning && !isMeant) return;
  event.stopImmediatePropagation();
  if (isReturning) isReturning = false;
  else {
    isReturning = true;
    window.history.forward();
    // There may be nothing to return to, after a step forth.
    setTimeout(() => {
      isReturning = false;
    }, ARRIVING);
    layer?.close();
  }
});

/** The browser's way back closes what lies over a page, as a phone's does. */
export function useClosedByBack(isOpen: boolean, onClose: () => void) {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isOpen) return;
    const layer = { close: () => close(), since: performance.now() };
    layers.push(layer);
    return () => {
      layers = layers.filter((other) => other !== layer);
    };
  }, [isOpen]);
}

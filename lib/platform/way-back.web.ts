import { useEffect, useEffectEvent } from 'react';
import { questions } from './questions';

/** A browser's back button walks its own history. */
export const WayBack = (_: { onBack: () => void }) => null;

/** What the browser's way back does in place of leaving the page, where it `isMeant`. `place` is the page's in the history. */
type Layer = { isMeant: () => boolean; back: () => void; place: number };
/** The topmost last. */
let layers: Layer[] = [];
let isReturning = false;
/** The app's own steps back arrive within this time, and may be what brought a layer. */
const ARRIVING = 300;

/** Some browsers don't tell. */
const placeInHistory = () => window.navigation?.currentEntry?.index ?? 0;

/**
 * The step is taken back, and the topmost layer acts. The start sees to it that the router, which listens to the same,
 * does so later: a window calls its listeners in their order.
 */
window.addEventListener('popstate', (event) => {
  const layer = layers.findLast(({ isMeant }) => isMeant());
  if (!isReturning && !layer) return;
  event.stopImmediatePropagation();
  if (isReturning) isReturning = false;
  else if (layer) {
    isReturning = true;
    window.history.go(layer.place - placeInHistory() || 1);
    // There may be nothing to return to.
    setTimeout(() => {
      isReturning = false;
    }, ARRIVING);
    layer.back();
  }
});

/** `isInFront` is told for how long the layer has been there. */
function useLayer(isThere: boolean, onBack: () => void, isInFront: (since: number) => boolean) {
  const back = useEffectEvent(onBack);
  const isMeant = useEffectEvent(isInFront);
  useEffect(() => {
    if (!isThere) return;
    const since = performance.now();
    const layer = {
      back: () => back(),
      isMeant: () => isMeant(performance.now() - since),
      place: placeInHistory(),
    };
    layers.push(layer);
    return () => {
      layers = layers.filter((other) => other !== layer);
    };
  }, [isThere]);
}

/** The browser's way back closes what lies over a page, as a phone's does. */
export const useClosedByBack = (isOpen: boolean, onClose: () => void) =>
  useLayer(isOpen, onClose, (since) => since > ARRIVING && !questions.get().length);

/** While a page is held, the browser's own ways off it do what its way back does. */
export const useHeldBack = (isHeld: boolean, onBack: () => void, isInFront: () => boolean) =>
  useLayer(isHeld, onBack, isInFront);

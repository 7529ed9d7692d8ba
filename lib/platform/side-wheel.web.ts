/*
 * Listens on the whole window and hands turns of the wheel that nothing under the pointer would
 * scroll to the scroller at the window's middle, at the pointer's height.
 */
import { useEffect } from 'react';

const scrolls = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY);

/**
 * The element itself counts too; null when nothing up to the root scrolls.
 */
function scrollerAround(element: Element | null) {
  let around = element;
  while (around && !scrolls(around)) around = around.parentElement;
  return around;
}

/** A wheel that turns beside the column scrolls what stands in it at that height. */
export function useSideWheel() {
  useEffect(() => {
    const turn = ({ target, clientY, deltaY, ctrlKey }: WheelEvent) => {
      // With ctrl held, a wheel zooms. Inside a scroller the browser scrolls by itself.
      if (ctrlKey || !(target instanceof Element) || scrollerAround(target)) return;
      scrollerAround(document.elementFromPoint(window.innerWidth / 2, clientY))?.scrollBy(0, deltaY);
    };
    window.addEventListener('wheel', turn, { passive: true });
    return () => window.removeEventListener('wheel', turn);
  }, []);
}

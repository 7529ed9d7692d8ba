import { type RefObject, useEffect } from 'react';
import type { View } from 'react-native';

/** A browser tells of two fingers on a trackpad as of a wheel with the control key, which hardly turns. */
const STEP = { wheel: 400, trackpad: 80 };

export function useWheel(
  area: RefObject<View | null>,
  onWheel: (growth: number, x: number, y: number) => void,
) {
  useEffect(() => {
    const element = area.current as HTMLElement | null;
    function hear(event: WheelEvent) {
      // Otherwise the browser enlarges the whole page.
      event.preventDefault();
      const step = event.ctrlKey ? STEP.trackpad : STEP.wheel;
      const { left = 0, top = 0 } = element?.getBoundingClientRect() ?? {};
      onWheel(2 ** (-event.deltaY / step), event.clientX - left, event.clientY - top);
    }
    element?.addEventListener('wheel', hear, { passive: false });
    return () => element?.removeEventListener('wheel', hear);
  }, [area, onWheel]);
}

import { useEffect, useState } from 'react';

/** The second press of two comes within this time. */
export const DOUBLE_PRESS = 400;

/** Whether this has been on the screen for so many milliseconds; counted anew when it `shows` something else. */
export function useStayed(time: number, shows?: string | number | boolean) {
  const [stayed, setStayed] = useState<{ shows?: string | number | boolean }>();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    // It can be seen once the next drawing is over, which takes a slow device as long again.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        timer = setTimeout(() => setStayed({ shows }), time);
      });
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [time, shows]);
  return stayed !== undefined && stayed.shows === shows;
}

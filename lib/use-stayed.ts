import { useEffect, useState } from 'react';

/** The second press of two comes within this time. */
export const DOUBLE_PRESS = 400;

/** Whether this has been on the screen for so many milliseconds; counted anew when it `shows` something else. */
export function useStayed(time: number, shows?: string | number | boolean) {
  const [stayed, setStayed] = useState<{ shows?: string | number | boolean }>();
  useEffect(() => {
    const timer = setTimeout(() => setStayed({ shows }), time);
    return () => clearTimeout(timer);
  }, [time, shows]);
  return stayed !== undefined && stayed.shows === shows;
}

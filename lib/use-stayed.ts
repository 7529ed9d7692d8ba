import { useEffect, useState } from 'react';

/** Whether this has been on the screen for so many milliseconds. */
export function useStayed(time: number) {
  const [hasStayed, setStayed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setStayed(true), time);
    return () => clearTimeout(timer);
  }, [time]);
  return hasStayed;
}

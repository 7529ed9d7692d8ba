import { useEffect, useState } from 'react';

/** Whole seconds until the end of a wait, by the clock: an app that slept finds the right number. */
export function useCountdown() {
  const [{ end, now }, setTimes] = useState({ end: 0, now: 0 });
  const left = Math.max(0, end - now);
  useEffect(() => {
    if (!left) return;
    const timer = setTimeout(() => setTimes({ end, now: Date.now() }), left % 1000 || 1000);
    return () => clearTimeout(timer);
  }, [end, left]);

  const start = (seconds: number) => {
    const now = Date.now();
    setTimes({ end: now + seconds * 1000, now });
  };
  return { seconds: Math.ceil(left / 1000), start };
}

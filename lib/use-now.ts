import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';

const MINUTE = 60_000;
const minuteOf = (time: Date) => Math.floor(time.getTime() / MINUTE);

/** The time to the minute, also on a screen that stays open past midnight. */
export function useNow() {
  const isFocused = useIsFocused();
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    if (!isFocused) return;
    const tick = () => setNow((shown) => (minuteOf(shown) === minuteOf(new Date()) ? shown : new Date()));
    tick();
    const timer = setInterval(tick, MINUTE / 4);
    return () => clearInterval(timer);
  }, [isFocused]);
  return now;
}

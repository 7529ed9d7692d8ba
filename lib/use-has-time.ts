import { useEffect, useState } from 'react';

/** False for a first second, in which only what is seen at once is drawn and fetched. */
export function useHasTime() {
  const [hasTime, haveTime] = useState(false);
  useEffect(() => {
    const timer = setTimeout(haveTime, 1000, true);
    return () => clearTimeout(timer);
  }, []);
  return hasTime;
}

import { useEffect, useState } from 'react';

/** As long as a finger takes that presses twice. */
const SECOND_PRESS = 250;

/** False while a second press would still be meant for what stood here before. */
export function useHasSettled() {
  const [hasSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), SECOND_PRESS);
    return () => clearTimeout(timer);
  }, []);
  return hasSettled;
}

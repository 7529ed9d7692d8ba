import { useEffect, useState } from 'react';

/** As long as a finger takes that presses twice. */
const SECOND_PRESS = 250;

/** False while a second press would still be meant for what stood here before; `shown` tells one from the other. */
export function useHasSettled(shown?: unknown) {
  const [settled, setSettled] = useState<{ shown: unknown }>();
  useEffect(() => {
    const timer = setTimeout(() => setSettled({ shown }), SECOND_PRESS);
    return () => clearTimeout(timer);
  }, [shown]);
  return settled !== undefined && settled.shown === shown;
}

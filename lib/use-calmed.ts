import { useEffect, useState } from 'react';

/** A value as it was once it hadn't changed for so many milliseconds: what was typed, for a search. */
export function useCalmed<Value extends string | number>(value: Value, wait: number) {
  const [calmed, setCalmed] = useState(value);
  useEffect(() => {
    const timer = setTimeout(setCalmed, wait, value);
    return () => clearTimeout(timer);
  }, [value, wait]);
  return calmed;
}

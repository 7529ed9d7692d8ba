import { useEffect, useRef } from 'react';

const DOUBLE_TAP = 300;
/** A tap waits so long for a second one. */
const PATIENCE = 240;

/** Tells single taps from double ones, which show the whole map. */
export function useTaps<Where extends unknown[]>(onTap: (...where: Where) => void, onDoubleTap: () => void) {
  const last = useRef(0);
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  const forget = () => clearTimeout(waiting.current);
  useEffect(() => () => clearTimeout(waiting.current), []);
  function tap(...where: Where) {
    forget();
    const isSecond = Date.now() - last.current < DOUBLE_TAP;
    last.current = isSecond ? 0 : Date.now();
    if (isSecond) onDoubleTap();
    else waiting.current = setTimeout(() => onTap(...where), PATIENCE);
  }
  return { tap, forget };
}

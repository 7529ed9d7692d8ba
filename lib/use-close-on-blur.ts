import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

/** Closes what a screen has open over it, whenever another one comes in front of it. */
export function useCloseOnBlur(close: () => void) {
  const isInFront = useIsFocused();
  const closeNow = useEffectEvent(close);
  useEffect(() => {
    if (!isInFront) closeNow();
  }, [isInFront]);
}

import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { createStore } from '@/lib/store';

/** How much of what is in front leads on to a next step. */
export const undisturbed = createStore(0);

/** No news comes between the steps that lead to the next thing to make. */
export function useUndisturbed(isWanted: boolean) {
  const isInFront = useIsFocused();
  const counts = isWanted && isInFront;
  useEffect(() => {
    if (!counts) return;
    undisturbed.set(undisturbed.get() + 1);
    return () => undisturbed.set(undisturbed.get() - 1);
  }, [counts]);
}

import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useAskedOnce } from './use-asked-once';

/** Goes straight on to the lesson where the screen before asked for that, once there is one. */
export function useAutoContinue(open: (() => void) | null) {
  const { isAsked, isInAddress, takeOut } = useAskedOnce('autoContinue');
  const navigation = useNavigation();
  const hasGone = useRef(false);
  const goOn = useEffectEvent(() => {
    if (isInAddress) return takeOut();
    if (!hasGone.current && navigation.isFocused()) open?.();
    hasGone.current = true;
  });
  const isDue = isAsked && open !== null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: it goes on once the address has changed.
  useEffect(() => {
    if (isDue) goOn();
  }, [isDue, isInAddress]);
}

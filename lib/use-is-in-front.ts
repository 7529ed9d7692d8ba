import { NavigationContext } from 'expo-router/react-navigation';
import { use, useSyncExternalStore } from 'react';

/** Whether the screen that this belongs to is the one shown. What lies over them all belongs to none. */
export function useIsInFront() {
  const screen = use(NavigationContext);
  const subscribe = (tell: () => void) => {
    const stops = [screen?.addListener('focus', tell), screen?.addListener('blur', tell)];
    return () => {
      for (const stop of stops) stop?.();
    };
  };
  return useSyncExternalStore(subscribe, () => screen?.isFocused() ?? true);
}

import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

/** While a page is held, the browser's own ways off it lead back to it, and do what its way back does. */
export function useHeldBack(isHeld: boolean, onBack: () => void) {
  const navigation = useNavigation();
  const back = useEffectEvent(onBack);
  useEffect(() => {
    if (!isHeld) return;
    const place = window.history.state?.id;
    const index = placeInHistory();
    function hold(event: PopStateEvent) {
      if (!navigation.isFocused()) return;
      // The router hears neither of having left nor of coming back.
      event.stopImmediatePropagation();
      if (event.state?.id === place) return;
      window.history.go(index - placeInHistory() || 1);
      back();
    }
    window.addEventListener('popstate', hold, true);
    return () => window.removeEventListener('popstate', hold, true);
  }, [isHeld, navigation]);
}

/** Some browsers don't tell. */
const placeInHistory = () => window.navigation?.currentEntry?.index ?? 0;

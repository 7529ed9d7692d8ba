import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

type Holder = (event: PopStateEvent) => void;
const holders = new Set<Holder>();
// Who asks first is told first: the root layout loads this before the router listens.
window.addEventListener('popstate', (event) => {
  for (const hold of holders) hold(event);
});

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
    holders.add(hold);
    return () => {
      holders.delete(hold);
    };
  }, [isHeld, navigation]);
}

/** Some browsers don't tell. */
const placeInHistory = () => window.navigation?.currentEntry?.index ?? 0;

import { useFocusEffect, usePathname } from 'expo-router';
import { useCallback, useEffect, useEffectEvent } from 'react';
import { AppState } from 'react-native';
import { tracker } from './tracker';

/** Records pages, and the app's coming and going, for as long as the app's root stands. */
export function useTracking() {
  const path = usePathname() || '/';
  useEffect(() => {
    const opened = Date.now();
    tracker.trackPageView(path);
    return () => tracker.trackPageLeave(path, Date.now() - opened);
  }, [path]);

  useEffect(() => {
    let before = AppState.currentState;
    const listener = AppState.addEventListener('change', (now) => {
      if (now === 'active' && before !== 'active') tracker.trackAppForeground();
      if (now === 'background') {
        tracker.trackAppBackground();
        tracker.flush({ keepalive: true });
      }
      before = now;
    });
    tracker.init();
    return () => {
      listener.remove();
      tracker.stop();
    };
  }, []);
}

/** Records a tab's coming to the front and its leaving; `told` is asked as it leaves. */
export function useTabScreenTracking(path: string, tab: string, told: () => object = () => ({})) {
  const tell = useEffectEvent(told);
  useFocusEffect(
    useCallback(() => {
      const opened = Date.now();
      tracker.trackPageView(path, { tab });
      return () => tracker.trackPageLeave(path, Date.now() - opened, { ...tell() });
    }, [path, tab]),
  );
}

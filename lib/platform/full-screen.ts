import { getOrientationAsync, Orientation, unlockAsync } from 'expo-screen-orientation';
import { useEffect, useState } from 'react';
import { BackHandler, type ViewStyle } from 'react-native';
import { orientation } from './orientation';

export type FullScreen = {
  isFull: boolean;
  enterFullscreen: () => void;
  exitFullscreen: () => void;
  toggleRotation: () => void;
  /** For what fills the window, where the display itself can't turn. */
  style?: ViewStyle;
};

/** While something fills the display, it turns with the phone; afterwards it stands upright again. */
export function useFullScreen(_window: { width: number; height: number }): FullScreen {
  const [isFull, setFull] = useState(false);
  useEffect(() => {
    if (!isFull) return;
    unlockAsync().catch(() => {});
    const back = BackHandler.addEventListener('hardwareBackPress', () => {
      setFull(false);
      return true;
    });
    return () => {
      back.remove();
      orientation.portrait();
    };
  }, [isFull]);
  return {
    isFull,
    enterFullscreen: () => setFull(true),
    exitFullscreen: () => setFull(false),
    async toggleRotation() {
      const now = await getOrientationAsync().catch(() => Orientation.UNKNOWN);
      const isWide = now === Orientation.LANDSCAPE_LEFT || now === Orientation.LANDSCAPE_RIGHT;
      orientation[isWide ? 'portrait' : 'landscape']();
    },
  };
}

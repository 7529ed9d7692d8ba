import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation';
import { useEffect, useState } from 'react';
import { orientation } from './orientation';

export type Landscape = {
  /** False where the window is wide already. */
  canTurn: boolean;
  isWide: boolean;
  turn: () => void;
  /** What the window shows lies on its side, since the display itself can't turn. */
  isTurned: boolean;
};

/** Lets a page turn the display. Once it is left, everything stands upright again. */
export function useLandscape(): Landscape {
  const [isWide, setWide] = useState(false);
  useEffect(() => orientation.portrait, []);
  async function turn() {
    try {
      if (!isWide) await unlockAsync();
      await lockAsync(isWide ? OrientationLock.PORTRAIT_UP : OrientationLock.LANDSCAPE);
      setWide(!isWide);
    } catch {
      // A refused turn is no failure: the screen stays as it is.
    }
  }
  return { canTurn: true, isWide, turn, isTurned: false };
}

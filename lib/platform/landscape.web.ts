import { useIsFocused } from 'expo-router';
import { useLayoutEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import type { useLandscape as usePhone } from './landscape';
import { turnWindow } from './window.web';

/** A browser can't turn the display: what an upright window shows lies down in it. */
export const useLandscape: typeof usePhone = () => {
  const { width, height } = useWindowDimensions();
  const [isDown, setDown] = useState(false);
  const canTurn = height > width;
  const isWide = isDown && canTurn;
  const isTurned = useIsFocused() && isWide;
  useLayoutEffect(() => {
    if (!isTurned) return;
    turnWindow(true);
    return () => turnWindow(false);
  }, [isTurned]);
  return { canTurn, isWide, turn: () => setDown(!isWide), isTurned };
};

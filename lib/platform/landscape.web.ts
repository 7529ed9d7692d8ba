import { useState } from 'react';
import type { useLandscape as usePhone } from './landscape';

/** A browser can't turn the display: in an upright window the page lies down. */
export const useLandscape: typeof usePhone = ({ width, height }) => {
  const [isDown, setDown] = useState(false);
  const isWide = isDown && height > width;
  return {
    canTurn: height > width,
    isWide,
    turn: () => setDown(!isWide),
    turned: isWide
      ? {
          width: height,
          height: width,
          left: (width - height) / 2,
          top: (height - width) / 2,
          transform: [{ rotate: '90deg' }],
        }
      : undefined,
  };
};

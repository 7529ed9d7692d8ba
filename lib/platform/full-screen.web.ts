import { useState } from 'react';
import type { useFullScreen as usePhone } from './full-screen';

/** A browser can't turn the display: what fills its window lies down there. */
export const useFullScreen: typeof usePhone = ({ width, height }) => {
  const [isFull, setFull] = useState(false);
  const [isTurned, setTurned] = useState(false);
  const put = (full: boolean) => () => {
    setFull(full);
    setTurned(false);
  };
  return {
    isFull,
    enterFullscreen: put(true),
    exitFullscreen: put(false),
    toggleRotation: () => setTurned(!isTurned),
    style: isTurned ? { width: height, height: width, transform: [{ rotate: '90deg' }] } : { width, height },
  };
};

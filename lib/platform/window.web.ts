import { useWindowDimensions } from 'react-native';
import { createStore, useStore } from '@/lib/store';
import type { useWindow as usePhone } from './window';

/** All that the window shows lies on its side. */
const turned = createStore(false);

const SIDEWAYS = {
  width: '100vh',
  height: '100vw',
  'transform-origin': 'top left',
  transform: 'translateX(100vw) rotate(90deg)',
  '--turned': '90deg',
};

/** Also what lies over the pages: sheets stand in the body, too, and the browser's own dialogs take `--turned`. */
export function turnWindow(on: boolean) {
  for (const [name, value] of Object.entries(SIDEWAYS))
    document.body.style.setProperty(name, on ? value : null);
  turned.set(on);
}

export const useWindow: typeof usePhone = () => {
  const window = useWindowDimensions();
  const { width, height } = window;
  return useStore(turned) ? { ...window, width: height, height: width } : window;
};

import { Platform, StatusBar } from 'react-native';
import { useSafeAreaInsets as usePlatformInsets } from 'react-native-safe-area-context';

const statusBarHeight = () => StatusBar.currentHeight ?? 0;

/** The safe edges; the top one is never less than the status bar. */
export function useSafeAreaInsets() {
  const { top, bottom, left, right } = usePlatformInsets();
  return { top: Math.max(top, statusBarHeight()), bottom, left, right };
}

/** Some phones tell of no status bar and have one all the same. */
const LEAST_TOP = 28;

/** The space above a header row that a screen draws itself. A browser's window has no status bar to keep clear of. */
export const getSafeTopPadding = Platform.select({
  web: (top: number, _extra?: number) => top,
  default: (top: number, extra = 6) => Math.max(top, statusBarHeight(), LEAST_TOP) + extra,
});

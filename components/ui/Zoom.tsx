import { createContext, type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { useWindow } from '@/lib/platform/window';
import { COLUMN } from './Column';

export const ZoomContext = createContext(1);

/**
 * The room that a screen has, in its own units: with large font the window holds fewer of them. `column` is how wide
 * its content can be, and `scale` how many of the window's units one of them takes.
 */
export function useScreenSize() {
  const { width, height } = useWindow();
  const scale = useContext(ZoomContext);
  const size = { width: width / scale, height: height / scale };
  return { ...size, scale, column: Math.min(size.width, COLUMN) };
}

/** Draws everything in it `scale` times larger, and still fills the window edge to edge. */
export function Zoom({ scale, children }: { scale: number; children: ReactNode }) {
  const { width, height } = useWindow();
  return (
    <ZoomContext value={scale}>
      <View style={styles.window}>
        <View
          style={{ width: filling(width, scale), height: filling(height, scale), transform: [{ scale }] }}
        >
          {children}
        </View>
      </View>
    </ZoomContext>
  );
}

/** Whole units, and whole ones to spare on both sides: a fraction would leave a hairline of the window to be seen. */
function filling(window: number, scale: number) {
  const size = Math.ceil(window / scale);
  return size + ((Math.ceil(window) - size) % 2);
}

const styles = StyleSheet.create({
  window: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});

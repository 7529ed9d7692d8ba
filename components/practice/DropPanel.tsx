/*
 * Shows a dialog panel that slides down a short way into place over a lightly veiled page, and the
 * rows that go inside it. DropPanel hands visibility and closing to Overlay and everything else to
 * Panel, which runs the slide; the caller supplies the rows as children.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Overlay } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';

type Props = {
  visible: boolean;
  onClose: () => void;
  /** How far below the screen's upper edge it hangs. */
  top: number;
  /**
   * Only the dialog's accessible name; it isn't drawn.
   */
  title: string;
  children: ReactNode;
};

/** Settings that come down from the practice page's bar, over a page that stays in sight. */
export const DropPanel = ({ visible, onClose, ...panel }: Props) => (
  <Overlay visible={visible} onClose={onClose} veil="rgba(15, 23, 42, 0.2)">
    <Panel {...panel} />
  </Overlay>
);

/**
 * The animation lives here and not in DropPanel, so it starts when the panel mounts, not whenever
 * `visible` changes.
 */
function Panel({ top, title, children }: Omit<Props, 'visible' | 'onClose'>) {
  const { cardColor } = usePracticeLook();
  // The function form creates the animated value once; later renders get the same one, so a render
  // in mid-slide doesn't restart it.
  const [place] = useState(() => new Animated.Value(-24));
  useEffect(() => {
    // Moves the panel from 24 above its place to 0 in 180 ms. The native driver can animate
    // transforms but not layout, so the slide uses translateY and leaves `top` fixed.
    Animated.timing(place, { toValue: 0, duration: 180, useNativeDriver: true }).start();
  }, [place]);
  return (
    <Animated.View
      role="dialog"
      aria-label={title}
      style={[styles.panel, { top, backgroundColor: cardColor, transform: [{ translateY: place }] }]}
    >
      {children}
    </Animated.View>
  );
}

/**
 * The hint decides both the second line and the taller row, 72 instead of 46; an empty hint counts
 * as none.
 */
export function PanelRow({ label, hint, children }: { label: string; hint?: string; children: ReactNode }) {
  const { textColor, iconColor, borderColor } = usePracticeLook();
  return (
    <View style={[styles.row, hint ? styles.tallRow : null, { borderColor }]}>
      <View style={styles.words}>
        <Text style={[styles.label, { color: textColor }]}>{label}</Text>
        {hint ? <Text style={[styles.hint, { color: iconColor }]}>{hint}</Text> : null}
      </View>
      {children}
    </View>
  );
}

/**
 * `words` takes the spare width, which pushes a row's control to the right edge.
 */
const styles = StyleSheet.create({
  panel: { position: 'absolute', left: 10, right: 10, borderRadius: 14, paddingHorizontal: 12 },
  row: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  tallRow: { minHeight: 72 },
  words: { flex: 1, gap: 4 },
  label: { fontSize: 17, fontWeight: '500' },
  hint: { fontSize: 12, lineHeight: 17 },
});

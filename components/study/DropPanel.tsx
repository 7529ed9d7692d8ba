/*
 * Shows a panel of settings over a page, hung at a given distance from the top, and supplies the
 * rows to fill it with. The caller decides when it is visible and is told through `onClose` when
 * it should go. Panel and rows both take their colours from `useStudyLook`, so they change along
 * with a setting made inside them.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Arriving, Column, Overlay } from '@/components/ui';
import { useStudyLook } from '@/lib/study/look';

type Props = {
  visible: boolean;
  onClose: () => void;
  /** How far below the screen's upper edge it hangs. */
  top: number;
  /**
   * Not drawn in the panel; it only serves as the label of the `Overlay`.
   */
  title: string;
  children: ReactNode;
};

/** Settings that come down from the bar of a page, which stays in sight. */
export function DropPanel({ visible, onClose, top, title, children }: Props) {
  const { cardColor, borderColor } = useStudyLook();
  return (
    <Overlay visible={visible} onClose={onClose} label={title} veil="rgba(15, 23, 42, 0.2)">
      <Column style={[styles.place, { paddingTop: top }]}>
        <Arriving from={-24} style={[styles.panel, { backgroundColor: cardColor, borderColor }]}>
          {children}
        </Arriving>
      </Column>
    </Overlay>
  );
}

/**
 * Puts the words on the left and the control given as `children` on the right; the words take all
 * the free width and so push it to the edge. With a hint the row grows from a minimum of 46 to 72
 * to hold the further lines.
 */
export function PanelRow({ label, hint, children }: { label: string; hint?: string; children: ReactNode }) {
  const { textColor, iconColor, borderColor } = useStudyLook();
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
 * `place` fills the whole overlay to position the panel. With `box-none` it takes no touches
 * itself, so one beside the panel reaches what lies behind, while the panel and its controls still
 * respond.
 */
const styles = StyleSheet.create({
  place: { flex: 1, paddingHorizontal: 10, pointerEvents: 'box-none' },
  panel: { borderWidth: 1, borderRadius: 14, paddingHorizontal: 12 },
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

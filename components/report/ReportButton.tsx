/*
 * Draws the trigger for a report in one of three looks and keeps whether its sheet is open.
 * Whatever doesn't concern the look is passed on to `ReportSheet` untouched.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';
import { ReportSheet } from './ReportSheet';

/**
 * Built from the sheet's own props, so a new one there can be given here without a change.
 * `visible` and `onClose` are left out because this component sets them.
 */
type Props = Omit<React.ComponentProps<typeof ReportSheet>, 'visible' | 'onClose'> & {
  /** A mark alone, a row of a menu, or a small line of text. */
  variant?: 'icon' | 'menu_item' | 'compact';
  /** Of the mark alone. */
  size?: number;
  /**
   * Tints the mark and the words alike; without it both take the palette's icon colour.
   */
  color?: string;
  label?: string;
  /**
   * Falls back to `label`, so the mark alone still has a name for screen readers.
   */
  accessibilityLabel?: string;
};

export function ReportButton({
  variant = 'icon',
  size = 18,
  color,
  label = '举报此内容',
  accessibilityLabel = label,
  ...report
}: Props) {
  const { icon } = usePalette();
  const [open, setOpen] = useState(false);
  // `size` counts for the mark alone: a compact button given 30 still draws 12. Null `words` means
  // that the label isn't drawn.
  const look = {
    icon: { iconSize: size, row: styles.icon, words: null },
    menu_item: { iconSize: 16, row: styles.menuItem, words: styles.menuWords },
    compact: { iconSize: 12, row: styles.compact, words: styles.compactWords },
  }[variant];
  return (
    <>
      <Tap label={accessibilityLabel} dim={0.6} onPress={() => setOpen(true)} style={look.row}>
        <Icon name="alert-circle-outline" size={look.iconSize} color={color ?? icon} />
        {look.words ? <Text style={[look.words, { color: color ?? icon }]}>{label}</Text> : null}
      </Tap>
      <ReportSheet {...report} visible={open} onClose={() => setOpen(false)} />
    </>
  );
}

/**
 * At the default size of 18 the padding makes the mark 34 wide to the touch, and the negative
 * margin brings it back to 18 in the layout.
 */
const styles = StyleSheet.create({
  // Room for the finger that takes none from the neighbours.
  icon: { padding: 8, margin: -8 },
  menuItem: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 10 },
  menuWords: { fontSize: 14, fontWeight: '500' },
  compact: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  compactWords: { fontSize: 11 },
});

/*
 * Draws the card of a guide: a title, a message, a way to skip and a button to go on, with an
 * arrow if asked for. It keeps no state and doesn't place itself; whoever shows it decides where
 * it stands and what the two answers do.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Tap, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

export type Tip = {
  title: string;
  message: string;
  ctaLabel?: string;
  /**
   * Accepting, whether on the card or on the thing it points at.
   */
  onPressTarget: () => void;
  onDismiss: () => void;
};
type Props = Tip & {
  /** Leads from the card to what it tells of. */
  arrow?: { left: number; isBelow: boolean };
};

/**
 * The arrow's `left` is measured from the card's own edge, not the screen's. It takes the card's
 * background so that both look like one piece.
 */
export function TipCard({ title, message, ctaLabel = '立即体验', onPressTarget, onDismiss, arrow }: Props) {
  const { cardBackground, border } = usePalette();
  return (
    <View style={[styles.card, { backgroundColor: cardBackground, borderColor: border }]}>
      {arrow ? (
        <View
          style={[
            styles.arrow,
            { left: arrow.left },
            arrow.isBelow
              ? { bottom: -10, borderTopWidth: 10, borderTopColor: cardBackground }
              : { top: -10, borderBottomWidth: 10, borderBottomColor: cardBackground },
          ]}
        />
      ) : null}
      <ThemedText type="heading">{title}</ThemedText>
      <ThemedText type="hint">{message}</ThemedText>
      <View style={styles.answers}>
        <Tap onPress={onDismiss}>
          <ThemedText type="hint">跳过</ThemedText>
        </Tap>
        <Tap onPress={onPressTarget} style={styles.start}>
          <Text style={styles.startText}>{ctaLabel}</Text>
          <Icon name="arrow-forward" size={15} color="#ffffff" />
        </Tap>
      </View>
    </View>
  );
}

/**
 * The arrow is a box without size, drawn by its borders: two transparent ones of 10 at the sides
 * and a coloured one of 10 make a triangle 20 wide and 10 high. A coloured top border points down,
 * for a card above its target; a coloured bottom border points up.
 */
const styles = StyleSheet.create({
  card: {
    borderRadius: 14,
    borderWidth: 1,
    padding: 16,
    gap: 8,
    boxShadow: '0 8px 24px rgba(15, 23, 42, 0.25)',
  },
  arrow: {
    position: 'absolute',
    width: 0,
    height: 0,
    borderLeftWidth: 10,
    borderRightWidth: 10,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  },
  answers: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 20,
    marginTop: 8,
  },
  start: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderRadius: 18,
    paddingHorizontal: 16,
    backgroundColor: '#6366f1',
  },
  startText: { color: '#ffffff', fontSize: 14, fontWeight: '600' },
});

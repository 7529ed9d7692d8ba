/*
 * Wraps a View in the palette's card colour and passes other props through.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';

/** A rounded surface on the page. */
export function Card({ style, ...rest }: ViewProps) {
  const { cardBackground } = usePalette();
  // The caller's style comes last, so it wins over colour and radius.
  return <View style={[styles.card, { backgroundColor: cardBackground }, style]} {...rest} />;
}

const styles = StyleSheet.create({
  card: { borderRadius: 14, overflow: 'hidden' },
});

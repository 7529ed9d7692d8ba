/*
 * Turns a count into a small pill, or into nothing at zero or below; 99 shows as it is, 100 as
 * 99+.
 */
import { StyleSheet, Text, View } from 'react-native';

type Props = { count: number; color?: string };

/** How much there is that the learner hasn't seen. */
export const CountBadge = ({ count, color = '#ef4444' }: Props) =>
  count > 0 ? (
    <View style={[styles.badge, { backgroundColor: color }]}>
      <Text style={styles.count}>{count > 99 ? '99+' : count}</Text>
    </View>
  ) : null;

/**
 * A minimum width in place of a fixed one lets 99+ widen the pill.
 */
const styles = StyleSheet.create({
  badge: {
    minWidth: 17,
    height: 17,
    borderRadius: 9,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: { color: '#ffffff', fontSize: 10, fontWeight: '700' },
});

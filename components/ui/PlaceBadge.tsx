/*
 * Draws a number on a filled badge. It is a circle of 28 until the number outgrows the 18 left
 * between the paddings, then it widens into a pill.
 */
import { StyleSheet, View } from 'react-native';
import { ThemedText } from './Themed';

type Props = { place: number; color: string; fill: string };

/** Which one of a list it is. */
export const PlaceBadge = ({ place, color, fill }: Props) => (
  <View style={[styles.badge, { backgroundColor: fill }]}>
    <ThemedText style={[styles.place, { color }]}>{place}</ThemedText>
  </View>
);

const styles = StyleSheet.create({
  badge: {
    minWidth: 28,
    height: 28,
    borderRadius: 14,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  place: { fontSize: 13, fontWeight: '700' },
});

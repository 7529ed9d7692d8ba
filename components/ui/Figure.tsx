import { StyleSheet, Text, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  label: string;
  value: number | string;
  color: string;
  /** Where a page has colours of its own. */
  labelColor?: string;
};

/** One of several numbers in a row, over what it counts. */
export function Figure({ label, value, color, labelColor }: Props) {
  const { mutedIcon } = usePalette();
  return (
    <View style={styles.figure}>
      <Text style={[styles.value, { color }]}>{value}</Text>
      <Text style={[styles.label, { color: labelColor ?? mutedIcon }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  figure: { flex: 1, alignItems: 'center', gap: 2 },
  value: { fontSize: 22, fontWeight: '700' },
  label: { fontSize: 12 },
});

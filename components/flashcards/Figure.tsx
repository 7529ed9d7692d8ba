import { StyleSheet, Text, View } from 'react-native';
import { useStudyLook } from '@/lib/study/look';

type Props = { label: string; value: number | string; color: string };

/** One of several numbers in a row, over what it counts. */
export function Figure({ label, value, color }: Props) {
  const { iconColor } = useStudyLook();
  return (
    <View style={styles.figure}>
      <Text style={[styles.value, { color }]}>{value}</Text>
      <Text style={[styles.label, { color: iconColor }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  figure: { flex: 1, alignItems: 'center', gap: 2 },
  value: { fontSize: 22, fontWeight: '700' },
  label: { fontSize: 12 },
});

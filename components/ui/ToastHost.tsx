import { StyleSheet, Text, View } from 'react-native';
import { toastLine } from '@/lib/platform/toast';
import { useStore } from '@/lib/store';

export function ToastHost() {
  const line = useStore(toastLine);
  return line ? (
    <View role="status" style={styles.place}>
      <Text style={styles.line}>{line}</Text>
    </View>
  ) : null;
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: 24,
    right: 24,
    bottom: 96,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  line: {
    overflow: 'hidden',
    borderRadius: 18,
    paddingHorizontal: 16,
    paddingVertical: 9,
    backgroundColor: 'rgba(17, 24, 39, 0.88)',
    color: '#ffffff',
    fontSize: 14,
  },
});

import { StyleSheet, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon } from './Icon';
import { ThemedText } from './Themed';

/** Says beside a form what went wrong with it, while what was typed stays. */
export function FailureLine({ text }: { text: string }) {
  const { danger } = usePalette();
  return text ? (
    <View role="alert" style={styles.line}>
      <Icon name="alert-circle-outline" size={18} color={danger} />
      <ThemedText style={[styles.text, { color: danger }]}>{text}</ThemedText>
    </View>
  ) : null;
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  text: { flex: 1, minWidth: 0, fontSize: 13, lineHeight: 19 },
});

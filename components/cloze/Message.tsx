import { StyleSheet } from 'react-native';
import { Card, ThemedText } from '@/components/ui';

/** Stands where there is nothing to fill in, and says why. */
export const Message = ({ text }: { text: string }) => (
  <Card role="alert" style={styles.card}>
    <ThemedText style={styles.emoji}>✍️</ThemedText>
    <ThemedText style={styles.title}>暂时无法开始练习</ThemedText>
    <ThemedText type="hint" style={styles.text}>
      {text}
    </ThemedText>
  </Card>
);

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 10, padding: 28 },
  emoji: { fontSize: 40, lineHeight: 52 },
  title: { fontSize: 18, fontWeight: '700' },
  text: { textAlign: 'center' },
});

import { StyleSheet, View } from 'react-native';
import { ThemedText } from '@/components/ui';

type Props = { facts: [label: string, value: string | undefined | null, otherwise?: string][] };

/** What there is to know of a plan, line by line. */
export const Facts = ({ facts }: Props) => (
  <View style={styles.facts}>
    {facts.map(([label, value, otherwise = '']) => (
      <View key={label} style={styles.fact}>
        <ThemedText type="hint" style={styles.label}>
          {label}
        </ThemedText>
        <ThemedText type={value?.trim() ? undefined : 'hint'} numberOfLines={3} style={styles.value}>
          {value?.trim() || otherwise}
        </ThemedText>
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  facts: { gap: 6 },
  fact: { flexDirection: 'row', gap: 10 },
  label: { width: 84 },
  value: { flex: 1, fontSize: 13, lineHeight: 19 },
});

/*
 * Lays out pairs of label and value as rows, with a substitute text where a value is missing.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

type Look = {
  /** Stands out in it. */
  color?: string;
  /** Stands behind it, in grey. */
  more?: string;
};
/**
 * Labels serve as React keys, so they must differ within one list.
 */
type Props = { facts: [label: string, value: string | undefined | null, otherwise?: string, look?: Look][] };

/** What there is to know of a plan, line by line. */
export function Facts({ facts }: Props) {
  const { mutedIcon } = usePalette();
  // A value that is null, undefined or only spaces gives way to otherwise, or to nothing, and is
  // set in the hint style. The grey addition and the colour don't depend on the value: they show
  // beside a substitute too.
  return (
    <View style={styles.facts}>
      {facts.map(([label, value, otherwise = '', { color, more } = {}]) => (
        <View key={label} style={styles.fact}>
          <ThemedText type="hint" style={styles.label}>
            {label}
          </ThemedText>
          <ThemedText
            type={value?.trim() ? undefined : 'hint'}
            numberOfLines={3}
            style={[styles.value, color ? { color, fontWeight: '700' } : null]}
          >
            {value?.trim() || otherwise}
            {more ? <Text style={{ color: mutedIcon }}>{more}</Text> : null}
          </ThemedText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  facts: { gap: 6 },
  fact: { flexDirection: 'row', gap: 10 },
  label: { width: 84 },
  value: { flex: 1, fontSize: 13, lineHeight: 19 },
});

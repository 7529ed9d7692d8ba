import { StyleSheet, Text, View } from 'react-native';
import { ThemedText } from '@/components/ui';
import { useColorScheme } from '@/lib/theme/use-theme';

const COLORS = {
  light: {
    right: { text: '#15803d', fill: '#f0fdf4', edge: '#16a34a' },
    wrong: { text: '#b91c1c', fill: '#fef2f2', edge: '#dc2626' },
    hint: { text: '#2563eb', fill: '#eff6ff', edge: '#2563eb' },
    open: { text: '#11181c', fill: '#ffffff', edge: '#d1d5db' },
  },
  dark: {
    right: { text: '#86efac', fill: '#14301f', edge: '#16a34a' },
    wrong: { text: '#fca5a5', fill: '#3a1a1d', edge: '#dc2626' },
    hint: { text: '#93c5fd', fill: '#17263f', edge: '#2563eb' },
    open: { text: '#ecedee', fill: '#181b20', edge: '#3f4653' },
  },
};

/** What is right, what is wrong and what helps, in the scheme in force. */
export const useNoteColors = () => COLORS[useColorScheme()];

type Props = { kind: keyof typeof COLORS.light; title: string; lines: string[] };

/** Comes under an answer, or to its help. */
export function Note({ kind, title, lines }: Props) {
  const { text, fill } = useNoteColors()[kind];
  return (
    <View aria-live="polite" style={[styles.note, { backgroundColor: fill }]}>
      <Text style={[styles.title, { color: text }]}>{title}</Text>
      {lines.filter(Boolean).map((line) => (
        <ThemedText key={line} selectable style={styles.line}>
          {line}
        </ThemedText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  note: { gap: 6, borderRadius: 12, padding: 14 },
  title: { fontSize: 15, fontWeight: '700' },
  line: { fontSize: 14, lineHeight: 22 },
});

import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { title: string; subtitle: string; children: ReactNode };

/** Holds a chart under its title, and what stands out in it. */
export function ChartCard({ title, subtitle, children }: Props) {
  const { border } = usePalette();
  return (
    <Card style={[styles.card, { borderColor: border }]}>
      <View style={styles.head}>
        <ThemedText type="heading">{title}</ThemedText>
        <ThemedText type="hint" style={styles.subtitle}>
          {subtitle}
        </ThemedText>
      </View>
      {children}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: 12, borderRadius: 22, borderWidth: 1, padding: 16 },
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 4,
  },
  subtitle: { fontSize: 12, fontWeight: '600' },
});

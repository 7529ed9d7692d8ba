/*
 * Shows a ranking of what was studied in the chosen range. The entries are drawn in the order in
 * which they come, and the rank is simply the position plus one, so sorting and cutting to length
 * have to be done before they get here.
 */
import { StyleSheet, View } from 'react-native';
import { Card, Pill, ThemedText } from '@/components/ui';
import type { figuresOf } from '@/lib/study/statistics';
import { usePalette } from '@/lib/theme/use-theme';

/** The courses and banks that were studied most often. */
export function TopStudied({ top }: { top: ReturnType<typeof figuresOf>['top'] }) {
  const { accentText, softBackground } = usePalette();
  // Without entries the whole card is left out, heading included. Otherwise the heading counts
  // what is really there: three entries give “Top 3”. The hook stays above this return, as React
  // requires.
  if (!top.length) return null;
  return (
    <Card style={styles.card}>
      <View style={styles.row}>
        <ThemedText type="heading" style={styles.heading}>
          学习次数 Top {top.length}
        </ThemedText>
        <ThemedText type="hint">所选范围内</ThemedText>
      </View>
      {top.map(({ title, tag, count }, place) => (
        <View key={tag + title} style={styles.row}>
          <ThemedText type="link">{place + 1}</ThemedText>
          <Pill label={tag} color={accentText} fill={softBackground} />
          <ThemedText numberOfLines={1} style={styles.title}>
            {title}
          </ThemedText>
          <ThemedText type="hint">{count} 次</ThemedText>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: 10, padding: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  heading: { flex: 1 },
  title: { flex: 1, fontSize: 14 },
});

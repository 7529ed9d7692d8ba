/*
 * Draws one bar for each entry of `hours`, whose index is the hour of the day and whose value is a
 * count. The largest count sets the scale for the bars and also the peak that the subtitle names.
 * Nothing is kept between renders, so the chart follows whatever range the caller counted.
 */
import { StyleSheet, View } from 'react-native';
import { ThemedText } from '@/components/ui';
import { percent } from '@/lib/percent';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { ChartCard } from './ChartCard';

/**
 * Height in points of a bar at 100 percent; it has to fit into the 72 points of the `bars` row.
 * The lowest bar is held at 8 percent: 62 * 8 / 100 = 4.96, drawn as 5, so that an hour without
 * study still shows as a grey stub.
 */
const FULL = 62;
const TICKS = [0, 6, 12, 18, 23];

/** At which hours the learner studies. */
export function HourDistribution({ hours }: { hours: number[] }) {
  const { primary } = usePalette();
  const grey = useColorScheme() === 'dark' ? '#2a2f3a' : '#e5e7eb';
  const most = Math.max(...hours);
  // On a tie the earliest hour wins, as `indexOf` stops at the first match. With the peak at 23
  // the subtitle reads 23:00–24:00.
  const peak = hours.indexOf(most);
  return (
    <ChartCard title="学习时段" subtitle={most ? `高峰 ${peak}:00–${peak + 1}:00` : '所选范围内无记录'}>
      <View>
        <View style={styles.bars}>
          {hours.map((count, hour) => (
            <View
              // biome-ignore lint/suspicious/noArrayIndexKey: an hour is its place.
              key={hour}
              style={[
                styles.bar,
                {
                  height: Math.round((FULL * Math.max(8, percent(count, most))) / 100),
                  backgroundColor: count ? primary : grey,
                  opacity: count ? 0.85 : 0.35,
                },
              ]}
            />
          ))}
        </View>
        <View style={styles.ticks}>
          {TICKS.map((hour) => (
            <ThemedText key={hour} type="hint" style={styles.tick}>
              {hour}
            </ThemedText>
          ))}
        </View>
      </View>
    </ChartCard>
  );
}

const styles = StyleSheet.create({
  bars: { height: 72, flexDirection: 'row', alignItems: 'flex-end', gap: 2 },
  bar: { flex: 1, borderRadius: 3 },
  ticks: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 4 },
  tick: { fontSize: 10, fontWeight: '600' },
});

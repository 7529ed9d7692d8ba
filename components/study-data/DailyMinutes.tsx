import { StyleSheet, View } from 'react-native';
import { ThemedText } from '@/components/ui';
import { formatDuration, niceCeil, type twoWeeksOf } from '@/lib/study/statistics';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { ChartCard } from './ChartCard';

type Days = ReturnType<typeof twoWeeksOf>;

const HEIGHT = 110;
const short = (minutes: number) => formatDuration(minutes, ' ');
const monthDay = (date: Date, between: string) => `${date.getMonth() + 1}${between}${date.getDate()}`;

/** The minutes of each day, last week beside this one. */
export function DailyMinutes({ days }: { days: Days }) {
  const peak = days.reduce<Days[number] | undefined>(
    (best, day) => (day.minutes > (best?.minutes ?? 0) ? day : best),
    undefined,
  );
  const top = niceCeil(peak?.minutes ?? 0);
  // In whole minutes, which needn't be quite half way.
  const marks = [top, Math.round(top / 2), 0].map((minutes) => ({
    minutes,
    bottom: (HEIGHT * minutes) / top,
  }));
  const weeks = [days.slice(0, 7), days.slice(7)];
  const { border } = usePalette();
  return (
    <ChartCard
      title="最近两周学习时长"
      subtitle={peak ? `高峰 ${monthDay(peak.date, '/')} · ${short(peak.minutes)}` : '近两周暂无学习记录'}
    >
      <View style={styles.plot}>
        <View style={styles.scale}>
          {marks.map(({ minutes, bottom }) => (
            <ThemedText key={minutes} type="hint" numberOfLines={1} style={[styles.tick, { bottom }]}>
              {minutes ? short(minutes) : '0'}
            </ThemedText>
          ))}
        </View>
        {weeks.map((week, place) => (
          <View key={week[0]?.key} style={[styles.week, place > 0 && styles.next, { borderColor: border }]}>
            <ThemedText type="hint" style={styles.range}>
              {[week[0], week.at(-1)].map((day) => day && monthDay(day.date, '.')).join('-')}
            </ThemedText>
            <View style={styles.bars}>
              {marks.map(({ bottom }) => (
                <View key={bottom} style={[styles.line, { bottom, backgroundColor: border }]} />
              ))}
              {week.map((day) => (
                <Bar key={day.key} day={day} top={top} />
              ))}
            </View>
            <View style={styles.weekdays}>
              {week.map(({ key, weekday, isToday }) => (
                <ThemedText
                  key={key}
                  type={isToday ? 'link' : 'hint'}
                  style={[styles.weekday, isToday && styles.today]}
                >
                  {weekday}
                </ThemedText>
              ))}
            </View>
          </View>
        ))}
      </View>
    </ChartCard>
  );
}

function Bar({ day: { minutes, isFuture, isToday, key }, top }: { day: Days[number]; top: number }) {
  const { primary } = usePalette();
  const grey = useColorScheme() === 'dark' ? '#2a2f3a' : '#e5e7eb';
  if (isFuture) return <View style={[styles.future, { backgroundColor: grey }]} />;
  const height = minutes ? Math.max(4, Math.round((HEIGHT * minutes) / top)) : 0;
  return (
    <View
      role="img"
      aria-label={`${key}，${formatDuration(minutes)}`}
      style={[styles.bar, { height, backgroundColor: primary, opacity: isToday ? 1 : 0.85 }]}
    />
  );
}

const styles = StyleSheet.create({
  plot: { flexDirection: 'row' },
  scale: { width: 44, height: HEIGHT + 12, marginTop: 14 },
  tick: {
    position: 'absolute',
    right: 4,
    fontSize: 10,
    lineHeight: 12,
    fontWeight: '600',
    textAlign: 'right',
  },
  week: { flex: 1, paddingHorizontal: 2 },
  next: { borderLeftWidth: 1 },
  range: { height: 20, fontSize: 11, lineHeight: 14, fontWeight: '700', textAlign: 'center' },
  bars: { height: HEIGHT, flexDirection: 'row', alignItems: 'flex-end', gap: 4 },
  line: { position: 'absolute', left: 0, right: 0, height: StyleSheet.hairlineWidth },
  bar: { flex: 1, borderRadius: 3 },
  future: { flex: 0.6, marginHorizontal: '1.5%', height: 2, opacity: 0.4 },
  weekdays: { flexDirection: 'row', gap: 4, marginTop: 6 },
  weekday: { flex: 1, fontSize: 11, fontWeight: '600', textAlign: 'center' },
  today: { fontWeight: '800' },
});

/*
 * Shows the exam events of one day in a card, fed by a load that its parent owns. Once the load
 * has data, the card lists a count and one row per event, or an empty state if the day has none. A
 * row takes its colour from the bucket of the event's kind, and opens a channel entry if an
 * announcement can be derived from the event.
 */
import { StyleSheet, View } from 'react-native';
import { Card, EmptyState, Icon, Loaded, Tap, ThemedText } from '@/components/ui';
import type { ExamCalendarEvent } from '@/lib/api/exam-calendar';
import { announcementOf, bucket, EXAM_BUCKETS, examKindLabel } from '@/lib/calendar/exams';
import type { Load } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';

/** What happens to exams on a day. */
export const ExamDay = ({ load }: { load: Load<{ events: ExamCalendarEvent[] }> }) => (
  <Card style={styles.card}>
    <ThemedText type="heading">当天考试事件</ThemedText>
    <Loaded load={load}>
      {({ events }) =>
        events.length ? (
          <>
            <ThemedText type="hint">共 {events.length} 项</ThemedText>
            {events.map((event) => (
              <Event key={`${event.milestone_id}-${event.series_id}`} event={event} />
            ))}
          </>
        ) : (
          <EmptyState icon="flag-outline" title="这一天没有考试事件" />
        )
      }
    </Loaded>
  </Card>
);

/**
 * Optional parts drop out one by one: without a note the third text goes, without an announcement
 * both the chevron and the press handler go.
 */
function Event({ event }: { event: ExamCalendarEvent }) {
  const { series_icon, series_name, kind, season_label, region, is_confirmed, note } = event;
  // Missing facts are filtered out before joining, so no stray dots appear. The comparison with
  // false is strict: an event whose is_confirmed is undefined or null isn't marked 暂定.
  const facts = [examKindLabel(kind), season_label, region, is_confirmed === false && '暂定'];
  const { mutedIcon } = usePalette();
  const announcement = announcementOf(event);
  return (
    <Tap
      onPress={announcement && (() => openPath('/channel/[id]/entry/[itemId]', announcement))}
      style={styles.event}
    >
      <View style={[styles.bar, { backgroundColor: EXAM_BUCKETS[bucket(kind)].color }]} />
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={styles.name}>
          {series_icon} {series_name}
        </ThemedText>
        <ThemedText type="hint" numberOfLines={2}>
          {facts.filter(Boolean).join(' · ')}
        </ThemedText>
        {note ? (
          <ThemedText type="hint" numberOfLines={3}>
            {note}
          </ThemedText>
        ) : null}
      </View>
      {announcement ? (
        <View style={styles.leads}>
          <Icon name="chevron-forward" size={18} color={mutedIcon} />
        </View>
      ) : null}
    </Tap>
  );
}

/**
 * The bar has a width but no height, as the row stretches it to the height of the words beside it.
 */
const styles = StyleSheet.create({
  card: { gap: 8, padding: 14 },
  event: { flexDirection: 'row', gap: 10, paddingVertical: 6 },
  bar: { width: 4, borderRadius: 2 },
  words: { flex: 1, gap: 2 },
  leads: { justifyContent: 'center' },
  name: { fontSize: 15, lineHeight: 21 },
});

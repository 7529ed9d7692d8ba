import { StyleSheet, Text, View } from 'react-native';
import { Icon, Pill, Tap, ThemedText } from '@/components/ui';
import type { Course, CourseNode, TimelineBatchPage } from '@/lib/api/courses';
import { openLesson, tellLocked } from '@/lib/courses/open-lesson';
import { updateStatus } from '@/lib/courses/statuses';
import { usePalette } from '@/lib/theme/use-theme';
import { fullTime } from '@/lib/time';

type Update = TimelineBatchPage['items'][number];
type Props = Update & {
  course: Course;
  /** The place from which on its lessons are closed. */
  firstLocked: number;
  isLast: boolean;
};

/** What came to a course at once: when, why, and the lessons. */
export function UpdateCard({ course, batch, entries, firstLocked, isLast }: Props) {
  const { cardBackground, border, accentText } = usePalette();
  return (
    <>
      <View style={[styles.card, { backgroundColor: cardBackground, borderColor: border }]}>
        <View style={styles.about}>
          <View style={styles.when}>
            <View style={[styles.dot, { backgroundColor: accentText }]} />
            <ThemedText type="hint" style={styles.time}>
              {fullTime(batch.created_at)}
            </ThemedText>
          </View>
          {batch.title ? (
            <ThemedText type="heading" numberOfLines={2}>
              {batch.title}
            </ThemedText>
          ) : null}
          {batch.note ? <ThemedText style={styles.note}>{batch.note}</ThemedText> : null}
        </View>
        {entries.map((entry, place) => (
          <Entry key={entry.id} course={course} entry={entry} isLocked={place >= firstLocked} />
        ))}
      </View>
      {isLast ? <View style={styles.gap} /> : <View style={[styles.line, { backgroundColor: border }]} />}
    </>
  );
}

type EntryProps = { course: Course; entry: CourseNode; isLocked: boolean };

function Entry({ course, entry, isLocked }: EntryProps) {
  const { border, mutedIcon } = usePalette();
  const { title, description, item_count = 0, completed_items = 0 } = entry;
  return (
    <Tap
      onPress={() => (isLocked ? tellLocked() : openLesson(course, entry))}
      style={[styles.entry, { borderColor: border }, isLocked && styles.locked]}
    >
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={styles.entryTitle}>
          {title}
        </ThemedText>
        {description ? (
          <ThemedText type="hint" numberOfLines={2}>
            {description}
          </ThemedText>
        ) : null}
        {isLocked ? null : (
          <View style={styles.meta}>
            <Pill {...updateStatus(entry)} />
            {item_count > 0 ? (
              <ThemedText type="hint" style={styles.time}>
                {completed_items}/{item_count} 个内容
              </ThemedText>
            ) : null}
          </View>
        )}
      </View>
      {isLocked ? (
        <Text style={styles.lock}>🔒</Text>
      ) : (
        <Icon name="chevron-forward" size={18} color={mutedIcon} />
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: 14 },
  about: { gap: 6, padding: 14 },
  when: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  time: { fontSize: 12 },
  note: { fontSize: 14, lineHeight: 21 },
  gap: { height: 12 },
  line: { width: 2, height: 12, marginLeft: 17 },
  entry: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  locked: { opacity: 0.55 },
  words: { flex: 1, gap: 4 },
  entryTitle: { fontSize: 15, fontWeight: '600' },
  meta: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 2 },
  lock: { fontSize: 14 },
});

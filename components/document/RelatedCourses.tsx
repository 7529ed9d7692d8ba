/*
 * Shows courses as rows of one card, each opening its course, or draws nothing for an empty list.
 * The courses come from the caller, and nothing is loaded here. CourseMark decides for each row
 * whether the icon is drawn as a glyph or as text.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card, Icon, type IconName, ListRow, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { openPath } from '@/lib/navigation';
import { useTint } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';

/** The courses that were made from the same file; nothing where there is none. */
export function RelatedCourses({ courses }: { courses: Course[] }) {
  if (!courses.length) return null;
  return (
    <View style={styles.section}>
      <ThemedText type="heading">由此资料生成的课程</ThemedText>
      <Card>
        {courses.map(({ id, title, icon, node_count, created_at }, place) => (
          <ListRow
            key={id}
            title={title}
            subtitle={[node_count ? `${node_count} 节` : '课程', shortTime(created_at)]
              .filter(Boolean)
              .join('  ·  ')}
            left={<CourseMark icon={icon?.trim()} />}
            divided={place > 0}
            onPress={() => openPath('/course/[id]', { id })}
          />
        ))}
      </Card>
    </View>
  );
}

/** A course's icon is an emoji, or the name of a glyph. */
function CourseMark({ icon }: { icon?: string }) {
  // A letter followed by letters, digits or hyphens counts as a glyph name. An emoji doesn't
  // match, nor does a missing or blank icon, which ends at the book emoji below.
  const isName = /^[a-z][a-z\d-]*$/i.test(icon ?? '');
  // The lookbehind adds the suffix only to names that end in neither -outline nor -sharp: 'Book'
  // becomes 'book-outline', while 'book-sharp' stays as it is.
  const glyph = icon?.toLowerCase().replace(/(?<!-outline|-sharp)$/, '-outline');
  const { color, fill: backgroundColor } = useTint({ color: '#5B8DEE', fill: '#EEF3FE' });
  return (
    <View style={[styles.mark, { backgroundColor }]}>
      {isName ? (
        <Icon name={glyph as IconName} size={22} color={color} />
      ) : (
        <Text style={styles.emoji}>{icon || '📚'}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginHorizontal: 16, gap: 10 },
  mark: {
    width: 38,
    height: 38,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  emoji: { fontSize: 20 },
});

import { StyleSheet } from 'react-native';
import { Tap, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { openPath } from '@/lib/navigation';

/** Who wrote a course, which leads to what else they have made public; nothing where nobody is known. */
export function CourseAuthor({ course }: { course: Course }) {
  const { author_name, author_avatar, user_id } = course;
  const id = course.author_user_id ?? user_id;
  if (!author_name && !id) return null;
  const name = (
    <ThemedText type={id ? 'link' : 'hint'} numberOfLines={1} style={styles.name}>
      {author_name || '用户'}
    </ThemedText>
  );
  if (!id) return name;
  const profile = { userId: String(id), nickname: author_name ?? '', avatar: author_avatar ?? '' };
  return (
    <Tap onPress={() => openPath('/user/[userId]', profile)} style={styles.author}>
      {name}
    </Tap>
  );
}

const styles = StyleSheet.create({
  // Its room for the finger lies over the words beside it.
  author: { flexShrink: 1, zIndex: 1 },
  name: { fontSize: 12 },
});

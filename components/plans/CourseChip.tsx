/*
 * Draws small tiles of one shape: one for a course, which opens the creation of a plan for it, and
 * one that opens the course center. Both hand their picture or icon to the same private Chip,
 * which sets the frame, the name and an optional line below.
 */
import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Icon, Tap, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';

/** A course to make a plan for. */
export function CourseChip({ course: { id, title, cover_url, node_count } }: { course: Course }) {
  const { accentText } = usePalette();
  // A cover of nothing but spaces counts as none, and the letter is drawn instead.
  const cover = cover_url?.trim();
  const name = title.trim();
  // Spreading the name splits it by code points, so an emoji at its start isn't cut in half. A
  // blank title shows '?' above the name 课程. A node_count of 0 is still written as "0 节点"; only
  // null or undefined drops the line.
  return (
    <Chip
      name={name || '课程'}
      text={node_count == null ? undefined : `${node_count} 节点`}
      onPress={() => openPath('/study-plan-board/create', { courseId: id, courseTitle: title })}
    >
      {cover ? (
        <Image source={{ uri: cover }} style={styles.cover} />
      ) : (
        <ThemedText style={[styles.letter, { color: accentText }]}>{[...name][0] ?? '?'}</ThemedText>
      )}
    </Chip>
  );
}

/** The way to all of them. */
export function AllCoursesChip() {
  const { accentText } = usePalette();
  return (
    <Chip name="我的课程" onPress={() => openPath('/course-center')}>
      <Icon name="library-outline" size={24} color={accentText} />
    </Chip>
  );
}

type ChipProps = { name: string; text?: string; onPress: () => void; children: ReactNode };

/**
 * The name serves twice: as the label of the whole tile and as its text, cut after two lines.
 */
function Chip({ name, text, onPress, children }: ChipProps) {
  const { cardBackground, border } = usePalette();
  return (
    <Tap label={name} onPress={onPress} style={[styles.chip, { backgroundColor: cardBackground }]}>
      <View style={[styles.picture, { borderColor: border }]}>{children}</View>
      <ThemedText numberOfLines={2} style={styles.name}>
        {name}
      </ThemedText>
      {text ? <ThemedText type="hint">{text}</ThemedText> : null}
    </Tap>
  );
}

/**
 * With a width of 112 and 10 of padding, 92 by 56 remain for the picture, whose hidden overflow
 * clips a cover to the round corners.
 */
const styles = StyleSheet.create({
  chip: { width: 112, gap: 6, borderRadius: 14, padding: 10 },
  picture: {
    height: 56,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    borderWidth: StyleSheet.hairlineWidth,
  },
  cover: { width: '100%', height: '100%' },
  letter: { fontSize: 22, lineHeight: 30, fontWeight: '700' },
  name: { fontSize: 13, lineHeight: 18, fontWeight: '600' },
});

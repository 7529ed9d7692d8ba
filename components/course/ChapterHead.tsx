import { StyleSheet, View } from 'react-native';
import { Icon, Tap, ThemedText } from '@/components/ui';
import { type ChapterGroup, chapterProgress } from '@/lib/courses/chapters';
import { usePalette } from '@/lib/theme/use-theme';
import { EditButton } from './EditButton';

type Props = {
  chapter: ChapterGroup;
  isOpen: boolean;
  isPreview: boolean;
  /** In the course that leads newcomers, a chapter shows how little is left. */
  isGuide: boolean;
  isEditing: boolean;
  onPress: () => void;
  /** Where the learner may change it. */
  onEdit?: () => void;
};

/** The title of a chapter, which opens and closes it. */
export function ChapterHead({ chapter, isOpen, isPreview, isGuide, isEditing, onPress, onEdit }: Props) {
  const { mutedIcon, border, accentText } = usePalette();
  const { chapters, lessons, percent, begun } = chapterProgress(chapter);
  const showsBar = isGuide && chapter.lessons.length > 0;
  const words = showsBar
    ? `本节进度 ${percent}% · 已完成 ${lessons} 节${begun ? ` · 进行中 ${begun}` : ''}`
    : `已学 ${chapters} 章节 · 已学 ${lessons} 小节`;
  return (
    <View style={styles.row}>
      <Tap
        aria-expanded={isOpen}
        onPress={onPress}
        onLongPress={onEdit}
        delayLongPress={400}
        style={styles.head}
      >
        <ThemedText type="heading" numberOfLines={1}>
          {chapter.title}
        </ThemedText>
        {isPreview ? null : (
          <ThemedText type="hint" style={styles.counts}>
            {words}
          </ThemedText>
        )}
        {showsBar && !isPreview ? (
          <View style={[styles.bar, { backgroundColor: border }]}>
            <View
              style={[styles.filled, { width: `${Math.max(2, percent)}%`, backgroundColor: accentText }]}
            />
          </View>
        ) : null}
      </Tap>
      {isEditing && onEdit ? <EditButton onPress={onEdit} /> : null}
      <Tap aria-hidden tabIndex={-1} onPress={onPress} style={styles.end}>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  head: {
    flex: 1,
    minHeight: 56,
    justifyContent: 'center',
    gap: 4,
    paddingLeft: 14,
    paddingVertical: 10,
  },
  end: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  counts: { fontSize: 12, lineHeight: 17 },
  bar: { height: 3, borderRadius: 2, overflow: 'hidden' },
  filled: { height: 3, borderRadius: 2, opacity: 0.6 },
});

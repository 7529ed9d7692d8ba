import { StyleSheet } from 'react-native';
import { ChapterProgress, useChapterColors } from '@/components/study/ChapterProgress';
import { Icon, Tap } from '@/components/ui';
import type { FlashcardGroup } from '@/lib/api/study-items';
import type { FlashcardGroupProgress } from '@/lib/api/study-records';

type Props = {
  group: FlashcardGroup;
  place: number;
  /** Absent where no card of it was answered yet. */
  progress?: FlashcardGroupProgress;
  onPress: () => void;
};

/** A chapter of a deck, and how well the learner knows it. */
export function ChapterRow({ group: { title, card_count }, place, progress, onPress }: Props) {
  const { fill, color } = useChapterColors(place);
  const { mastered_count = 0, studied_count = 0 } = progress ?? {};
  const note = `已掌握 ${mastered_count} · 已学习 ${studied_count} · 共 ${card_count} 张`;
  return (
    <Tap label={`${title}，${note}`} onPress={onPress} style={[styles.row, { backgroundColor: fill }]}>
      <ChapterProgress
        title={title}
        count={`${mastered_count}/${card_count} 张`}
        share={card_count && mastered_count / card_count}
        note={note}
      />
      <Icon name="chevron-forward" size={20} color={color} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, borderRadius: 16, padding: 16 },
});

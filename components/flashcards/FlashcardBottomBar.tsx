import { StyleSheet, View } from 'react-native';
import { BottomBar, Pill, StarPill } from '@/components/study/BottomBar';
import { Icon, Tap } from '@/components/ui';
import type { FlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { useStudyLook } from '@/lib/study/look';
import { useTint } from '@/lib/theme/use-theme';

type Props = { study: FlashcardStudy; onOpenAnswerSheet: () => void };

/** Star, one card back or on, the other side, and the answer sheet. */
export function FlashcardBottomBar({ study, onOpenAnswerSheet }: Props) {
  const { cards, currentIndex, currentCard, favoriteMap, favoriteBusy, isFlipped, studyMode, goTo } = study;
  return (
    <BottomBar gap={4}>
      <StarPill
        starred={currentCard !== undefined && favoriteMap.has(currentCard.id)}
        busy={favoriteBusy}
        onPress={study.toggleFavorite}
      />
      <Pill title="上一张" disabled={currentIndex <= 0} onPress={() => goTo(currentIndex - 1)} />
      {studyMode === 'memorize' ? (
        <View style={styles.round} />
      ) : (
        <FlipButton isFlipped={isFlipped} onPress={study.flip} />
      )}
      <Pill
        title="下一张"
        disabled={currentIndex >= cards.length - 1}
        onPress={() => goTo(currentIndex + 1)}
      />
      <Pill title="答题卡" icon="grid-outline" width={72} onPress={onOpenAnswerSheet} />
    </BottomBar>
  );
}

function FlipButton({ isFlipped, onPress }: { isFlipped: boolean; onPress: () => void }) {
  const { cardColor, borderColor, textColor } = useStudyLook();
  const flipped = useTint({ color: '#7c3aed', fill: '#ede9fe' });
  return (
    <Tap
      label="翻面"
      onPress={onPress}
      style={[
        styles.round,
        styles.flip,
        { borderColor, backgroundColor: isFlipped ? flipped.fill : cardColor },
      ]}
    >
      <Icon name="refresh-outline" size={18} color={isFlipped ? flipped.color : textColor} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  round: { width: 40, height: 40 },
  flip: { borderWidth: 1, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
});

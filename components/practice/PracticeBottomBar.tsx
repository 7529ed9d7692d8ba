import { StyleSheet } from 'react-native';
import { BottomBar, Pill, StarPill } from '@/components/study/BottomBar';
import { Settled } from '@/components/ui';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

type Props = { practice: QuestionPractice; onSubmit: () => void; onOpenAnswerSheet: () => void };

/** Star, one question back or on, and the answer sheet. On the last question "on" hands the round in. */
export function PracticeBottomBar({ practice, onSubmit, onOpenAnswerSheet }: Props) {
  const { places, currentIndex, goTo } = practice;
  const at = places.indexOf(currentIndex);
  const [before, next] = [places[at - 1], places[at + 1]];
  return (
    <BottomBar>
      <StarPill
        starred={practice.currentItemFavorited ?? false}
        busy={practice.favoriteBusy}
        onPress={practice.onToggleFavorite}
      />
      <Settled shows={currentIndex} style={styles.steps}>
        <Pill
          title="上一题"
          disabled={before === undefined}
          onPress={() => before !== undefined && goTo(before)}
        />
        {next === undefined ? (
          <Pill
            title={practice.explainReviewMode ? '结算' : '提交'}
            disabled={!practice.isDone}
            onPress={onSubmit}
          />
        ) : (
          <Pill title="下一题" onPress={() => goTo(next)} />
        )}
      </Settled>
      <Pill title="答题卡" icon="grid-outline" width={82} onPress={onOpenAnswerSheet} />
    </BottomBar>
  );
}

const styles = StyleSheet.create({ steps: { flex: 1, flexDirection: 'row', gap: 8 } });

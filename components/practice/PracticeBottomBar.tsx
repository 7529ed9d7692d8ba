import { BottomBar, Pill, StarPill } from '@/components/study/BottomBar';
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
      <Pill title="答题卡" icon="grid-outline" width={82} onPress={onOpenAnswerSheet} />
    </BottomBar>
  );
}

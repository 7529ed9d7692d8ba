import { StyleSheet, Text, View } from 'react-native';
import { usePracticeLook } from '@/lib/practice/look';
import { optionState } from '@/lib/practice/option-state';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { isEssayQuestionItem } from '@/lib/practice/questions';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { OptionRow, PracticeCard, QuestionHead } from './QuestionLook';

/** The question beside the current one. */
export function NeighborPreview({ practice, index }: { practice: QuestionPractice; index: number }) {
  const { textColor, accentText, fontScale } = usePracticeLook();
  const item = practice.items[index];
  if (!item) return null;
  const answer = practice.selectedAnswers[index] ?? '';
  const mark = practice.markAt(index);
  const isJudged = mark === 'correct' || mark === 'wrong';
  const written = isEssayQuestionItem(item) && answer.trim();
  return (
    <View style={styles.page}>
      <PracticeCard style={styles.question}>
        <QuestionHead item={item} index={index} practice={practice} />
        <Text
          numberOfLines={6}
          style={{ color: textColor, fontSize: 15 * fontScale, lineHeight: 24 * fontScale }}
        >
          {stripHtmlForPreview(item.question)}
        </Text>
      </PracticeCard>
      {item.options?.map((option) => (
        <OptionRow
          key={option.label}
          option={option}
          state={optionState(item, option.label, answer, isJudged)}
        />
      ))}
      {written ? (
        <PracticeCard style={styles.question}>
          <Text style={{ color: accentText, fontSize: 13 * fontScale }}>我的作答</Text>
          <Text
            numberOfLines={4}
            style={{ color: textColor, fontSize: 15 * fontScale, lineHeight: 22 * fontScale }}
          >
            {answer}
          </Text>
        </PracticeCard>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, paddingHorizontal: 14, paddingTop: 4 },
  question: { gap: 10 },
});

/*
 * Handles a question answered in free text, in two stages chosen by the practice state. While the
 * reference is hidden, normal mode offers an input whose text is stored in that state; once it is
 * shown, the same text appears beside the reference answer, with buttons for the learner to judge
 * it. Nothing is kept in these components, so what was typed survives the change from one stage to
 * the other. In other modes nothing is drawn until the reference is shown.
 */
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { Button, Tap } from '@/components/ui';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { usePracticeLook, VERDICT_COLORS } from '@/lib/practice/look';
import { saysAnswer } from '@/lib/practice/questions';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { QuestionHtml } from './QuestionHtml';
import { PracticeCard } from './QuestionLook';
import { SpeechBreathingWrap } from './SpeechBreathingWrap';

/**
 * Writing needs only the practice state; Reference also needs the item, for its answer.
 */
type Props = { item: QuestionBankItem; practice: QuestionPractice };

/** A question that is answered by typing: first the learner's text, then the reference to hold it against. */
export const EssayArea = ({ item, practice }: Props) =>
  practice.showEssayReference ? (
    <Reference item={item} practice={practice} />
  ) : practice.practiceMode === 'normal' ? (
    <Writing practice={practice} />
  ) : null;

function Writing({ practice }: Pick<Props, 'practice'>) {
  // When time is over the text stays visible but can't be edited or submitted. `hidesAnswer`
  // removes the submit button altogether, as pressing it is what asks for the reference. Text of
  // blanks alone can't be submitted.
  const { selectedLabel, setSelectedLabel, onEssayReveal, timeIsOver, hidesAnswer } = practice;
  // Font size and line height are multiplied by the same scale, so enlarged lines don't overlap:
  // at a scale of 2, 15 on 22 becomes 30 on 44.
  const { textColor, iconColor, borderColor, fontScale } = usePracticeLook();
  return (
    <PracticeCard style={styles.card}>
      <Heading text="我的作答" />
      <TextInput
        multiline
        aria-label="我的作答"
        readOnly={timeIsOver}
        value={selectedLabel}
        onChangeText={setSelectedLabel}
        placeholder="请输入要点或简要作答…"
        placeholderTextColor={`${iconColor}99`}
        style={[
          styles.input,
          { color: textColor, borderColor, fontSize: 15 * fontScale, lineHeight: 22 * fontScale },
        ]}
      />
      {hidesAnswer ? null : (
        <Button title="提交作答" disabled={timeIsOver || !selectedLabel.trim()} onPress={onEssayReveal} />
      )}
    </PracticeCard>
  );
}

function Reference({ item, practice }: Props) {
  const { textColor, iconColor, fontScale } = usePracticeLook();
  const { essayGraded, asksForGrade, isPerhapsRight, isCorrect, onEssaySelfAssess } = practice;
  // Outside normal mode the grading buttons are gone, and the learner's text shows only if it was
  // graded.
  const answering = practice.practiceMode === 'normal';
  // Blanks alone count as nothing written, which leaves out the whole card for the learner's
  // answer.
  const written = practice.selectedLabel.trim();
  // `isPerhapsRight` is tested before `isCorrect`, so an answer that differs from the reference is
  // described as such and not as the learner's own verdict. The note that it matches the reference
  // appears only before grading, while a grade is asked for. In normal mode `isPerhapsRight` also
  // brings a button that sends the same positive assessment as '掌握'.
  return (
    <View style={styles.cards}>
      {practice.reviewSlotUnanswered ? <UnansweredBanner /> : null}
      {written && (essayGraded || answering) ? (
        <PracticeCard style={styles.card}>
          <Heading text="我的作答" />
          <Text selectable style={{ color: textColor, fontSize: 15 * fontScale, lineHeight: 22 * fontScale }}>
            {written}
          </Text>
          {essayGraded ? (
            <Text style={[styles.grade, { color: VERDICT_COLORS[isCorrect ? 'correct' : 'wrong'] }]}>
              {isPerhapsRight ? '与参考答案不一致' : isCorrect ? '已自评：掌握' : '已自评：需加强'}
            </Text>
          ) : asksForGrade && saysAnswer(item, written) ? (
            <Text style={[styles.grade, { color: VERDICT_COLORS.correct }]}>与参考答案一致</Text>
          ) : null}
        </PracticeCard>
      ) : null}
      <SpeechBreathingWrap active={practice.speechHighlight.phase === 'essayAnswer'}>
        <PracticeCard style={styles.card}>
          <Heading text="参考答案" />
          <QuestionHtml html={item.answer || '-'} color={iconColor} fontSize={14} lineHeight={22} />
        </PracticeCard>
      </SpeechBreathingWrap>
      {answering && asksForGrade ? (
        <View style={styles.grades}>
          <Grade title="掌握" color={VERDICT_COLORS.correct} onPress={() => onEssaySelfAssess(true)} />
          <Grade title="未掌握" color={VERDICT_COLORS.wrong} onPress={() => onEssaySelfAssess(false)} />
        </View>
      ) : null}
      {answering && isPerhapsRight ? (
        <View style={styles.grades}>
          <Grade
            title="意思一样，算我答对"
            color={VERDICT_COLORS.correct}
            onPress={() => onEssaySelfAssess(true)}
          />
        </View>
      ) : null}
    </View>
  );
}

/**
 * One colour paints both border and title, so the verdict colours passed in mark the two choices
 * apart.
 */
const Grade = ({ title, color, onPress }: { title: string; color: string; onPress: () => void }) => (
  <Tap onPress={onPress} style={[styles.gradeButton, { borderColor: color }]}>
    <Text style={[styles.gradeTitle, { color }]}>{title}</Text>
  </Tap>
);

function Heading({ text }: { text: string }) {
  const { accentText, fontScale } = usePracticeLook();
  return <Text style={[styles.heading, { color: accentText, fontSize: 13 * fontScale }]}>{text}</Text>;
}

/**
 * Exported so that other question views can show the same notice; it takes no props and reads the
 * text scale itself.
 */
export function UnansweredBanner() {
  const { fontScale } = usePracticeLook();
  return <Text style={[styles.unanswered, { fontSize: 13 * fontScale }]}>未作答（本轮已提交）</Text>;
}

/**
 * `gradeButton` has flex 1, so two buttons share the row equally and a single one fills it.
 * `textAlignVertical` starts the text at the top of the tall input on Android, where it would
 * otherwise sit in the middle.
 */
const styles = StyleSheet.create({
  cards: { gap: 10 },
  card: { gap: 8 },
  heading: { fontWeight: '600' },
  input: { minHeight: 120, borderWidth: 1, borderRadius: 10, padding: 10, textAlignVertical: 'top' },
  grade: { fontSize: 13, fontWeight: '600' },
  grades: { flexDirection: 'row', gap: 10 },
  gradeButton: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 12,
  },
  gradeTitle: { fontSize: 15, fontWeight: '600' },
  unanswered: { color: '#b45309', fontWeight: '600' },
});

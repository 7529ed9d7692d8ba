import { Image, ScrollView, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Button, Icon, Settled } from '@/components/ui';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { usePracticeLook, VERDICT_COLORS } from '@/lib/practice/look';
import { optionState } from '@/lib/practice/option-state';
import { isEssayQuestionItem, isMultipleChoice, normalizeAnswer } from '@/lib/practice/questions';
import type { SpeechHighlight } from '@/lib/practice/read-aloud';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { minutesAndSeconds } from '@/lib/time';
import { EssayArea, UnansweredBanner } from './EssayArea';
import { ListenStrip } from './ListenStrip';
import { QuestionHtml } from './QuestionHtml';
import { OptionRow, PracticeCard, QuestionHead } from './QuestionLook';
import { QuestionTabs } from './QuestionTabs';
import { SpeechBreathingWrap } from './SpeechBreathingWrap';

type Props = { practice: QuestionPractice; onOpenListenSpeechSettings?: () => void };

/** The question being answered, with everything that belongs to it. */
export function PracticeQuestionContent({ practice, onOpenListenSpeechSettings }: Props) {
  const { currentItem: item, currentIndex, practiceMode, speechHighlight } = practice;
  if (!item) return null;
  return (
    <ScrollView
      // Each question starts at its top, with its note closed.
      key={item.id}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={leavesSwipes}
      contentContainerStyle={styles.page}
    >
      {practiceMode === 'listen' ? (
        <ListenStrip practice={practice} onOpenSettings={onOpenListenSpeechSettings} />
      ) : null}
      <PracticeCard style={styles.question}>
        <QuestionHead item={item} index={currentIndex} practice={practice}>
          <Clock {...practice} />
        </QuestionHead>
        <SpeechBreathingWrap active={speechHighlight.phase === 'stem'}>
          <Stem item={item} />
        </SpeechBreathingWrap>
      </PracticeCard>
      {/* A second press on the last answer comes when the next question may stand there. */}
      <Settled style={null}>
        <AnswerBlock item={item} practice={practice} />
      </Settled>
      <QuestionTabs item={item} practice={practice} />
    </ScrollView>
  );
}

/** What is left of an exam, or how long the round has taken so far. */
function Clock({ elapsedSec, examRemainSec }: Pick<QuestionPractice, 'elapsedSec' | 'examRemainSec'>) {
  const { iconColor } = usePracticeLook();
  const time = minutesAndSeconds(examRemainSec ?? elapsedSec).join(':');
  const text = `${examRemainSec === null ? '用时' : '剩余'} ${time}`;
  return (
    <View aria-label={text} style={styles.clock}>
      <Icon name="time-outline" size={14} color={iconColor} />
      <Text style={[styles.time, { color: iconColor }]}>{text}</Text>
    </View>
  );
}

function Stem({ item: { question, question_image_url } }: { item: QuestionBankItem }) {
  const { pictureLook } = usePracticeLook();
  return (
    <View style={styles.stem}>
      <QuestionHtml html={question} />
      {question_image_url ? (
        <Image
          source={{ uri: question_image_url }}
          resizeMode="contain"
          aria-label="题干配图"
          style={[styles.stemPicture, pictureLook]}
        />
      ) : null}
    </View>
  );
}

type BlockProps = { item: QuestionBankItem; practice: QuestionPractice };

function AnswerBlock({ item, practice }: BlockProps) {
  const { iconColor, fontScale } = usePracticeLook();
  if (isEssayQuestionItem(item)) return <EssayArea item={item} practice={practice} />;
  if (item.options?.length) return <Options item={item} practice={practice} />;
  return (
    <PracticeCard style={styles.answer}>
      <Text style={{ color: iconColor, fontSize: 13 * fontScale }}>
        该题暂无选项{practice.hidesAnswer ? '' : `，答案：${item.answer ? '' : '-'}`}
      </Text>
      {practice.hidesAnswer ? null : (
        <QuestionHtml html={item.answer} color={iconColor} fontSize={14} lineHeight={22} />
      )}
    </PracticeCard>
  );
}

function Options({ item, practice }: BlockProps) {
  const { selectedLabel, showAnswer, practiceMode, explainReviewMode, reviewSlotUnanswered, timeIsOver } =
    practice;
  const { speechHighlight, hidesAnswer, onSelectOption, onSubmitMultiChoice } = practice;
  const locked = timeIsOver || explainReviewMode || (showAnswer && practiceMode === 'normal');
  const many = isMultipleChoice(item);
  const options = (item.options ?? []).map((option) => ({
    option,
    state: optionState(item, option.label, selectedLabel, showAnswer),
  }));
  const picked = options.filter(({ state }) => state.picked);
  const right = options.filter(({ state }) => state.verdict === 'correct');
  // All that was picked is right, and nothing else tells what is wrong with it.
  const isIncomplete =
    many && picked.length > 0 && picked.length < right.length && picked.every((one) => right.includes(one));
  return (
    <View role={many ? 'group' : 'radiogroup'} style={styles.options}>
      {reviewSlotUnanswered ? <UnansweredBanner /> : null}
      {options.map(({ option, state }) => (
        <SpeechBreathingWrap key={option.label} active={isRead(option.label, speechHighlight)}>
          <OptionRow
            option={option}
            state={state}
            many={many}
            disabled={locked}
            onPress={() => onSelectOption(normalizeAnswer(option.label))}
          />
        </SpeechBreathingWrap>
      ))}
      {isIncomplete ? (
        <Text role="status" style={{ color: VERDICT_COLORS.wrong }}>
          漏选了正确选项，这道题答错了
        </Text>
      ) : null}
      {many && !hidesAnswer && !showAnswer && !locked ? (
        <Button title="确认提交多选" disabled={!selectedLabel.trim()} onPress={onSubmitMultiChoice} />
      ) : null}
    </View>
  );
}

const isRead = (label: string, { phase, optionLabel }: SpeechHighlight) =>
  phase === 'options' || (phase === 'correctOption' && normalizeAnswer(label) === optionLabel);

/** Without this a browser takes a sideways drag for its own way back. */
const leavesSwipes = { touchAction: 'pan-y' } as ViewStyle;

const styles = StyleSheet.create({
  page: { gap: 10, paddingHorizontal: 14, paddingTop: 4, paddingBottom: 24 },
  question: { gap: 10 },
  clock: { flexDirection: 'row', alignItems: 'center', gap: 4, marginLeft: 'auto' },
  time: { fontSize: 13, fontVariant: ['tabular-nums'] },
  stem: { gap: 10 },
  stemPicture: { width: '100%', height: 220, borderRadius: 6 },
  answer: { gap: 6 },
  options: { gap: 10 },
});

/*
 * Shows the question behind an AI conversation as a card that folds. Folded, it gives a one-line
 * summary; opened, it adds Question and, if the payload allows answers, Solution. All three
 * components read the same payload, and the only state is whether the card is open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Icon, Tap, ThemedText } from '@/components/ui';
import { VERDICT_COLORS } from '@/lib/practice/look';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { isEssayQuestionItem } from '@/lib/practice/questions';
import type { BankQuestionQaPayload } from '@/lib/question-bank/qa-payload';
import { clip } from '@/lib/text';
import { usePalette } from '@/lib/theme/use-theme';
import { QuestionPicture, QuestionWords } from './QuestionWords';

type Props = { payload: BankQuestionQaPayload };

/** The question that the AI is asked about, folded until the learner wants to read it again. */
export function AskedQuestion({ payload }: Props) {
  const { mutedIcon } = usePalette();
  const [isOpen, setOpen] = useState(false);
  // showAnswer guards both the mention of an answer in the summary and the Solution itself, so the
  // two must keep using the same flag.
  const { item, showAnswer } = payload;
  // Pieces that are missing or false are dropped before joining, so no stray separator appears.
  // With category 代数, an allowed answer and no explanation, the summary reads 代数, the clipped
  // question and 含答案, parted by dots.
  const beginning = [
    item.category_label,
    clip(stripHtmlForPreview(item.question), 80, '…'),
    showAnswer && (item.explanation?.trim() ? '含答案与解析' : '含答案'),
  ];
  return (
    <View style={styles.section}>
      <Card>
        <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
          <View style={styles.words}>
            <ThemedText type="heading">题目与解析</ThemedText>
            {isOpen ? null : (
              <ThemedText type="hint" numberOfLines={2}>
                {beginning.filter(Boolean).join(' · ')}
              </ThemedText>
            )}
          </View>
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={20} color={mutedIcon} />
        </Tap>
      </Card>
      {isOpen ? <Question payload={payload} /> : null}
      {isOpen && showAnswer ? <Solution payload={payload} /> : null}
    </View>
  );
}

/**
 * Draws the question without any hint of the answer. Options may be missing altogether, and their
 * labels serve as React keys, so they must be unique within a question.
 */
function Question({ payload: { item } }: Props) {
  return (
    <>
      <ThemedText type="label">原题</ThemedText>
      <Card style={styles.card}>
        {item.category_label ? <ThemedText type="hint">{item.category_label}</ThemedText> : null}
        <QuestionWords html={item.question} picture={item.question_image_url} none="（无题干）" />
        {item.options?.map(({ label, text, image_url }) => (
          <View key={label} style={styles.option}>
            <ThemedText selectable style={styles.text}>
              {label}. {text?.trim()}
            </ThemedText>
            <QuestionPicture uri={image_url} label={`选项 ${label} 配图`} height={160} />
          </View>
        ))}
      </Card>
    </>
  );
}

/**
 * Draws the reference answer, the learner's choice if there was one, and the explanation. The
 * standard option is left out for essay questions, even when the payload carries one.
 */
function Solution({ payload: { item, selectedLabel, correctAnswer, isCorrect } }: Props) {
  // There are three cases, not two: an undefined isCorrect means no verdict is known and adds no
  // words, while false adds （错误）. A plain truth test would merge them.
  const verdict = isCorrect === undefined ? '' : isCorrect ? '（正确）' : '（错误）';
  return (
    <>
      <ThemedText type="label">参考答案与解析</ThemedText>
      <Card style={styles.card}>
        <ThemedText type="hint">参考答案</ThemedText>
        <QuestionWords html={item.answer} none="—" />
        {selectedLabel ? (
          <ThemedText style={[styles.text, { color: VERDICT_COLORS[isCorrect ? 'correct' : 'wrong'] }]}>
            我选的：{selectedLabel}
            {verdict}
          </ThemedText>
        ) : null}
        {correctAnswer && !isEssayQuestionItem(item) ? (
          <ThemedText style={styles.text}>标准选项：{correctAnswer}</ThemedText>
        ) : null}
        <ThemedText type="hint">解析</ThemedText>
        <QuestionWords html={item.explanation} none="（无）" />
      </Card>
    </>
  );
}

const styles = StyleSheet.create({
  section: { gap: 10 },
  head: { minHeight: 48, padding: 14, flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, gap: 4 },
  card: { padding: 14, gap: 8 },
  text: { fontSize: 15, lineHeight: 23 },
  option: { gap: 8 },
});

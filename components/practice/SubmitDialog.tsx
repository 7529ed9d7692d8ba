/*
 * Asks for confirmation before a round is submitted, showing how much of it is answered.
 * SubmitDialog works out the open and unjudged counts from the practice, and useBusy wraps the
 * submission so that the confirm button is disabled while it runs. When the practice hides
 * answers, the right and wrong figures are left out and the wording changes to match.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button, CenterCard, Icon } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import { isEssayQuestionItem } from '@/lib/practice/questions';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { useBusy } from '@/lib/use-busy';

type Props = {
  visible: boolean;
  /**
   * Reaches the card through the spread of the remaining props and also serves the button for
   * going back.
   */
  onClose: () => void;
  practice: QuestionPractice;
  onSubmit: () => Promise<unknown>;
};

/** The last look before a round is handed in. */
export function SubmitDialog({ practice, onSubmit, ...dialog }: Props) {
  const { textColor, iconColor, cardColor, themePrimary } = usePracticeLook();
  const { busy, run } = useBusy(onSubmit);
  // These counts feed the sums below: 12 answered with 7 correct and 3 wrong leaves 2 without a
  // verdict, which the dialog mentions separately.
  const { items, places, markAt, answeredCount, correctCount, wrongCount } = practice;
  // With 20 places and 17 answered this is 3. The floor of 0 keeps a negative number out of the
  // warning, and 0 hides it.
  const open = Math.max(0, places.length - answeredCount);
  // What is ticked or typed gets its verdict at the end.
  const unjudged = practice.hidesAnswer ? 0 : answeredCount - correctCount - wrongCount;
  // True once a single essay question is answered but has no verdict. A place serves as the index
  // into items here. The result only adds the words on self-assessment, and only where the
  // unjudged line is shown at all.
  const isTyped = places.some((place) => markAt(place) === 'answered' && isEssayQuestionItem(items[place]));
  // The two digits joined to themePrimary are a hex alpha, 16 being 22/255 or about 9%. This works
  // only while the theme colour is written as # with six digits.
  return (
    <CenterCard {...dialog} label="提交本小节" color={cardColor} veil="rgba(15, 23, 42, 0.52)">
      <View style={[styles.mark, { backgroundColor: `${themePrimary}16` }]}>
        <Icon name="checkmark-done-circle-outline" size={34} color={themePrimary} />
      </View>
      <Text role="heading" style={[styles.title, { color: textColor }]}>
        提交本小节
      </Text>
      {open ? (
        <Text style={[styles.warning, { backgroundColor: `${themePrimary}12` }]}>
          尚有 {open} 题未作答，总结将按全部题目统计。
        </Text>
      ) : null}
      <Text style={[styles.text, { color: iconColor }]}>
        {practice.hidesAnswer
          ? '提交后统一展示对错。你也可以先返回，继续检查作答。'
          : '提交后将进入本小节总结页。你也可以先返回，继续检查最后一题的答案、解析和笔记。'}
      </Text>
      <View style={styles.row}>
        <Figure value={`${answeredCount}/${places.length}`} label="已作答" color={textColor} />
        {practice.hidesAnswer ? null : (
          <>
            <Figure value={correctCount} label="正确" color="#10b981" />
            <Figure value={wrongCount} label="错误" color="#ef4444" />
          </>
        )}
      </View>
      {unjudged ? (
        <Text style={[styles.text, styles.centred, { color: iconColor }]}>
          另有 {unjudged} 题已作答，提交后判对错{isTyped ? '，判不出的由你自评' : ''}
        </Text>
      ) : null}
      <View style={styles.row}>
        <Button kind="soft" title="返回检查" onPress={dialog.onClose} style={styles.button} />
        <Button title={busy ? '提交中…' : '确认提交'} disabled={busy} onPress={run} style={styles.button} />
      </View>
    </CenterCard>
  );
}

type FigureProps = { value: string | number; label: string; color: string };

/**
 * The label and value are joined for screen readers, so that "已作答 12/20" makes sense without the
 * layout.
 */
function Figure({ value, label, color }: FigureProps) {
  const { iconColor } = usePracticeLook();
  return (
    <View aria-label={`${label} ${value}`} style={styles.figure}>
      <Text style={[styles.value, { color }]}>{value}</Text>
      <Text style={[styles.label, { color: iconColor }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  mark: {
    alignSelf: 'center',
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { fontSize: 18, fontWeight: '700', textAlign: 'center' },
  warning: { borderRadius: 10, padding: 10, color: '#d97706', fontSize: 13, textAlign: 'center' },
  text: { fontSize: 13, lineHeight: 20, textAlign: 'center' },
  centred: { textAlign: 'center' },
  row: { flexDirection: 'row', gap: 10 },
  figure: { flex: 1, alignItems: 'center', gap: 2 },
  value: { fontSize: 20, fontWeight: '700' },
  label: { fontSize: 12 },
  button: { flex: 1 },
});

/*
 * Shows a title with either the size of the bank or the place where the learner stopped, next to a
 * button that opens practice. Whether a live round was passed in decides the text, the button's
 * title and the parameters of the path.
 */
import { StyleSheet, View } from 'react-native';
import { Button, ThemedText } from '@/components/ui';
import type { PracticeSession } from '@/lib/api/practice-sessions';
import type { QuestionBank } from '@/lib/api/question-banks';
import { openPath } from '@/lib/navigation';

type Props = {
  title: string;
  bank: QuestionBank;
  /** The round that the learner is in the middle of. */
  live?: PracticeSession;
};

/** Heads the questions of a bank, and begins with them or goes on where the learner stopped. */
export function PracticeBar({ title, bank, live }: Props) {
  // Without a live round all four are undefined. The index counts from 0, so index 4 of 20 reads
  // 5/20; a total that is missing or 0 reads as a question mark.
  const { group_id, last_question_id, last_question_index, total_count } = live ?? {};
  const start = () =>
    openPath('/question-bank/practice', {
      id: String(bank.id),
      groupId: group_id?.toString(),
      itemId: last_question_id?.toString(),
    });
  return (
    <View style={styles.bar}>
      <View style={styles.words}>
        <ThemedText type="heading">{title}</ThemedText>
        <ThemedText type="hint">
          {live
            ? `上次刷到 ${(last_question_index ?? 0) + 1}/${total_count || '?'}`
            : `共 ${bank.question_count ?? 0} 道题`}
        </ThemedText>
      </View>
      <Button small icon="play" title={live ? '继续刷题' : '开始练习'} onPress={start} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 20 },
  words: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', gap: 8 },
});

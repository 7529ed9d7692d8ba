/*
 * Sets up a mock exam from rows of question types and starts it. Counts and scores are edited per
 * row; the totals, the time and the pass mark are derived from them on each render, unless the
 * learner has set the last two. Starting sends the effective values to be made into a paper, then
 * replaces this screen with the practice page for that paper.
 */
import { router, useNavigation } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, ListRow, NumberField, Screen, ThemedText, Toggle } from '@/components/ui';
import { generateMockQuestionPaper } from '@/lib/api/test-papers';
import { backTo, bankAt } from '@/lib/navigation';
import { choose } from '@/lib/platform/dialog';
import { questionPoints } from '@/lib/practice/questions';
import {
  EXAM_MINUTES,
  type MockTypeRow,
  minutesFor,
  passMarkOf,
  pointsOf,
} from '@/lib/question-bank/mock-exam';
import { useBusy } from '@/lib/use-busy';
import { useForm } from '@/lib/use-unsaved';

/**
 * The rows in first are the starting point of the form; their keys must be unique, because edits
 * find a row by key.
 */
type Props = { bankId: number; first: MockTypeRow[] };
type Exam = {
  rows: MockTypeRow[];
  /** Both follow the questions until the learner has chosen. */
  minutes: number | null;
  /**
   * Null means not chosen, which is different from 0: a pass mark of 0 is a choice and is kept.
   */
  passMark: number | null;
  showsAnswers: boolean;
};

/** How many questions of each type an exam has, what they count, and how long it lasts. */
export function MockExamForm({ bankId, first }: Props) {
  const navigation = useNavigation();
  const { form, put } = useForm<Exam>('mock exam', {
    rows: first,
    minutes: null,
    passMark: null,
    showsAnswers: false,
  });
  const { rows, showsAnswers } = form;
  const count = rows.reduce((sum, row) => sum + row.count, 0);
  const points = pointsOf(rows);
  // As long as nothing is picked, each edit of a count works the time out again. Once the learner
  // picks 90, it stays 90 however the rows change.
  const minutes = form.minutes ?? minutesFor(count);
  // The operator matters here: with || a typed 0 would turn back into the derived mark.
  const passMark = form.passMark ?? passMarkOf(points);
  // Copies the one row that matches and reuses the others, so the rows held by the form, and those
  // passed in as first, are not altered in place.
  const change = (key: string, changes: Partial<MockTypeRow>) =>
    put({ rows: rows.map((row) => (row.key === key ? { ...row, ...changes } : row)) });

  // Offers the fixed times and a cancel entry whose value is null.
  async function askForTime() {
    const choices = EXAM_MINUTES.map((value) => ({ label: `${value} 分钟`, value }));
    const picked = await choose<number | null>({
      title: '考试时间',
      choices: [...choices, { label: '取消', value: null, cancel: true }],
    });
    // A cancel changes nothing, so a time that still follows the questions goes on following them.
    if (picked) put({ minutes: picked });
  }
  const { busy, run } = useBusy(
    async () => {
      // Types with a count of 0 are left out of the request: with 10 of one type and 0 of another,
      // only the first is sent.
      const asked = rows.filter((row) => row.count);
      // Only scores that differ from the type's usual points are sent. If a type usually counts 2
      // and the learner typed 3, the request holds that type with 3; if no score differs, the
      // field is undefined.
      const rescored = asked.filter((row) => row.score !== questionPoints(row.key));
      const paper = await generateMockQuestionPaper.orThrow({
        bank_id: bankId,
        question_type_counts: Object.fromEntries(asked.map((row) => [row.key, row.count])),
        question_type_scores: rescored.length
          ? Object.fromEntries(rescored.map((row) => [row.key, row.score]))
          : undefined,
        duration_minutes: minutes,
        pass_score: passMark,
        show_answer_inline: showsAnswers,
      });
      // A reply without an id gives nothing to open. Throwing puts it on the same path in useBusy
      // as a failed request.
      if (!paper.test_paper_id) throw new Error('The server has drawn no paper.');
      // Whoever has left this screen in the meantime is not pulled into the exam.
      if (!navigation.isFocused()) return;
      // Route parameters travel as text, hence the conversions of both ids.
      const params = { id: String(bankId), filter: 'exam', paperId: String(paper.test_paper_id) };
      router.replace({ pathname: '/question-bank/practice', params });
    },
    { failed: '组卷失败', otherwise: '请稍后再试' },
  );
  // The start button is disabled at a total of 0, so it cannot ask for an exam without questions.
  // A row's count is capped by the smaller of 200 and what the bank has: 35 available allows 35,
  // and 500 available allows 200.
  return (
    <Screen
      title="模拟考试"
      onBack={backTo(bankAt(bankId))}
      foot={<Button title="开始考试" busy={busy} disabled={!count} onPress={run} />}
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
        <Card style={styles.card}>
          <View style={styles.row}>
            <ThemedText style={[styles.type, styles.heading]}>题型（题数）</ThemedText>
            <ThemedText style={[styles.field, styles.heading]}>题数</ThemedText>
            <ThemedText style={[styles.field, styles.heading]}>分值</ThemedText>
          </View>
          {rows.map(({ key, label, available, count, score }) => (
            <View key={key} style={styles.row}>
              <ThemedText style={styles.type}>
                {label}
                <ThemedText type="hint">（{available}道）</ThemedText>
              </ThemedText>
              <View style={styles.field}>
                <NumberField
                  bare
                  label={`${label}题数`}
                  least={0}
                  most={Math.min(200, available)}
                  value={count}
                  onChange={(count) => change(key, { count })}
                />
              </View>
              <View style={styles.field}>
                <NumberField
                  bare
                  decimal
                  label={`${label}分值`}
                  least={0}
                  most={100}
                  value={score}
                  onChange={(score) => change(key, { score })}
                />
              </View>
            </View>
          ))}
          <View style={styles.row}>
            <ThemedText style={styles.type}>总题 {count} 道</ThemedText>
            <ThemedText>总分 {points.toFixed(2)} 分</ThemedText>
          </View>
        </Card>
        <Card>
          <ListRow title="考试时间" right={<ThemedText>{minutes}分钟</ThemedText>} onPress={askForTime} />
          <ListRow
            title="及格分数"
            divided
            right={
              <View style={styles.mark}>
                <NumberField
                  bare
                  decimal
                  label="及格分数"
                  least={0}
                  value={passMark}
                  onChange={(passMark) => put({ passMark })}
                />
              </View>
            }
          />
          <ListRow
            title="答题后，显示答案"
            divided
            right={
              <Toggle
                label="答题后，显示答案"
                value={showsAnswers}
                onChange={(showsAnswers) => put({ showsAnswers })}
              />
            }
          />
        </Card>
        <ThemedText type="hint">
          说明：{'\n'}1. 题数与分值可按需调整；总分将随分值自动计算。{'\n'}2.
          答题后不显示答案：交卷时统一展示对错。{'\n'}3. 开考后一直计时，中途离开也不停表。
        </ThemedText>
      </ScrollView>
    </Screen>
  );
}

/**
 * The header and the rows share the fixed field width, which keeps the columns in line while the
 * type takes the rest. Heading is listed after type where both apply, so its size of 13 wins over
 * 15.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  card: { gap: 12, padding: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  type: { flex: 1, fontSize: 15 },
  heading: { fontSize: 13, fontWeight: '700' },
  field: { width: 66 },
  mark: { width: 90 },
});

/*
 * Shows one paper with its questions and the actions on it: sit it, see the result, download, draw
 * again or delete. The paper belongs to the parent, and both drawing again and starting an exam
 * report a new version through onChanged. Its flags decide what can be seen: while an exam is
 * under way, the answers are hidden and the button offers to go on with it.
 */
import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { QuestionWords } from '@/components/question-bank/QuestionWords';
import { Button, Card, IconButton, Screen, ThemedText } from '@/components/ui';
import { regenerateTestPaper, type TestPaper, type TestPaperItem } from '@/lib/api/test-papers';
import { backTo, bankAt, HOME, leaveFor, openPath } from '@/lib/navigation';
import { alert, confirm } from '@/lib/platform/dialog';
import { answerInWords, shortTypeLabel } from '@/lib/practice/questions';
import { paperFacts, useDeletePaper } from '@/lib/question-bank/papers';
import { useBusy } from '@/lib/use-busy';
import { PaperDownloadSheet } from './PaperDownloadSheet';

/**
 * Unlike a form's changes, onChanged takes a whole paper, so a caller here must spread the old
 * one.
 */
type Props = { paper: TestPaper; onChanged: (paper: TestPaper) => void };

/** A paper with its questions, to sit, to print, or to draw anew. */
export function PaperPage({ paper, onChanged }: Props) {
  const navigation = useNavigation();
  const [isDownloading, setDownloading] = useState(false);
  // Without items the list is empty rather than undefined, which the length check in open relies
  // on.
  const { id: paper_id, title, description, compose_mode, is_being_taken, has_result, items = [] } = paper;
  // Only a paper made by rules can be drawn again; one picked by hand gets no such button.
  const isDrawn = compose_mode === 'rules';
  // Kept apart from the question that precedes it, so the button reads as busy only while the
  // request runs and not while the dialog is open.
  const drawing = useBusy(async () => onChanged(await regenerateTestPaper({ paper_id })), {
    failed: '重抽失败',
    otherwise: '请稍后再试',
  });
  const asking = useBusy(async () => {
    // An exam under way outranks an old result: with both flags set, the warning speaks of the
    // exam that would end. With a result alone, it says that the questions are replaced and that
    // the score is no longer shown.
    const warning = is_being_taken
      ? '模考还没交卷，重新抽题会结束它'
      : `原题目将被替换${has_result ? '，上次的成绩也不再显示' : ''}`;
    // Waiting for the drawing keeps asking busy until it is done. A refusal ends here without a
    // request.
    if (await confirm('重新抽题', `${warning}，确定继续？`)) await drawing.run();
  });
  // Takes the paper's own bank, else the first of its list. It can still be undefined, which is
  // why open checks it and leaving falls back to HOME.
  const bank = paper.bank_id || paper.bank_ids?.[0];
  // Leaves only if this page is still in front; otherwise the learner has moved on and is not sent
  // elsewhere.
  const removing = useDeletePaper(paper, () => {
    if (navigation.isFocused()) leaveFor(bankAt(bank) ?? HOME);
  });
  // Leads to the practice page for an exam or its result. The checks come before onChanged, so a
  // paper that cannot be opened is not marked as being taken.
  function open(wanted: 'exam' | 'anew' | 'result') {
    if (!bank) return alert('提示', '该试卷未关联题库，无法在线模考');
    if (!items.length) return alert('提示', '试卷暂无题目');
    // Whoever comes back from it finds no answers here; how far they got comes after them.
    if (wanted !== 'result') onChanged({ ...paper, is_being_taken: true });
    // "exam" and "result" open with the same parameters; only "anew" adds one. The practice page
    // is therefore not told by this route which of those two was wanted.
    const exam = { id: String(bank), filter: 'exam', paperId: String(paper_id) };
    openPath('/question-bank/practice', wanted === 'anew' ? { ...exam, anew: '1' } : exam);
  }
  // A result is offered only when no exam is under way, so after starting anew the buttons for the
  // old result give way to the one that continues.
  return (
    <Screen
      title={title}
      onBack={backTo(bankAt(bank))}
      right={<IconButton icon="download-outline" label="下载" onPress={() => setDownloading(true)} />}
    >
      <FlatList
        data={items}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={styles.list}
        renderItem={({ item, index }) => (
          <PaperQuestion item={item} place={index + 1} hidesAnswer={is_being_taken} />
        )}
        ListHeaderComponent={
          <>
            <Card style={styles.card}>
              <ThemedText style={styles.title}>{title}</ThemedText>
              {description ? <ThemedText type="hint">{description}</ThemedText> : null}
              <ThemedText type="hint">
                {paperFacts(paper, `总分 ${paper.total_score}`)} · {isDrawn ? '规则组卷' : '手动选题'}
              </ThemedText>
              <View style={styles.buttons}>
                {has_result && !is_being_taken ? (
                  <>
                    <Button small icon="ribbon-outline" title="查看成绩" onPress={() => open('result')} />
                    <Button small icon="timer-outline" title="再考一次" onPress={() => open('anew')} />
                  </>
                ) : (
                  <Button
                    small
                    icon="timer-outline"
                    title={is_being_taken ? '继续模考' : '开始模考'}
                    onPress={() => open('exam')}
                  />
                )}
                <Button small icon="download-outline" title="下载试卷" onPress={() => setDownloading(true)} />
                {isDrawn ? (
                  <Button
                    small
                    kind="soft"
                    icon="refresh-outline"
                    title={drawing.busy ? '重抽中…' : '重新抽题'}
                    busy={drawing.busy}
                    onPress={asking.run}
                  />
                ) : null}
                <Button
                  small
                  kind="danger"
                  icon="trash-outline"
                  title="删除"
                  busy={removing.busy}
                  onPress={removing.run}
                />
              </View>
            </Card>
            <ThemedText type="heading" style={styles.heading}>
              题目列表
            </ThemedText>
            {is_being_taken ? (
              <ThemedText type="hint" style={styles.notice}>
                模考进行中，交卷后显示答案
              </ThemedText>
            ) : null}
          </>
        }
      />
      <PaperDownloadSheet paper={isDownloading ? paper : null} onClose={() => setDownloading(false)} />
    </Screen>
  );
}

/**
 * The place counts from 1, while the list's index starts at 0. Without hidesAnswer the answer is
 * shown.
 */
type QuestionProps = { item: TestPaperItem; place: number; hidesAnswer?: boolean };

/**
 * A paper can outlive its questions: with no question, the card still shows its place, section and
 * score, and QuestionWords is given a text to show instead.
 */
function PaperQuestion({ item: { section, score, question }, place, hidesAnswer }: QuestionProps) {
  // The type is dropped when the section already begins with it. If the type reads 单选 and the
  // section 单选题, the line is "第 3 题 · 单选题 · 2 分"; without a section, the type is shown by itself.
  const type = question && shortTypeLabel(question.question_type);
  // An empty string stands both for a hidden answer and for none, and the card then leaves out the
  // whole answer line.
  const answer = question && !hidesAnswer ? answerInWords(question) : '';
  // Most papers are parted by the types of their questions.
  const facts = [`第 ${place} 题`, section, `${score} 分`, section?.startsWith(type ?? ' ') ? '' : type];
  return (
    <Card style={styles.question}>
      <ThemedText type="hint">{facts.filter(Boolean).join(' · ')}</ThemedText>
      <QuestionWords html={question?.question} picture={question?.question_image_url} none="题目已被删除" />
      {answer ? (
        <ThemedText type="hint" numberOfLines={3}>
          答案：{answer}
        </ThemedText>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  list: { padding: 16 },
  card: { gap: 8, padding: 16 },
  title: { fontSize: 18, lineHeight: 25, fontWeight: '700' },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 6 },
  heading: { marginTop: 18, marginBottom: 10 },
  notice: { marginBottom: 10 },
  question: { gap: 6, padding: 14, marginBottom: 10 },
});

/*
 * Collects a topic, a number and a difficulty, then has the AI write that many questions into the
 * bank. The fields live in one form object, changed piece by piece through put. Generating runs
 * through useBusy, which supplies the busy state for the buttons and takes the words for a
 * failure. Success closes the dialog first and reports the count afterwards.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, CenterCard, ChipRow, NumberField, TextField, ThemedText } from '@/components/ui';
import { aiGenerateQuestionBankItems } from '@/lib/api/question-banks';
import { alert } from '@/lib/platform/dialog';
import { DIFFICULTIES } from '@/lib/practice/questions';
import { useBusy } from '@/lib/use-busy';
import { useForm } from '@/lib/use-unsaved';

/**
 * The empty value stands for no preference. It is turned into undefined before the request, so it
 * is never sent as a difficulty.
 */
const DIFFICULTY_OPTIONS = [
  { value: '', label: '不限' },
  ...Object.entries(DIFFICULTIES).map(([value, label]) => ({ value, label })),
];

type Props = {
  bankId: number;
  visible: boolean;
  onClose: () => void;
  /** Is told how many questions the bank has got. */
  onGenerated: (count: number) => void;
};

/** Has the AI write questions into a bank. Closed meanwhile, the work goes on; what was typed stays for the next. */
export function AiQuestionsDialog({ bankId, visible, onClose, onGenerated }: Props) {
  const { form, put } = useForm('AI questions', { topic: '', count: 5, difficulty: '' });
  const { topic, count, difficulty } = form;
  const { busy, run: generate } = useBusy(
    async () => {
      // A blank topic ends here with a message; nothing is requested and the dialog stays open.
      if (!topic.trim()) return alert('提示', '请先输入主题 / 知识点');
      const wish = { topic: topic.trim(), count, difficulty: difficulty || undefined };
      // A failure throws here and skips both calls below, so the dialog is not closed and no count
      // is reported.
      const made = await aiGenerateQuestionBankItems({ bank_id: bankId, ...wish });
      // This runs even if the dialog was closed while the work went on, so onClose must bear being
      // called a second time.
      onClose();
      // The count is the one in the answer, which need not equal the number asked for.
      onGenerated(made.count);
    },
    { failed: '出题失败', otherwise: '请稍后再试' },
  );
  return (
    <CenterCard visible={visible} title="AI 出题" onClose={onClose}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <ThemedText type="hint">输入主题与数量，AI 将生成题目并直接入库，可在题目列表中查看。</ThemedText>
        <TextField
          label="主题 / 知识点"
          placeholder="如：二次函数的图像与性质"
          most={LONGEST_TOPIC}
          value={topic}
          onChangeText={(topic) => put({ topic })}
        />
        <NumberField
          label="数量"
          least={1}
          most={20}
          otherwise={5}
          value={count}
          onChange={(count) => put({ count })}
        />
        <View style={styles.field}>
          <ThemedText type="label">难度</ThemedText>
          <ChipRow
            wrap
            options={DIFFICULTY_OPTIONS}
            value={difficulty}
            onChange={(difficulty) => put({ difficulty })}
          />
        </View>
      </ScrollView>
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" disabled={busy} onPress={onClose} style={styles.button} />
        <Button title="开始生成" busy={busy} onPress={generate} style={styles.button} />
      </View>
    </CenterCard>
  );
}

/**
 * Standing below the component is fine, because it is read only on rendering, after the whole
 * module has run.
 */
const LONGEST_TOPIC = 100;

const styles = StyleSheet.create({
  form: { gap: 14 },
  field: { gap: 8 },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});

import { router, useNavigation } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, Loaded, NumberField, Screen, Segments, TextField, ThemedText } from '@/components/ui';
import { getQuestionBank } from '@/lib/api/question-banks';
import { composeTestPaper } from '@/lib/api/test-papers';
import { useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { missingIn, newDraft, type PaperDraft, requestOf } from '@/lib/question-bank/compose';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { useUnsaved } from '@/lib/use-unsaved';
import { ChosenQuestions } from './ChosenQuestions';
import { PaperRules } from './PaperRules';

const MODES = [
  { value: 'rules', label: '规则组卷' },
  { value: 'manual', label: '手动选题' },
] as const;

/** Makes a paper from a bank: by rules that draw its questions, or from questions picked by hand. */
export function ComposeForm({ bankId }: { bankId: number }) {
  const navigation = useNavigation();
  const bank = useLoad(getQuestionBank.orThrow, { bank_id: bankId }, { once: true });
  const title = bank.data?.title || '题库';
  const { changed, keep, letGo } = useUnsaved<PaperDraft>('paper');
  const draft = changed ?? newDraft(title);
  const change = (changes: Partial<PaperDraft>) => keep({ ...draft, ...changes });
  const { busy, run } = useBusy(
    async () => {
      const missing = missingIn(draft);
      if (missing) return alert('提示', missing);
      if (!(await signedInFirst('请先登录', '登录后可组卷，试卷会保存在你的账号里。'))) return;
      const paper = await composeTestPaper(requestOf(draft, bankId));
      letGo();
      if (navigation.isFocused())
        router.replace({ pathname: '/question-bank/paper-detail/[id]', params: { id: paper.id } });
    },
    { failed: '组卷失败', otherwise: '请稍后再试' },
  );
  return (
    <Screen
      title={`组卷 · ${title}`}
      foot={
        bank.data ? <Button title={busy ? '组卷中…' : '生成试卷'} busy={busy} onPress={run} /> : undefined
      }
    >
      <Loaded load={bank}>
        {() => (
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
            <Card style={styles.card}>
              <ThemedText role="heading" style={styles.heading}>
                基本信息
              </ThemedText>
              <TextField
                label="试卷标题"
                placeholder="请输入标题"
                most={100}
                value={draft.title}
                onChangeText={(title) => change({ title })}
              />
              <View style={styles.pair}>
                <View style={styles.half}>
                  <NumberField
                    label="时长（分钟）"
                    least={0}
                    most={1000}
                    value={draft.duration}
                    onChange={(duration) => change({ duration })}
                  />
                </View>
                <View style={styles.half}>
                  <NumberField
                    label="总分"
                    decimal
                    least={0}
                    most={10_000}
                    value={draft.total}
                    onChange={(total) => change({ total })}
                  />
                </View>
              </View>
              <TextField
                label="描述（可选）"
                placeholder="可留空"
                multiline
                most={500}
                value={draft.description}
                onChangeText={(description) => change({ description })}
              />
            </Card>
            <Card style={styles.card}>
              <ThemedText role="heading" style={styles.heading}>
                组卷方式
              </ThemedText>
              <Segments options={MODES} value={draft.mode} onChange={(mode) => change({ mode })} />
              {draft.mode === 'rules' ? (
                <PaperRules rules={draft.rules} onChange={(rules) => change({ rules })} />
              ) : (
                <ChosenQuestions
                  bankId={bankId}
                  chosen={draft.chosen}
                  onChange={(chosen) => change({ chosen })}
                />
              )}
            </Card>
          </ScrollView>
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  card: { gap: 14, padding: 16 },
  heading: { fontSize: 16, fontWeight: '700' },
  pair: { flexDirection: 'row', gap: 12 },
  half: { flex: 1 },
});

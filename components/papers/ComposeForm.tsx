/*
 * Collects a paper draft for one bank and turns it into a saved paper. The bank is loaded first,
 * then a single list carries the whole form: its header holds the fields, and its rows are the
 * questions, filled in only for picking by hand. All edits go through one draft, which the button
 * at the foot checks, sends and then gives up before the new paper's page opens.
 */
import { router, useNavigation } from 'expo-router';
import { FlatList, StyleSheet, View } from 'react-native';
import { Button, Card, Loaded, Screen, Segments, ThemedText } from '@/components/ui';
import { getQuestionBank, getQuestionBankItems } from '@/lib/api/question-banks';
import { composeTestPaper } from '@/lib/api/test-papers';
import { useLoad } from '@/lib/load';
import { backTo, bankAt } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { calledIn } from '@/lib/practice/questions';
import { missingIn, newDraft, requestOf } from '@/lib/question-bank/compose';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { useForm } from '@/lib/use-unsaved';
import { AboutPaper } from './AboutPaper';
import { ChoiceRow } from './ChoiceRow';
import { ChosenSum } from './ChosenSum';
import { PaperRules } from './PaperRules';

/**
 * The values stay literal types through "as const", so the mode that comes back from Segments fits
 * the draft.
 */
const MODES = [
  { value: 'rules', label: '规则组卷' },
  { value: 'manual', label: '手动选题' },
] as const;

/** A paper that is picked by hand takes its questions from these. */
const FIRST = { limit: 200, offset: 0 };

/** Makes a paper from a bank: by rules that draw its questions, or from questions picked by hand. */
export function ComposeForm({ bankId }: { bankId: number }) {
  const navigation = useNavigation();
  const bank = useLoad(getQuestionBank.orThrow, { bank_id: bankId });
  // An empty title falls back too, not just a bank that has yet to load.
  const title = bank.data?.title || '题库';
  const { form: draft, put: change, letGo } = useForm('paper', newDraft(title));
  const isByHand = draft.mode === 'manual';
  // Gives false in place of the parameters while rules are in use, since the questions serve
  // picking by hand alone.
  const questions = useLoad(getQuestionBankItems.orThrow, isByHand && { bank_id: bankId, ...FIRST });
  // Ids stay in the order of picking. They also outlast a change of mode, which puts only the
  // mode, so going to the rules and back loses no picks.
  const turn = (id: number, isChosen: boolean) =>
    change({ chosen: isChosen ? [...draft.chosen, id] : draft.chosen.filter((other) => other !== id) });
  const nameOf = calledIn(questions.data?.items ?? []);
  const { busy, run } = useBusy(
    async () => {
      // The checks run before the request: first what the draft lacks, then the sign-in. Either
      // one ends the run early and leaves the draft as it was.
      const missing = missingIn(draft);
      if (missing) return alert('提示', missing);
      if (!(await signedInFirst('请先登录', '登录后可组卷，试卷会保存在你的账号里。'))) return;
      const paper = await composeTestPaper(requestOf(draft, bankId));
      letGo();
      // The learner may have gone elsewhere while the request ran, and a replace would then swap
      // out the wrong screen. Replacing rather than pushing also keeps the used form out of the
      // way back.
      if (navigation.isFocused())
        router.replace({ pathname: '/question-bank/paper-detail/[id]', params: { id: paper.id } });
    },
    { failed: '组卷失败', otherwise: '请稍后再试' },
  );
  // In rules mode the list gets an empty array and shows its header alone, so the fields above
  // stay mounted when the mode changes. While questions load, data is undefined and the empty
  // component shows the state of that load instead.
  return (
    <Screen
      title={`组卷 · ${title}`}
      onBack={backTo(bankAt(bankId))}
      foot={
        bank.data ? <Button title={busy ? '组卷中…' : '生成试卷'} busy={busy} onPress={run} /> : undefined
      }
    >
      <Loaded whole load={bank}>
        {() => (
          <FlatList
            data={isByHand ? questions.data?.items : []}
            keyExtractor={({ id }) => String(id)}
            renderItem={({ item }) => (
              <ChoiceRow
                question={item}
                name={nameOf(item)}
                isChosen={draft.chosen.includes(item.id)}
                onTurn={(isChosen) => turn(item.id, isChosen)}
              />
            )}
            // Every letter that is typed above draws them anew.
            windowSize={5}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={styles.page}
            ListEmptyComponent={
              isByHand ? (
                <Loaded load={questions}>{() => <ThemedText type="hint">题库暂无题目</ThemedText>}</Loaded>
              ) : null
            }
            ListHeaderComponent={
              <View style={styles.head}>
                <AboutPaper draft={draft} onChange={change} />
                <Card style={styles.card}>
                  <ThemedText type="heading">组卷方式</ThemedText>
                  <Segments options={MODES} value={draft.mode} onChange={(mode) => change({ mode })} />
                  {isByHand ? (
                    <ChosenSum draft={draft} onChange={(score) => change({ score })} />
                  ) : (
                    <PaperRules draft={draft} onChange={(rules) => change({ rules })} />
                  )}
                </Card>
              </View>
            }
          />
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, padding: 16 },
  head: { gap: 12 },
  card: { gap: 14, padding: 16 },
});

import { useNavigation } from 'expo-router';
import { ScrollView, StyleSheet } from 'react-native';
import { AskedQuestion } from '@/components/question-bank/AskedQuestion';
import { EarlierExplanations } from '@/components/question-bank/EarlierExplanations';
import { QaAskForm } from '@/components/question-bank/QaAskForm';
import { EmptyState, Screen } from '@/components/ui';
import { studyApi } from '@/lib/api/study';
import { withinTime } from '@/lib/api/time-limit';
import { useTaskCompleted } from '@/lib/generation/use-task-completed';
import { useLoad } from '@/lib/load';
import { goBack } from '@/lib/navigation';
import { openExplanation } from '@/lib/question-bank/explanations';
import {
  type BankQuestionQaPayload,
  buildQuestionBankContextForQa,
  decodeBankQuestionQaPayload,
} from '@/lib/question-bank/qa-payload';
import { useTextParam } from '@/lib/route-params';
import { usePalette } from '@/lib/theme/use-theme';

export default function BankQuestionQaPage() {
  const payload = decodeBankQuestionQaPayload(useTextParam('p'));
  return (
    <Screen title="题目答疑">
      {payload ? (
        <Question payload={payload} />
      ) : (
        <EmptyState
          icon="alert-circle-outline"
          title="参数无效或已过期"
          description="请从练习页重新进入"
          ctaLabel="返回"
          onCtaPress={goBack}
        />
      )}
    </Screen>
  );
}

function Question({ payload }: { payload: BankQuestionQaPayload }) {
  const { id } = payload.item;
  const { primary } = usePalette();
  const navigation = useNavigation();
  const { data, error, reload } = useLoad(studyApi.listQaExplainByQuestionItem, { item_id: id });
  useTaskCompleted(reload);
  async function show(contentId: number) {
    // It is in the list on the way back, and a line that hangs doesn't keep it from the learner.
    await withinTime(A_MOMENT, reload).catch(() => {});
    if (navigation.isFocused()) openExplanation(contentId);
  }
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
      <AskedQuestion payload={payload} />
      <QaAskForm
        variant="followUpOnly"
        source="question_bank"
        questionBankContext={buildQuestionBankContextForQa(payload)}
        generateTitle={`题库答疑 #${id}`}
        maxImages={4}
        tintColor={primary}
        waitForResult
        onContentReady={show}
      />
      <EarlierExplanations load={{ data: data?.items, error, reload }} />
    </ScrollView>
  );
}

const A_MOMENT = 1000;

const styles = StyleSheet.create({ page: { padding: 16, gap: 20 } });

import { MockExamForm } from '@/components/papers/MockExamForm';
import { EmptyState, Loaded, Screen, SignedIn } from '@/components/ui';
import { getQuestionBankQuestionTypeStats } from '@/lib/api/question-banks';
import { useLoad } from '@/lib/load';
import { mockRows } from '@/lib/question-bank/mock-exam';
import { useIdParam } from '@/lib/route-params';

const TITLE = '模拟考试';

export default function MockExamSetupScreen() {
  const bank_id = useIdParam('id');
  const stats = useLoad(getQuestionBankQuestionTypeStats.orThrow, bank_id && { bank_id }, { fresh: true });
  const rows = stats.data && mockRows(stats.data.stats);
  const none = <EmptyState icon="hourglass-outline" title="该题库暂无可组卷的题型" />;
  return (
    <SignedIn title={TITLE}>
      {bank_id && rows?.length ? (
        <MockExamForm bankId={bank_id} first={rows} />
      ) : (
        <Screen title={TITLE}>{bank_id ? <Loaded load={stats}>{() => none}</Loaded> : none}</Screen>
      )}
    </SignedIn>
  );
}

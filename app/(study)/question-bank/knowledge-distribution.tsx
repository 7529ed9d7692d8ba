import { PointsByChapter } from '@/components/question-bank/PointsByChapter';
import { EmptyState, Loaded, Screen, WaitingCards } from '@/components/ui';
import { getKnowledgeDistributionByGroup, getQuestionBank } from '@/lib/api/question-banks';
import { beside, useLoad } from '@/lib/load';
import { backTo, bankAt } from '@/lib/navigation';
import { useIdParam } from '@/lib/route-params';

export default function KnowledgeDistributionPage() {
  const bank_id = useIdParam('id');
  const bank = useLoad(getQuestionBank.orThrow, bank_id && { bank_id });
  const distribution = useLoad(getKnowledgeDistributionByGroup.orThrow, bank_id && { bank_id });
  return (
    <Screen title={`${bank.data?.title || '考点分布'} · 考点分布`} onBack={backTo(bankAt(bank_id))}>
      {bank_id ? (
        <Loaded whole load={beside(distribution, bank)} waiting={<WaitingCards heights={[110, 140, 120]} />}>
          {(found) => <PointsByChapter distribution={found} />}
        </Loaded>
      ) : (
        <EmptyState icon="alert-circle-outline" title="参数错误" description="题库 ID 无效，请返回重试" />
      )}
    </Screen>
  );
}

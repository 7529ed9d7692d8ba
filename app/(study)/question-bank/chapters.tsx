import { PractisedChapters } from '@/components/question-bank/PractisedChapters';
import { EmptyState, Loaded, Screen, WaitingCards } from '@/components/ui';
import {
  getQuestionBank,
  getQuestionBankGroupProgress,
  getQuestionBankGroups,
} from '@/lib/api/question-banks';
import { beside, useLoad } from '@/lib/load';
import { backTo, bankAt } from '@/lib/navigation';
import { useIdParam } from '@/lib/route-params';

const NONE = { title: '当前题库暂无章节', description: '导入或创建题库章节后将显示在这里' };

export default function QuestionBankChaptersPage() {
  const bank_id = useIdParam('id');
  const asked = bank_id && { bank_id };
  const bank = useLoad(getQuestionBank.orThrow, asked);
  const chapters = useLoad(getQuestionBankGroups.orThrow, asked);
  const progress = useLoad(getQuestionBankGroupProgress.orThrow, asked);
  return (
    <Screen title={`${bank.data?.title || '章节练习'} · 章节练习`} onBack={backTo(bankAt(bank_id))}>
      {bank_id ? (
        <Loaded
          whole
          load={beside(chapters, progress, bank)}
          empty={NONE}
          waiting={<WaitingCards heights={[120, 120, 120]} />}
        >
          {(tree) => <PractisedChapters bankId={bank_id} tree={tree} progress={progress} />}
        </Loaded>
      ) : (
        <EmptyState {...NONE} />
      )}
    </Screen>
  );
}

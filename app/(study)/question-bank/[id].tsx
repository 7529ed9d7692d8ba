import { useFocusEffect } from 'expo-router';
import { BankPage } from '@/components/question-bank/BankPage';
import { Loaded, Missing, Screen, WaitingCards } from '@/components/ui';
import { recordQuestionBankOpened } from '@/lib/question-bank/last-opened';
import { useQuestionBank } from '@/lib/question-bank/use-question-bank';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function QuestionBankDetailPage() {
  const given = useTextParam('id');
  const id = useIdParam('id');
  const page = useQuestionBank(id);
  useFocusEffect(() => {
    recordQuestionBankOpened(given);
  });
  return (
    <Screen title={page.content.data?.bank.title || '题库详情'}>
      {id ? (
        <Loaded whole load={page.content} waiting={<WaitingCards heights={[120, 140, 180]} />}>
          {(content) => <BankPage key={id} {...content} page={page} />}
        </Loaded>
      ) : (
        <Missing icon="library-outline" title="缺少题库 ID" />
      )}
    </Screen>
  );
}

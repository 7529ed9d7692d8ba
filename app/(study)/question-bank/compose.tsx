import { ComposeForm } from '@/components/papers/ComposeForm';
import { EmptyState, Loaded, Screen } from '@/components/ui';
import { getQuestionBank } from '@/lib/api/question-banks';
import { useLoad } from '@/lib/load';
import { useIdParam } from '@/lib/route-params';

export default function ComposeScreen() {
  const bank_id = useIdParam('id');
  const bank = useLoad(getQuestionBank.orThrow, bank_id && { bank_id }, { once: true });
  if (bank.data) return <ComposeForm bank={bank.data} />;
  return (
    <Screen title="组卷">
      {bank_id ? (
        <Loaded load={bank}>{() => null}</Loaded>
      ) : (
        <EmptyState icon="albums-outline" title="题库无效" />
      )}
    </Screen>
  );
}

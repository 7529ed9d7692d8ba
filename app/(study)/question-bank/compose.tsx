import { ComposeForm } from '@/components/papers/ComposeForm';
import { EmptyState, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function ComposeScreen() {
  const bankId = useIdParam('id');
  if (bankId) return <ComposeForm bankId={bankId} />;
  return (
    <Screen title="组卷">
      <EmptyState icon="albums-outline" title="题库无效" />
    </Screen>
  );
}

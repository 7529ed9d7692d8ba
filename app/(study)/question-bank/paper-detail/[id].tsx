import { PaperPage } from '@/components/papers/PaperPage';
import { EmptyState, Loaded, Screen } from '@/components/ui';
import { getTestPaper } from '@/lib/api/test-papers';
import { useLoad } from '@/lib/load';
import { useIdParam } from '@/lib/route-params';

export default function PaperDetailScreen() {
  const paper_id = useIdParam('id');
  const load = useLoad(getTestPaper, paper_id && { paper_id }, { fresh: true });
  if (load.data) return <PaperPage paper={load.data} onChanged={(changed) => load.change(() => changed)} />;
  return (
    <Screen title="试卷详情">
      {paper_id ? (
        <Loaded load={load}>{() => null}</Loaded>
      ) : (
        <EmptyState icon="document-text-outline" title="试卷 ID 无效" />
      )}
    </Screen>
  );
}

import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { PaperPage } from '@/components/papers/PaperPage';
import { EmptyState, Loaded, Screen } from '@/components/ui';
import { getTestPaper } from '@/lib/api/test-papers';
import { useLoad } from '@/lib/load';
import { useIdParam } from '@/lib/route-params';

export default function PaperDetailScreen() {
  const paper_id = useIdParam('id');
  const load = useLoad(getTestPaper, paper_id && { paper_id }, { fresh: true });
  const secondsLeft = load.data?.seconds_left;
  const isFocused = useIsFocused();
  // Beneath another page it would see no answer, and ask again each second.
  const showResult = useEffectEvent(() => isFocused && load.reload());
  useEffect(() => {
    if (!secondsLeft) return;
    const end = Date.now() + secondsLeft * 1000;
    const clock = setInterval(() => Date.now() >= end && showResult(), 1000);
    return () => clearInterval(clock);
  }, [secondsLeft]);
  if (load.data) return <PaperPage paper={load.data} onChanged={(changed) => load.change(() => changed)} />;
  return (
    <Screen title="试卷详情">
      {paper_id ? (
        <Loaded whole load={load}>
          {() => null}
        </Loaded>
      ) : (
        <EmptyState icon="document-text-outline" title="试卷 ID 无效" />
      )}
    </Screen>
  );
}

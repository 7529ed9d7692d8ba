import { PlanPage } from '@/components/plans/PlanPage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function StudyPlanBoardDetailScreen() {
  const id = useIdParam('id');
  if (id) return <PlanPage key={id} id={id} />;
  return (
    <Screen title="计划视图">
      <Missing title="无效的计划 ID" />
    </Screen>
  );
}

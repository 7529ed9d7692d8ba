import { Redirect } from 'expo-router';
import { PlanPage } from '@/components/plans/PlanPage';
import { Missing, Screen } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';
import { useIdParam } from '@/lib/route-params';

export default function StudyPlanBoardDetailScreen() {
  const id = useIdParam('id');
  if (IS_ANDROID_TEMP) return <Redirect href={HOME} />;
  if (id) return <PlanPage key={id} id={id} />;
  return (
    <Screen title="计划视图">
      <Missing title="无效的计划 ID" />
    </Screen>
  );
}

import { TemplatePage } from '@/components/plans/TemplatePage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function PlanTemplateDetailScreen() {
  const id = useIdParam('id');
  if (id) return <TemplatePage key={id} id={id} />;
  return (
    <Screen title="计划详情">
      <Missing title="无效的计划模板" />
    </Screen>
  );
}

import { CreatePlan } from '@/components/plans/CreatePlan';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function CreateStudyPlanScreen() {
  const courseId = useIdParam('courseId');
  const courseTitle = useTextParam('courseTitle');
  return <CreatePlan courseId={courseId} courseTitle={courseTitle} />;
}

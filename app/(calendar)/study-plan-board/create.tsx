import { Redirect } from 'expo-router';
import { CreatePlan } from '@/components/plans/CreatePlan';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function CreateStudyPlanScreen() {
  const courseId = useIdParam('courseId');
  const courseTitle = useTextParam('courseTitle');
  if (IS_ANDROID_TEMP) return <Redirect href={HOME} />;
  return <CreatePlan courseId={courseId} courseTitle={courseTitle} />;
}

import { Redirect } from 'expo-router';
import { PlansHub } from '@/components/plans/PlansHub';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function StudyPlanBoardListScreen() {
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <PlansHub />;
}

import { Redirect } from 'expo-router';
import { FeatureRequestsPage } from '@/components/requests/FeatureRequestsPage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function FeatureRequestsScreen() {
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <FeatureRequestsPage />;
}

import { Redirect } from 'expo-router';
import { HOME } from '@/lib/navigation';

/** What older links call the home tab. */
export default function HomePreviewScreen() {
  return <Redirect href={HOME} />;
}

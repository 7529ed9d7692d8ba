import { Redirect } from 'expo-router';
import { CompanionFeedPage } from '@/components/chat/CompanionFeedPage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function CompanionFeedScreen() {
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <CompanionFeedPage />;
}

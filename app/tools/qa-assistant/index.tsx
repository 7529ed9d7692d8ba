import { Redirect } from 'expo-router';
import { QaAssistantPage } from '@/components/qa-assistant/QaAssistantPage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function QaAssistantHome() {
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <QaAssistantPage />;
}

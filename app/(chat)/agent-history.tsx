import { Redirect } from 'expo-router';
import { AgentHistoryPage } from '@/components/chat/AgentHistoryPage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function AgentHistoryScreen() {
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <AgentHistoryPage />;
}

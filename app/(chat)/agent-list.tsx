import { Redirect } from 'expo-router';
import { AgentListPage } from '@/components/chat/AgentListPage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function AgentListScreen() {
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <AgentListPage />;
}

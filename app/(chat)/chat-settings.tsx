import { Redirect } from 'expo-router';
import { ChatSettingsPage } from '@/components/chat/ChatSettingsPage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';
import { useTextParam } from '@/lib/route-params';

export default function ChatSettingsScreen() {
  const route = {
    joinId: useTextParam('joinId'),
    sessionId: useTextParam('sessionId'),
    title: useTextParam('title') || 'AI 助手',
    avatarUrl: useTextParam('avatarUrl'),
    isCompanion: useTextParam('isCompanion') === '1',
  };
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <ChatSettingsPage {...route} />;
}

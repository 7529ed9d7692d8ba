import { ChatSettingsPage } from '@/components/chat/ChatSettingsPage';
import { useTextParam } from '@/lib/route-params';

export default function ChatSettingsScreen() {
  const route = {
    joinId: useTextParam('joinId'),
    sessionId: useTextParam('sessionId'),
    title: useTextParam('title') || 'AI 助手',
    avatarUrl: useTextParam('avatarUrl'),
    isCompanion: useTextParam('isCompanion') === '1',
  };
  return <ChatSettingsPage {...route} />;
}

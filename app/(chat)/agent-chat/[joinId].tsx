import { router } from 'expo-router';
import { useEffect } from 'react';
import { AgentChatPage } from '@/components/chat/AgentChatPage';
import type { ChatAttachment } from '@/lib/api/agents';
import { useIntParam, useTextParam } from '@/lib/route-params';

export default function AgentChatScreen() {
  const joinId = useIntParam('joinId');
  const sessionId = useTextParam('sessionId');
  const route = {
    joinId,
    sessionId,
    title: useTextParam('title') || 'AI 助手',
    welcomeMessage: useTextParam('welcomeMessage'),
    emoji: useTextParam('emoji') || '🤖',
    avatarUrl: useTextParam('avatarUrl'),
    isCompanion: useTextParam('isCompanion') === '1',
    contextType: useTextParam('contextType').trim(),
    autoPrompt: useTextParam('autoPrompt'),
    chatMode: useTextParam('chatMode').trim(),
    initialFiles: filesIn(useTextParam('initialFile')),
  };
  // With a name in its address, a conversation is found again after a reload.
  useEffect(() => {
    if (!sessionId) router.setParams({ sessionId: `app_${Date.now()}_${joinId ?? 0}` });
  }, [sessionId, joinId]);
  return sessionId ? <AgentChatPage key={sessionId} {...route} /> : null;
}

/** One, or a list of them. */
function filesIn(text: string): ChatAttachment[] {
  try {
    const files: Partial<ChatAttachment>[] = [JSON.parse(text || '[]')].flat();
    return files.flatMap((file) => {
      const { filename, cos_key, cos_url, size = 0, content_type = 'application/octet-stream' } = file;
      return filename && cos_key && cos_url ? [{ filename, cos_key, cos_url, size, content_type }] : [];
    });
  } catch {
    return [];
  }
}

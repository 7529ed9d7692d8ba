import type { JoinedAgent } from '@/lib/api/agents';
import { newSessionId } from './sessions';

type Speaker = { id: number } & Pick<JoinedAgent, 'effective_name' | 'agent'>;

/** What a chat with an assistant opens with, under its own name. A nickname is laid over that by the chat itself. */
export const chatWith = ({ id, effective_name, agent }: Speaker, sessionId: string) => ({
  joinId: id,
  title: effective_name?.trim() || agent.name || 'AI 助手',
  sessionId,
  welcomeMessage: agent.welcome_message ?? '',
  emoji: agent.emoji || '🤖',
  avatarUrl: agent.avatar_url ?? '',
});

/** The same, for a conversation that begins. The prefix tells where it is found again. */
export const newChatWith = (agent: Speaker, userId: number | undefined, prefix = `agent_${agent.id}`) =>
  chatWith(agent, newSessionId(prefix, userId));

import type { JoinedAgent } from '@/lib/api/agents';
import type { ChatSessionRow } from '@/lib/api/chat';
import { loadable } from '@/lib/api/loadable';
import { storage } from '@/lib/platform/storage';

/** What the learner has set for one conversation, on this device. */
export type LocalChatSettings = { muteNotify?: boolean; pinChat?: boolean };

const keyOf = (session: string) => `chat_settings_${session}`;

export const localSettings = loadable(
  'local chat settings',
  async (session: string): Promise<LocalChatSettings> => {
    try {
      return Object(JSON.parse((await storage.getItem(keyOf(session))) || '{}'));
    } catch {
      return {};
    }
  },
);
export const saveLocalSettings = (session: string, settings: LocalChatSettings) =>
  storage.setItem(keyOf(session), JSON.stringify(settings));

/** Conversations, first those that the learner has put at the top. */
export async function pinnedFirst(sessions: ChatSessionRow[]) {
  const settings = await Promise.all(sessions.map(({ session_id }) => localSettings(session_id)));
  const rows = sessions.map((session, place) => ({ ...session, isPinned: !!settings[place]?.pinChat }));
  return rows.sort((one, other) => Number(other.isPinned) - Number(one.isPinned));
}

type Unread = Pick<JoinedAgent, 'unread_count' | 'unread_sessions'>;
/** How many conversations with each assistant wait to be read, without those that are to keep quiet. */
export const unreadCounts = loadable('unread chats', (agents: Unread[]) =>
  Promise.all(
    agents.map(async ({ unread_count = 0, unread_sessions = [] }) => {
      const settings = await Promise.all(unread_sessions.map(localSettings));
      return unread_count - settings.filter(({ muteNotify }) => muteNotify).length;
    }),
  ),
);

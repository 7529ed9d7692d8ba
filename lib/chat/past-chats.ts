import { getChatSessions } from '@/lib/api/chat';
import { loadable } from '@/lib/api/loadable';
import { readToTheEnd } from '@/lib/load';
import { pinnedFirst } from './local-settings';
import { contextTypeOf, mergeChatSessionRows } from './sessions';

/** All whose id begins so: one that is kept at the top may be older than hundreds of others. */
const sessionsOf = (session_id_prefix: string, signal: AbortSignal) =>
  readToTheEnd(getChatSessions.orThrow, { session_id_prefix }, signal);

/** Also those with other assistants: these begin anew whenever they are opened from their list. */
export const pastChats = loadable('past chats', async (_: undefined, signal: AbortSignal) => {
  const sessions = await sessionsOf('', signal);
  return pinnedFirst(sessions.filter(({ session_id }) => contextTypeOf(session_id)));
});

const KINDS = ['home_', 'schedule_', 'assistant_'];
/** Conversations with the home and the schedule assistant. */
export const plannersChats = loadable('planners chats', async (_: undefined, signal: AbortSignal) => {
  const byKind = await Promise.all(KINDS.map((kind) => sessionsOf(kind, signal)));
  return pinnedFirst(mergeChatSessionRows(byKind.flat()));
});

import type { ChatSessionRow } from '@/lib/api/chat';
import { clip } from '@/lib/text';

/** What a stored conversation was for, by how its id begins. */
const CONTEXTS: [prefix: string, contextType: string][] = [
  ['home_', 'home_assistant'],
  ['assistant_', 'home_assistant'],
  ['schedule_', 'schedule_planner'],
  ['course_', 'course'],
  ['node_', 'node'],
  ['qb_', 'qb'],
  ['feedback_', 'feedback'],
];

/** Null for what an assistant has said by itself: nobody goes on with that. */
export function contextTypeOf(sessionId: string) {
  const id = sessionId.toLowerCase();
  if (id.startsWith('companion_')) return null;
  return CONTEXTS.find(([prefix]) => id.startsWith(prefix))?.[1] ?? 'general';
}

/** The app names a conversation when it opens one. */
export function newSessionId(prefix: string, userId = 0) {
  const chance = Math.random().toString(36).slice(2, 6).padEnd(4, '0');
  return `${prefix}_${userId}_${Date.now()}${chance}`;
}

export const headlineOf = ({ title, last_message, session_id }: ChatSessionRow) =>
  title?.trim() || clip(last_message?.trim() ?? '', 48, '…') || session_id;

/** Each conversation once, the newest first. */
export function mergeChatSessionRows(rows: ChatSessionRow[]) {
  const newest = new Map<string, ChatSessionRow>();
  for (const row of rows) {
    const kept = newest.get(row.session_id);
    if (row.session_id && (!kept || (row.created_at ?? '') > (kept.created_at ?? '')))
      newest.set(row.session_id, row);
  }
  return [...newest.values()].sort(
    (one, other) => (Date.parse(other.created_at) || 0) - (Date.parse(one.created_at) || 0),
  );
}

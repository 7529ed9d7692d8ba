import type { ChatAttachment } from './agents';
import { call, guestsGet, orElse, pick } from './call';
import { list, record } from './complete';

export type ChatSessionRow = {
  id: number | string;
  /** Its beginning tells the kind of conversation. */
  session_id: string;
  /** The joined assistant that it began with. */
  join_id?: number | null;
  title?: string | null;
  last_message?: string | null;
  formatted_date?: string | null;
  created_at: string;
};
export type SessionMessageRow = {
  id: number | string;
  role: string;
  content: string;
  /** Sent with it, or made by the assistant. */
  attachments?: ChatAttachment[] | null;
  /** The steps of an assistant's run, as JSON text. */
  steps_json?: string | null;
  /** Of a reply: what the app called the turn that it belongs to. */
  turn?: string | null;
  created_at: string;
};
export type SessionCardRow = {
  id: number;
  /** "plugin" for a suggestion to open one. */
  card_kind?: string;
  card_type?: string;
  card_data: Record<string, unknown>;
  /** "confirmed", "dismissed", or still open. */
  status?: string;
  /** It stood in the calendar before it was changed or called off. */
  was_written?: boolean;
  created_at: string;
};
export type ProactiveMessage = {
  id: number;
  category?: string;
  caption?: string | null;
  source?: string | null;
  content: string;
  is_read?: boolean;
  created_at: string;
};
type ProactivePage = { total: number; unread_count: number; messages: ProactiveMessage[] };
const proactivePage = record<ProactivePage>({ total: 0, unread_count: 0, messages: list() });
const card = record<SessionCardRow>({ card_data: {} });

const named = { user: 'address' } as const;

export const getChatSessions = orElse(
  'getChatSessions',
  [],
  call('GET /chat/sessions', { ...named, defaults: { limit: 30 } })<
    ChatSessionRow[],
    { limit?: number; offset?: number; session_id_prefix?: string }
  >,
);
export const getSessionMessages = orElse(
  'getSessionMessages',
  [],
  call('GET /chat/sessions/{session}/messages', { ...named, defaults: { limit: 100 } })<
    SessionMessageRow[],
    { limit?: number }
  >,
);
export const getSessionCards = orElse(
  'getSessionCards',
  [],
  pick(
    'cards',
    [],
    call('GET /chat/sessions/{session}/cards', {
      ...named,
      answer: record<{ cards: SessionCardRow[] }>({ cards: list(card) }),
    })<{ cards: SessionCardRow[] }>,
  ),
);
export type CardStatus = 'pending' | 'confirmed' | 'dismissed';
/** Answers how the card was decided, which another device may have done before. */
export const setCardStatus = call('PATCH /chat/cards/{card_id}/status')<
  { status: CardStatus },
  { status: CardStatus }
>;

export const listProactiveMessages = guestsGet(
  { total: 0, unread_count: 0, messages: [] },
  call('GET /chat/proactive-messages', {
    ...named,
    answer: proactivePage,
    defaults: { limit: 50, unread_only: false },
    within: { limit: [1, 100] },
  })<ProactivePage, { limit?: number; offset?: number; unread_only?: boolean }>,
);
export const markAllProactiveRead = guestsGet(
  null,
  call('PUT /chat/proactive-messages/read-all', named)<unknown>,
);
export const markProactiveRead = guestsGet(
  null,
  call('PUT /chat/proactive-messages/{message_id}/read', named)<unknown>,
);

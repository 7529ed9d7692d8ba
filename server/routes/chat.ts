/*
 * Serves a user's past conversations with their messages and cards, takes in attachments, and
 * delivers reminders. Requests that may carry a user_id pass it through one check, after which
 * data is looked up by the signed-in user. A session that isn't found gives empty lists, not an
 * error. Reminders are renewed before they are counted, so counts and messages in one answer fit
 * together.
 */
import { basename } from 'node:path';
import type { AttachmentUploadResult } from '@/lib/api/agents';
import type {
  CardStatus,
  ChatSessionRow,
  ProactiveMessage,
  SessionCardRow,
  SessionMessageRow,
} from '@/lib/api/chat';
import { dayText } from '../china-time';
import type { Context } from '../context';
import { addressOf } from '../files';
import { refuse } from '../refusal';
import type { Sent } from '../sent';
import { without } from '../shown';
import type { User } from '../store';
import { checkUpload } from '../upload-limits';

/** The app names whose conversations it asks for; nobody reads another's. */
function mustBe(user: User, query: Sent) {
  // A request without a user_id passes. The parameter can only cause a refusal; whose data is read
  // is decided by the signed-in user.
  const named = query.id('user_id');
  if (named && named !== user.id) refuse(403, '只能查看自己的对话');
}

/** What was said to the assistants, and what they tell by themselves. */
export function chatRoutes({ route, store, files, chat: { conversations, reminders } }: Context) {
  const { chatSessions, chatMessages, chatCards } = store;

  route('GET /chat/sessions')<ChatSessionRow[]>(({ user, query }) => {
    mustBe(user, query);
    // The page is cut by hand after the prefix filter. If the store did it, sessions with other
    // prefixes would use up places and pages would come out short.
    const { limit, offset } = query.slice(30);
    const prefix = query.text('session_id_prefix') ?? '';
    return chatSessions
      .where({ user_id: user.id }, { by: 'last_message_at', newest: true })
      .filter(({ session_id }) => session_id.startsWith(prefix))
      .slice(offset, offset + limit)
      .map(({ id, session_id, join_id, title, last_message, last_message_at, created_at }) => ({
        id,
        session_id,
        join_id,
        title,
        last_message,
        created_at,
        formatted_date: dayText(last_message_at),
      }));
  });
  /** The newest, in the order in which they were said. */
  route('GET /chat/sessions/{session}/messages')<SessionMessageRow[]>(({ user, params, query, origin }) => {
    mustBe(user, query);
    const chat = conversations.find(user, params.session);
    if (!chat) return [];
    // The store cuts the page from the newest end, and reverse then turns it round. Of messages 1
    // to 250 with a limit of 100, it yields 250 down to 151, which are sent as 151 up to 250.
    return chatMessages
      .where({ chat_id: chat.id }, { newest: true, ...query.slice(100) })
      .reverse()
      .map(({ attachments, ...message }) => ({
        ...without(message, 'chat_id', 'is_whole'),
        attachments: attachments.map((file) => ({ ...file, cos_url: addressOf(origin, file.cos_url) ?? '' })),
      }));
  });
  route('GET /chat/sessions/{session}/cards')<{ cards: SessionCardRow[] }>(({ user, params, query }) => {
    mustBe(user, query);
    const chat = conversations.find(user, params.session);
    const cards = chat ? chatCards.where({ chat_id: chat.id }) : [];
    // Fields are removed by name, so a new internal field on the card record would be sent until
    // it is listed here too.
    return {
      cards: cards.map((card) => without(card, 'chat_id', 'user_id', 'reply_id', 'instead_of', 'did')),
    };
  });
  route('PATCH /chat/cards/{card_id}/status')<{ status: CardStatus }>(({ user, params, body }) => {
    const status = body.choice('status', ['confirmed', 'dismissed']) ?? refuse(400, '缺少状态');
    return { status: conversations.decide(user, params.card_id, status) };
  });

  route('POST /agent/attachments/upload')<AttachmentUploadResult>(async ({ user, upload, origin }) => {
    // The limits are handed over as a callback, to be applied to the file's details. The other
    // form fields are known only once the upload has been read, so the user_id is checked here,
    // still before the file is kept.
    const { file, fields } = await upload((named) => checkUpload(user, named));
    mustBe(user, fields);
    const path = files.keep(file.name, file, file.type);
    // Records who sent the file, under the path by which it was kept.
    store.sentFiles.add({ file: path, user_id: user.id });
    const { type: content_type, size } = file;
    // The key is the last part of the path: /files/ab.pdf would give ab.pdf. The address keeps the
    // whole path.
    return { success: true, cos_key: basename(path), cos_url: origin + path, content_type, size };
  });

  route('GET /chat/proactive-messages')<{
    total: number;
    unread_count: number;
    messages: ProactiveMessage[];
  }>(({ user, query }) => {
    mustBe(user, query);
    // This must come before the counting, or the answer would miss what it changes.
    reminders.renew(user);
    const own = { user_id: user.id };
    const unread = { ...own, is_read: false };
    // The total follows unread_only, while unread_count doesn't. With 12 reminders, 3 of them
    // unread, the totals are 3 with the flag and 12 without it, and unread_count is 3 both times.
    const asked = query.flag('unread_only') ? unread : own;
    return {
      total: store.reminders.count(asked),
      unread_count: store.reminders.count(unread),
      messages: store.reminders
        .where(asked, { newest: true, ...query.slice(50, 100) })
        .map((message) => without(message, 'user_id', 'topic')),
    };
  });
  route('PUT /chat/proactive-messages/read-all')(({ user, query }) => {
    mustBe(user, query);
    store.together(() => {
      // Only unread rows are written, so repeating the request changes nothing more.
      for (const { id } of store.reminders.where({ user_id: user.id, is_read: false }))
        store.reminders.change(id, { is_read: true });
    });
    return { success: true };
  });
}

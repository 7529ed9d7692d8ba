import type { ChatAttachment } from '@/lib/api/agents';
import type { SessionCardRow, SessionMessageRow } from '@/lib/api/chat';
import { parseBackendTime } from '@/lib/time';
import { type ChatCard, cardFromRow, type PluginCard, pluginFromRow } from './cards';
import { type ChatActionStep, getLatestSendMessageText, parseStepsJson } from './steps';

/** One row of a conversation: words, or a card in their place. */
export type ChatMessage = {
  /** The server's, or the turn's where it was begun in the app. */
  id: string;
  role: 'user' | 'assistant';
  /** Empty while a reply hasn't begun. */
  content: string;
  timestamp: Date;
  attachments?: ChatAttachment[];
  actionSteps?: ChatActionStep[];
  pluginCard?: PluginCard;
  chatCard?: ChatCard;
};

/** A file that an assistant has made during this visit. */
export type GeneratedMediaFile = { id: string; filename: string; cos_url: string; content_type: string };

export const localId = () => `${Date.now()}-${Math.random().toString(36).slice(2, 9)}`;

export const newMessage = (role: ChatMessage['role'], more: Partial<ChatMessage> = {}): ChatMessage => ({
  id: localId(),
  role,
  content: '',
  timestamp: new Date(),
  ...more,
});

/** A stored conversation, its cards in their places among what was said. */
export function messagesFrom(messages: SessionMessageRow[], cards: SessionCardRow[]): ChatMessage[] {
  const said = messages.flatMap(
    ({ id, turn, role, content, steps_json, created_at, ...sent }): ChatMessage[] => {
      const attachments = sent.attachments?.length ? sent.attachments : undefined;
      const row = { id: turn ?? String(id), timestamp: parseBackendTime(created_at), attachments };
      // Files that came without a word are kept under their names.
      const isNamed = attachments?.map(({ filename }) => filename).join('、') === content;
      if (role === 'user') return [{ ...row, role, content: isNamed ? '' : content }];
      if (role !== 'assistant') return [];
      const steps = parseStepsJson(steps_json);
      const text = (content || getLatestSendMessageText(steps)).trim();
      if (!text && !steps.length) return [];
      return [{ ...row, role, content: text, actionSteps: steps.length ? steps : undefined }];
    },
  );
  const shown = cards.map((card): ChatMessage => {
    const row = { role: 'assistant' as const, content: '', timestamp: parseBackendTime(card.created_at) };
    const drawn =
      card.card_kind === 'plugin' ? { pluginCard: pluginFromRow(card) } : { chatCard: cardFromRow(card) };
    return { id: `card_${card.id}`, ...row, ...drawn };
  });
  return [...said, ...shown].sort((one, other) => one.timestamp.getTime() - other.timestamp.getTime());
}

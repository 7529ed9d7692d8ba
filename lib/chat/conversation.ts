import type { ChatAttachment } from '@/lib/api/agents';
import { http } from '@/lib/api/session';
import { logger } from '@/lib/logger';
import { alert } from '@/lib/platform/dialog';
import { createStore } from '@/lib/store';
import { tracker } from '@/lib/tracking/tracker';
import { AgentWebSocket } from './agent-socket';
import { cardFromEvent, pluginFromEvent } from './cards';
import { type ChatMessage, type GeneratedMediaFile, localId, newMessage } from './messages';

export type Opening = {
  sessionId: string;
  userId: number;
  joinId: number | null;
  contextType: string;
  chatMode: string;
  /** What stands there when it opens. */
  messages: ChatMessage[];
};
/** What the server tells of; each event brings some of it. */
type Payload = Partial<{
  /** Which turn it belongs to, as its sender named it; the same conversation may be open elsewhere. */
  turn: string;
  _db_id: number;
  token: string;
  content: string;
  answer: string;
  message: string;
  is_running: boolean;
  tool: string;
  type: string;
  file: Partial<GeneratedMediaFile>;
  plugin: Record<string, unknown>;
  reason: string;
}>;

export type Conversation = ReturnType<typeof openConversation>;

/** One conversation with an assistant, for as long as its screen is open. */
export function openConversation({
  sessionId,
  userId,
  joinId,
  contextType,
  chatMode,
  messages: first,
}: Opening) {
  const messages = createStore(first);
  /** A reply is under way; the connection isn't there yet. */
  const stage = createStore({ isLoading: false, isConnecting: true });
  const madeFiles = createStore<GeneratedMediaFile[]>([]);
  /** The provider chosen for this page. */
  const provider = createStore('');
  const socket = new AgentWebSocket({ sessionId, userId });
  /** The row that the reply is written into. After a drop it waits for the rest. */
  let replyId: string | null = null;
  let turn: string | undefined;

  const be = (next: Partial<ReturnType<typeof stage.get>>) => stage.set({ ...stage.get(), ...next });
  const append = (...rows: ChatMessage[]) => messages.set([...messages.get(), ...rows]);
  const change = (id: string, changed: (row: ChatMessage) => Partial<ChatMessage>) =>
    messages.set(messages.get().map((row) => (row.id === id ? { ...row, ...changed(row) } : row)));
  const write = (content: string | undefined) => {
    if (replyId && content) change(replyId, () => ({ content }));
  };
  function end(error?: string) {
    write(error);
    replyId = null;
    be({ isLoading: false });
  }

  /** How the last turn stands, for whoever comes back to it. */
  function resume({ answer = '', is_running = false, turn: asked }: Payload) {
    if (!replyId && !is_running) return;
    if (replyId && asked !== turn) return end('发送失败: 连接中断，请重新发送');
    if (!replyId) {
      turn = asked;
      const last = messages.get().findLast(({ chatCard, pluginCard }) => !chatCard && !pluginCard);
      const row =
        last?.role === 'assistant' && answer.startsWith(last.content) ? last : newMessage('assistant');
      if (row !== last) append(row);
      replyId = row.id;
    }
    write(answer);
    if (is_running) be({ isLoading: true });
    else end();
  }

  /** Whoever comes back is told of cards that may stand there already. */
  const isShown = (id: number | undefined) =>
    id !== undefined &&
    messages.get().some(({ chatCard, pluginCard }) => Number((chatCard ?? pluginCard)?._dbId) === id);
  const events: Record<string, (payload: Payload) => void> = {
    token: ({ token = '' }) => replyId && change(replyId, ({ content }) => ({ content: content + token })),
    message: ({ content }) => write(content),
    response: ({ content }) => write(content),
    run_end({ answer }) {
      write(answer);
      end();
    },
    resume,
    error: ({ message }) => end(`错误: ${message || '未知错误'}`),
    plugin_suggest(payload) {
      if (!isShown(payload._db_id)) append(newMessage('assistant', { pluginCard: pluginFromEvent(payload) }));
    },
    chat_card(payload) {
      if (!isShown(payload._db_id)) append(newMessage('assistant', { chatCard: cardFromEvent(payload) }));
    },
    tool_progress({ tool, type, file }) {
      if (tool !== 'process_file' || type !== 'file_created' || !file?.cos_url) return;
      const { cos_url, filename = 'file', content_type = 'application/octet-stream' } = file;
      madeFiles.set([...madeFiles.get(), { id: localId(), filename, cos_url, content_type }]);
    },
  };

  const renewToken = () =>
    http.getFreshAccessToken().then(
      (token) => {
        socket.token = token ?? '';
      },
      (error) => logger.warn('[AgentChat] 续期失败', error),
    );

  // A lost connection isn't the end of a reply: what the socket itself complains of is left to its coming back.
  socket
    .on('event', (name: string, payload: Payload = {}) => {
      const isOwn = !payload.turn || !turn || payload.turn === turn;
      if (isOwn || name === 'resume') events[name]?.(payload);
    })
    .on('connected', () => be({ isConnecting: false }))
    .on('disconnected', () => {
      be({ isConnecting: true, isLoading: false });
      renewToken();
    });

  /** Says something, with files that are there already. Answers whether it went out. */
  function sendTurn(text: string, files: ChatAttachment[] = []) {
    const message = text.trim();
    if (!message && !files.length) return false;
    if (!socket.isConnected) {
      alert('未连接', '正在连接中，请稍候...');
      return false;
    }
    const attachments = files.length ? files : undefined;
    const reply = newMessage('assistant');
    append(newMessage('user', { content: message, attachments }), reply);
    replyId = reply.id;
    turn = reply.id;
    be({ isLoading: true });
    const llm_provider = provider.get() || undefined;
    const about = {
      session_id: sessionId,
      join_id: joinId,
      context_type: contextType || undefined,
      llm_provider,
    };
    tracker.trackAgentChat('send', {
      ...about,
      has_attachment: files.length > 0,
      attachment_count: files.length,
      message_len: message.length,
    });
    socket
      .sendChat({ message, ...about, turn, attachments, mode: chatMode || undefined })
      .catch(({ message: reason }: Error) => {
        // Late news of a turn that has ended, or that another has followed; or it will be known whether the message
        // arrived once the connection is back.
        if (replyId !== reply.id || !socket.isConnected) return;
        end(`发送失败: ${reason}`);
        tracker.trackError('agent_chat', reason.slice(0, 200), { join_id: joinId, session_id: sessionId });
      });
    return true;
  }

  return {
    messages,
    stage,
    madeFiles,
    provider,
    sendTurn,
    change,
    /** Answers how to end it. */
    start() {
      renewToken().then(() => socket.connect());
      return () => socket.close();
    },
    /** For when the phone is at hand again, or in the net. */
    wake() {
      if (socket.hasGivenUp) socket.connect();
    },
  };
}

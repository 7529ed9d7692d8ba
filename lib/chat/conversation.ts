import type { ChatAttachment } from '@/lib/api/agents';
import { http } from '@/lib/api/session';
import { TimedOut } from '@/lib/api/time-limit';
import { logger } from '@/lib/logger';
import { alert } from '@/lib/platform/dialog';
import { createStore } from '@/lib/store';
import { tracker } from '@/lib/tracking/tracker';
import { AgentWebSocket } from './agent-socket';
import { cardFromEvent, pluginFromEvent } from './cards';
import { openEventLog } from './event-log';
import { type ChatMessage, type GeneratedMediaFile, localId, newMessage } from './messages';

export type Opening = {
  sessionId: string;
  userId: number;
  joinId: number | null;
  contextType: string;
  chatMode: string;
  /** What stands there when it opens. */
  messages: ChatMessage[];
  /** Files that come with it, to be sent with the first message. */
  initialFiles?: ChatAttachment[];
  /** Asks for what the server has of it by now. */
  read: () => Promise<ChatMessage[]>;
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

const madeFile = ({
  cos_url = '',
  filename = 'file',
  content_type = 'application/octet-stream',
}: Partial<GeneratedMediaFile>): GeneratedMediaFile => ({ id: localId(), filename, cos_url, content_type });

/** One conversation with an assistant, for as long as its screen is open. */
export function openConversation({
  sessionId,
  userId,
  joinId,
  contextType,
  chatMode,
  messages: first,
  initialFiles = [],
  read,
}: Opening) {
  const messages = createStore(first);
  /** `isLoading` while a reply comes; `hasGivenUp` once the connection won't come back by itself. */
  const stage = createStore({ isLoading: false, isConnecting: true, hasGivenUp: false });
  const madeFiles = createStore(
    first.flatMap(({ role, attachments = [] }): GeneratedMediaFile[] =>
      role === 'assistant' ? attachments.map((file) => madeFile(file)) : [],
    ),
  );
  /** The provider chosen for this page. */
  const provider = createStore('');
  const socket = new AgentWebSocket({ sessionId, userId });
  const log = openEventLog();
  if (first.length) log.note('history', `已有 ${first.length} 条消息`);
  for (const { filename } of initialFiles) log.note('initial_file', filename);
  /** The message into which the reply is written. Its id is that of its turn. */
  let replyId: string | null = null;
  let turn: string | undefined;
  /** The turns that were begun on this page, not on another device. */
  const own = new Set<string>();
  /** Replies that never came, because their question didn't arrive. */
  const lost = new Set<string>();
  /** Called once the server surely has the last message. */
  let hasArrived = () => {};
  /** The last question that didn't arrive, which the learner can send again. */
  const unsent = createStore<{ text: string; files: ChatAttachment[] } | null>(null);

  const be = (next: Partial<ReturnType<typeof stage.get>>) => stage.set({ ...stage.get(), ...next });
  const append = (...rows: ChatMessage[]) => messages.set([...messages.get(), ...rows]);
  const change = (id: string, changed: (row: ChatMessage) => Partial<ChatMessage>) =>
    messages.set(messages.get().map((row) => (row.id === id ? { ...row, ...changed(row) } : row)));
  const write = (content: string | undefined) => {
    if (replyId && content) change(replyId, () => ({ content }));
  };
  function end(error?: string) {
    write(error);
    hasArrived();
    replyId = null;
    be({ isLoading: false });
  }

  function fail(reason: string) {
    const all = messages.get();
    const { content: text = '', attachments: files = [] } =
      all[all.findIndex(({ id }) => id === replyId) - 1] ?? {};
    if (replyId) lost.add(replyId);
    end(`发送失败: ${reason}`);
    unsent.set({ text, files });
  }

  /** Shows the server's messages, and below them those that never reached it. */
  function showStored(rows: ChatMessage[]) {
    const left = messages.get().filter(({ id }, at, all) => lost.has(id) || lost.has(all[at + 1]?.id ?? ''));
    messages.set([...rows, ...left]);
  }
  /** Shows what was said elsewhere, or while nobody here listened. */
  async function readAnew() {
    const rows = await read().catch(() => null);
    if (rows && !replyId) showStored(rows);
  }

  /** After a reconnection the server tells how the last turn stands. */
  async function resume({ answer = '', is_running = false, turn: asked = localId() }: Payload) {
    if (replyId && asked !== replyId) {
      // The server tells of another turn than ours. Whether ours arrived shows in the stored messages.
      const waiting = replyId;
      const rows = await read().catch(() => []);
      if (replyId !== waiting) return;
      if (!rows.some(({ id }) => id === waiting)) return fail('连接中断，请重新发送');
      end();
      return showStored(rows);
    }
    if (!replyId && !is_running) {
      const last = messages.get().findLast(({ role, content }) => role === 'assistant' && content);
      if (answer && last?.content.trim() !== answer.trim()) await readAnew();
      return;
    }
    if (!replyId) {
      if (!messages.get().some(({ id }) => id === asked)) append(newMessage('assistant', { id: asked }));
      turn = asked;
      replyId = asked;
    }
    write(answer);
    if (is_running) be({ isLoading: true });
    else end();
  }

  /** After a reconnection the server sends cards again that may be shown already. */
  const isCard = ({ chatCard, pluginCard }: ChatMessage, id: number | undefined) =>
    id !== undefined && Number((chatCard ?? pluginCard)?._dbId) === id;
  const events: Record<string, (payload: Payload) => void> = {
    token: ({ token = '' }) => replyId && change(replyId, ({ content }) => ({ content: content + token })),
    message: ({ content }) => write(content),
    response: ({ content }) => write(content),
    run_end({ answer }) {
      write(answer);
      end();
    },
    resume,
    error({ message }) {
      const reason = `错误: ${message || '未知错误'}`;
      const before = messages.get().find(({ id }) => id === replyId)?.content;
      end(before ? `${before}\n\n${reason}` : reason);
    },
    plugin_suggest(payload) {
      if (!messages.get().some((row) => isCard(row, payload._db_id)))
        append(newMessage('assistant', { pluginCard: pluginFromEvent(payload) }));
    },
    chat_card(payload) {
      const chatCard = cardFromEvent(payload);
      const shown = messages.get().find((row) => isCard(row, payload._db_id));
      if (shown) change(shown.id, () => ({ chatCard }));
      else append(newMessage('assistant', { chatCard }));
    },
    tool_progress({ tool, type, file }) {
      if (tool !== 'process_file' || type !== 'file_created' || !file?.cos_url) return;
      madeFiles.set([...madeFiles.get(), madeFile(file)]);
    },
  };

  const renewToken = () =>
    http.getFreshAccessToken().then(
      (token) => {
        socket.token = token ?? '';
      },
      (error) => logger.warn('[AgentChat] 续期失败', error),
    );

  // The socket's own errors are passed over: it reconnects by itself, and the reply may still go on.
  socket
    .on('event', (name: string, payload: Payload = {}) => {
      const { message, content, token, answer, tool, reason } = payload;
      log.note(name, message || content || token || answer || tool || reason);
      const isHere = !payload.turn || payload.turn === turn;
      if (isHere || name === 'resume') events[name]?.(payload);
      // A question from another device, or from before this page opened: shown once its answer is complete.
      if (name === 'run_end' && payload.turn && !own.has(payload.turn)) readAnew();
    })
    .on('connected', () => {
      log.note('connected', '已连接');
      be({ isConnecting: false });
    })
    .on('given up', () => be({ hasGivenUp: true }))
    .on('disconnected', () => {
      log.note('disconnected', '连接已断开');
      be({ isConnecting: true, isLoading: false });
      renewToken();
    });

  /** Says something, with files that are there already. Answers its turn once it went out; `arrived` is told later. */
  function sendTurn(text: string, files: ChatAttachment[] = [], arrived = () => {}) {
    const message = text.trim();
    if (!message && !files.length) return null;
    if (!socket.isConnected) {
      alert('未连接', '正在连接中，请稍候...');
      return null;
    }
    log.clear();
    log.note('send', message);
    const attachments = files.length ? files : undefined;
    const reply = newMessage('assistant');
    append(newMessage('user', { content: message, attachments }), reply);
    hasArrived = arrived;
    replyId = reply.id;
    turn = reply.id;
    own.add(turn);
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
      .then(arrived)
      .catch((error: Error) => {
        // Another turn has begun.
        if (replyId !== reply.id) return;
        // A phone that has slept may only have missed the answer.
        if (error instanceof TimedOut) socket.giveUpOn();
        // Once there is a connection again, `resume` tells whether it arrived.
        if (!socket.isConnected) return;
        fail(error.message);
        tracker.trackError('agent_chat', error.message.slice(0, 200), {
          join_id: joinId,
          session_id: sessionId,
        });
      });
    return reply.id;
  }

  return {
    messages,
    stage,
    madeFiles,
    provider,
    unsent,
    log,
    /** A reply is still to come. */
    isWaiting: () => replyId !== null,
    sendTurn,
    change,
    /** Connects, and answers a function that disconnects. */
    start() {
      renewToken().then(() => socket.connect());
      return () => socket.close();
    },
    /** Tries again when the app comes to the front, or the network is back. */
    wake() {
      if (!socket.hasGivenUp) return;
      be({ hasGivenUp: false });
      socket.connect();
    },
  };
}

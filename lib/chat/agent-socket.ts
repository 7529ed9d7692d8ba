import { WS_BASE_URL } from '@/lib/api/roots';
import { TimedOut } from '@/lib/api/time-limit';
import { logger } from '@/lib/logger';

export type AgentFrame =
  | { type: 'req'; id: string; method: string; params: object }
  | { type: 'res'; id: string; ok: boolean; payload?: unknown; error?: string }
  | { type: 'event'; event: string; payload?: unknown };
// biome-ignore lint/suspicious/noExplicitAny: each event brings its own.
type Listener = (...args: any[]) => void;
type Pending = { resolve: (payload: unknown) => void; reject: (error: Error) => void; timer: Timer };
type Timer = ReturnType<typeof setTimeout>;

const MOST_TRIES = 5;
const LONGEST_DELAY = 30_000;
const CHAT_TIMEOUT = 120_000;
const PING_TIMEOUT = 5000;
/** How often it makes sure that there is still somebody at the other end. */
const PULSE = 20_000;
const SILENT = 4000;

let requests = 0;
const nextReqId = () => `r${++requests}_${Date.now()}`;

/**
 * The connection of one open chat. It sends requests and waits for their answers, hands on what the server tells,
 * and comes back by itself after a drop. `token` is read at every try.
 */
export class AgentWebSocket {
  userId: number;
  sessionId: string;
  token: string;
  private socket: WebSocket | null = null;
  private connected = false;
  private tries = 0;
  private timer: Timer | undefined;
  private pulse: ReturnType<typeof setInterval> | undefined;
  private pending = new Map<string, Pending>();
  private listeners = new Map<string, Listener[]>();
  private closed = false;
  private gaveUp = false;

  constructor({ userId, sessionId, token }: { userId?: number; sessionId?: string; token?: string }) {
    this.userId = userId && userId > 0 ? userId : 0;
    this.sessionId = sessionId ?? `ws_${this.userId}_${Date.now()}`;
    this.token = token ?? '';
  }

  get isConnected() {
    return this.connected;
  }
  /** It has tried for long enough, and stays away until `connect` is called. */
  get hasGivenUp() {
    return this.gaveUp;
  }

  /** "connected", "disconnected", "given up", "error", every event of the server by its name, and "event" for all of those. */
  on(name: string, listener: Listener) {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener]);
    return this;
  }
  off(name: string, listener?: Listener) {
    const rest = listener ? this.listeners.get(name)?.filter((one) => one !== listener) : undefined;
    if (rest) this.listeners.set(name, rest);
    else this.listeners.delete(name);
    return this;
  }

  connect() {
    if (this.connected || this.closed) return;
    this.gaveUp = false;
    const address = `${WS_BASE_URL}/ws/agent/${encodeURIComponent(this.sessionId)}`;
    logger.debug('[AgentWS] 连接:', address);
    try {
      const socket = new WebSocket(`${address}?token=${encodeURIComponent(this.token)}`);
      this.socket = socket;
      socket.onopen = () => {
        logger.debug('[AgentWS] 已连接');
        this.connected = true;
        this.tries = 0;
        this.pulse = setInterval(() => this.ping().catch(() => this.giveUpOn(socket)), PULSE);
        this.emit('connected');
      };
      socket.onmessage = ({ data }) => this.receive(String(data));
      socket.onerror = (error) => {
        // Closing a socket that is still connecting counts as an error, too.
        if (this.closed) return;
        logger.error('[AgentWS] 错误:', this.withoutToken(error));
        this.emit('error', error);
      };
      socket.onclose = ({ code, reason }) => this.lose(code, reason);
    } catch (error) {
      logger.error('[AgentWS] 创建失败:', this.withoutToken(error));
      this.comeBack();
    }
  }

  sendChat(params: { message: string; user_id?: number; session_id?: string } & Record<string, unknown>) {
    const named = {
      ...params,
      user_id: params.user_id ?? this.userId,
      session_id: params.session_id ?? this.sessionId,
    };
    return this.request('chat', named, CHAT_TIMEOUT);
  }
  ping() {
    return this.request('ping', {}, PING_TIMEOUT);
  }

  /** For good. */
  close() {
    this.closed = true;
    clearTimeout(this.timer);
    this.socket?.close();
    this.socket = null;
    this.connected = false;
  }

  private request(method: string, params: object, timeout: number) {
    return new Promise<unknown>((resolve, reject) => {
      if (!this.connected || !this.socket) return reject(new Error('WebSocket 未连接'));
      const id = nextReqId();
      const timer = setTimeout(() => {
        this.pending.delete(id);
        reject(new TimedOut());
      }, timeout);
      this.pending.set(id, { resolve, reject, timer });
      this.socket.send(JSON.stringify({ type: 'req', id, method, params } satisfies AgentFrame));
    });
  }

  private receive(text: string) {
    let frame: AgentFrame;
    try {
      frame = JSON.parse(text);
    } catch {
      return logger.warn('[AgentWS] 非 JSON 消息:', text);
    }
    if (frame?.type === 'event') {
      this.emit('event', frame.event, frame.payload);
      this.emit(frame.event, frame.payload);
    }
    if (frame?.type !== 'res') return;
    const asked = this.pending.get(frame.id);
    if (!asked) return;
    clearTimeout(asked.timer);
    this.pending.delete(frame.id);
    if (frame.ok) asked.resolve(frame.payload);
    else asked.reject(new Error(frame.error || '请求失败'));
  }

  private lose(code: number, reason: string) {
    logger.debug(`[AgentWS] 断开 code=${code}`);
    clearInterval(this.pulse);
    this.connected = false;
    this.socket = null;
    this.emit('disconnected', code, reason);
    const waiting = [...this.pending.values()];
    this.pending.clear();
    for (const { timer, reject } of waiting) {
      clearTimeout(timer);
      reject(new Error('WebSocket 断开'));
    }
    this.comeBack();
  }

  /** Nothing comes from there any more, and a browser would take minutes to say so. */
  giveUpOn(socket = this.socket) {
    if (!socket || socket !== this.socket) return;
    socket.onmessage = () => {};
    socket.onclose = () => {};
    socket.close();
    this.lose(SILENT, '');
  }

  private comeBack() {
    if (this.closed) return;
    this.gaveUp = this.tries >= MOST_TRIES;
    if (this.gaveUp) {
      logger.warn('[AgentWS] 达到最大重连次数，停止重连');
      return this.emit('given up');
    }
    const delay = Math.min(1000 * 2 ** this.tries, LONGEST_DELAY);
    this.tries++;
    logger.debug(`[AgentWS] ${delay}ms 后重连（第 ${this.tries} 次）`);
    this.timer = setTimeout(() => this.connect(), delay);
  }

  private emit(name: string, ...args: unknown[]) {
    for (const listener of this.listeners.get(name) ?? [])
      try {
        listener(...args);
      } catch (error) {
        logger.error(`[AgentWS] listener error (${name}):`, error);
      }
  }

  /** The address of the connection holds the sign-in, and some errors quote it. */
  private withoutToken(error: unknown) {
    const { message = '' } = Object(error) as { message?: string };
    const token = encodeURIComponent(this.token);
    return token ? message.replaceAll(token, '***') : message;
  }
}

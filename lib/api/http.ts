import { logger } from '@/lib/logger';
import type { UserInfo } from '@/lib/person';

export const TOKEN_KEY = 'access_token';
export const REFRESH_TOKEN_KEY = 'refresh_token';
export const USER_INFO_KEY = 'user_info';
export const AUTH_NOTICE_KEY = 'auth_notice';
export const DEV_AUTH_SLOT_PREFIX = 'dev_auth_slot_';
const DEVICE_ID_KEY = 'quorvel_device_id';

export const SIGN_IN_AGAIN = '登录后可使用完整功能哦';
const REFRESH_TIMEOUT = 30_000;

type Keep = {
  getItem: (key: string) => Promise<string | null>;
  setItem: (key: string, value: string) => Promise<unknown>;
  removeItem: (key: string) => Promise<unknown>;
};
export type LoginResponse = {
  success?: boolean;
  message?: string;
  access_token?: string;
  refresh_token?: string;
  user?: UserInfo;
  is_new_user?: boolean;
  default_guide_course_id?: number | null;
};
type DevAuthSlot = { access_token: string; refresh_token?: string; user: UserInfo };
type RequestErrorInfo = { endpoint: string; method: string; status?: number };
export type RequestErrorListener = (errorType: string, message: string, info: RequestErrorInfo) => void;
type Options = { method?: string; headers?: Record<string, string>; body?: string };

type Config = {
  apiBaseUrl: string;
  storage: Keep;
  secureStorage: Keep;
  fetchImpl: typeof fetch;
  newDeviceId: () => string;
  /** Told of every change of the signed-in person, and of the reason where the server has ended the sign-in. */
  onPerson?: (user: UserInfo | null, reason?: string) => void;
  onRequestError?: RequestErrorListener;
  enableApiLog?: boolean;
};

/** A call that failed. Its message is what the learner reads; `status` is 0 when no answer came. */
export class ApiError extends Error {
  constructor(
    message: string,
    readonly status = 0,
    /** What the refusal says beside its text. */
    readonly fields: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

/** A token to send, none, or the reason why none could be had just now. */
type Renewal = { token: string | null; failure?: string };

export function createQuorvelHttp(config: Config) {
  const { apiBaseUrl, storage, secureStorage, fetchImpl, onPerson, enableApiLog = true } = config;
  const log = (line: string) => enableApiLog && logger.warn(line);
  const quietly = (failure: string, work: () => Promise<unknown>) =>
    work().catch((error) => logger.error(failure, error));

  // Earlier installations kept secrets in the plain store: whoever reads one moves it, and every write or
  // removal also clears the plain copy.
  const secrets = {
    async get(key: string) {
      const kept = await secureStorage.getItem(key);
      if (kept !== null) return kept;
      const plain = await storage.getItem(key);
      if (plain !== null) await secrets.set(key, plain);
      return plain;
    },
    async set(key: string, value: string) {
      await secureStorage.setItem(key, value);
      await storage.removeItem(key);
    },
    remove: (key: string) => Promise.all([secureStorage.removeItem(key), storage.removeItem(key)]),
  };

  const getAccessToken = () => secrets.get(TOKEN_KEY).catch(() => null);
  const getRefreshToken = () => secrets.get(REFRESH_TOKEN_KEY).catch(() => null);
  const setAccessToken = (token: string) => quietly('保存 Token 失败:', () => secrets.set(TOKEN_KEY, token));
  const setRefreshToken = (token: string) =>
    quietly('保存 Refresh Token 失败:', () => secrets.set(REFRESH_TOKEN_KEY, token));

  async function getUserInfo(): Promise<UserInfo | null> {
    try {
      return JSON.parse((await storage.getItem(USER_INFO_KEY)) ?? 'null');
    } catch {
      return null;
    }
  }
  async function setUserInfo(user: UserInfo) {
    await quietly('保存用户信息失败:', () => storage.setItem(USER_INFO_KEY, JSON.stringify(user)));
    onPerson?.(user);
  }

  /** A store that fails on the way leaves the person signed in, and able to try again. */
  const forget = (reason?: string) =>
    quietly('清除登录状态失败:', async () => {
      await secrets.remove(REFRESH_TOKEN_KEY);
      await secrets.remove(TOKEN_KEY);
      await storage.removeItem(USER_INFO_KEY);
      onPerson?.(null, reason);
    });

  async function keep({ access_token, refresh_token, user }: LoginResponse) {
    if (access_token) await setAccessToken(access_token);
    if (refresh_token) await setRefreshToken(refresh_token);
    if (user) await setUserInfo(user);
  }

  async function expire(notice: string) {
    await quietly('保存登录提示失败:', () => storage.setItem(AUTH_NOTICE_KEY, notice));
    await forget(notice);
  }

  let changes: Promise<unknown> = Promise.resolve();
  /** The sign-in changes once at a time: a refresh can't keep its tokens while somebody signs out. */
  function inTurn<Result>(change: () => Promise<Result>): Promise<Result> {
    const turn = changes.then(change);
    changes = turn.catch(() => {});
    return turn;
  }

  async function consumeAuthNotice() {
    try {
      const notice = await storage.getItem(AUTH_NOTICE_KEY);
      if (notice !== null) await storage.removeItem(AUTH_NOTICE_KEY);
      return notice;
    } catch {
      return null;
    }
  }

  let deviceId: Promise<string> | undefined;
  async function readDeviceId() {
    const kept = (await storage.getItem(DEVICE_ID_KEY).catch(() => null))?.trim().slice(0, 128);
    if (kept) return kept;
    const made = config.newDeviceId().slice(0, 128);
    await quietly('[API] 保存 device_id 失败:', () => storage.setItem(DEVICE_ID_KEY, made));
    return made;
  }
  async function getClientDeviceHeaders() {
    deviceId ??= readDeviceId();
    return { 'X-Client-Platform': 'app', 'X-Device-Id': await deviceId };
  }

  /** One send with its time limit, which covers the reading of the answer as well. */
  async function send(url: string, options: Options, signal: AbortSignal) {
    const answer = await fetchImpl(url, { ...options, signal });
    return { status: answer.status, ok: answer.ok, text: answer.status === 204 ? '' : await answer.text() };
  }

  let refreshing: Promise<Renewal> | undefined;
  function renew(): Promise<Renewal> {
    refreshing ??= refreshOnce().finally(() => {
      refreshing = undefined;
    });
    return refreshing;
  }

  async function refreshOnce(): Promise<Renewal> {
    const sent = await getRefreshToken();
    if (!sent) return { token: null };
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), REFRESH_TIMEOUT);
    try {
      const answer = await send(
        `${apiBaseUrl}/users/refresh`,
        {
          method: 'POST',
          headers: { 'Content-Type': 'application/json', ...(await getClientDeviceHeaders()) },
          body: JSON.stringify({ refresh_token: sent }),
        },
        limit.signal,
      );
      if (!answer.ok && answer.status !== 401)
        return { token: null, failure: errorText(answer) || `请求失败: ${answer.status}` };
      const reply: LoginResponse = answer.ok ? JSON.parse(answer.text) : {};
      return await inTurn(async () => {
        // Somebody signed out, or in as another, while the answer was on its way: it is no longer theirs.
        if ((await getRefreshToken()) !== sent) return { token: await getAccessToken() };
        if (reply.access_token) await keep(reply);
        else await expire((!answer.ok && errorText(answer)) || SIGN_IN_AGAIN);
        return { token: reply.access_token ?? null };
      });
    } catch (error) {
      logger.error('[API] 刷新 Token 失败:', error);
      return { token: null, failure: limit.signal.aborted ? TIMED_OUT : lostConnection(apiBaseUrl) };
    } finally {
      clearTimeout(timer);
    }
  }

  async function freshToken(): Promise<Renewal> {
    const token = await getAccessToken();
    return token && !isTokenExpired(token, 60) ? { token } : renew();
  }

  async function request<Answer>(
    endpoint: string,
    options: Options = {},
    timeoutMs = 30_000,
  ): Promise<Answer> {
    const method = (options.method ?? 'GET').toUpperCase();
    const path = withoutQuery(endpoint);
    const started = Date.now();
    const took = () => `(${Date.now() - started}ms)`;
    const report = (errorType: string, message: string, status?: number) => {
      const info = { endpoint: path, method };
      try {
        config.onRequestError?.(errorType, message, status === undefined ? info : { ...info, status });
      } catch {}
    };
    log(`[API] → ${method} ${path}`);

    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(), timeoutMs);
    const sendWith = async (token: string | null) => {
      const headers = {
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
        ...(await getClientDeviceHeaders()),
        ...options.headers,
      };
      return send(apiBaseUrl + endpoint, { ...options, headers }, limit.signal);
    };

    try {
      let { token, failure } = shouldPreRefreshToken(endpoint)
        ? await freshToken()
        : { token: await getAccessToken() };
      if (failure) throw new ApiError(failure);
      let answer = await sendWith(token);
      if (answer.status === 401) {
        log(`[API] ← 401 ${path} ${took()} - 未授权，尝试自动续期`);
        const renewed = await renew();
        if (renewed.failure) throw new ApiError(renewed.failure);
        if (renewed.token) {
          token = renewed.token;
          answer = await sendWith(token);
        }
        if (answer.status === 401) {
          log(`[API] ← 401 ${path} ${took()} - 续期失败`);
          await inTurn(async () => {
            const stored = await getAccessToken();
            if (!stored || stored === token) await expire(SIGN_IN_AGAIN);
          });
          throw new ApiError(SIGN_IN_AGAIN, 401);
        }
      }
      if (!answer.ok) {
        const text = errorText(answer);
        log(`[API] ← ${answer.status} ${path} ${took()} - 错误: ${text}`);
        report('http', text || `HTTP ${answer.status}`, answer.status);
        throw refusalOf(answer, `请求失败: ${answer.status}`);
      }
      log(`[API] ← ${answer.status} ${path} ${took()} - 成功`);
      return answer.status === 204 ? (undefined as Answer) : JSON.parse(answer.text);
    } catch (error) {
      if (error instanceof ApiError) throw error;
      if (limit.signal.aborted) {
        log(`[API] ← TIMEOUT ${path} ${took()}`);
        report('timeout', `请求超时 ${timeoutMs}ms`);
        throw new ApiError(TIMED_OUT);
      }
      const message = (error instanceof Error && error.message) || 'unknown network error';
      log(`[API] ← ERROR ${path} ${took()} - ${message}`);
      report('network', message);
      // A broken answer is the server's fault; anything else means that none came through.
      if (error instanceof SyntaxError) throw error;
      throw new ApiError(lostConnection(apiBaseUrl + path));
    } finally {
      clearTimeout(timer);
    }
  }

  const slotKey = (slot: number) => `${DEV_AUTH_SLOT_PREFIX}${slot}`;
  async function loadDevAuthSlot(slot: number): Promise<DevAuthSlot | null> {
    try {
      const kept = JSON.parse((await secrets.get(slotKey(slot))) ?? 'null');
      return kept?.access_token && kept.user ? kept : null;
    } catch {
      return null;
    }
  }
  const slotWork = async (name: string, work: () => Promise<boolean>) => {
    try {
      return await work();
    } catch (error) {
      logger.error(`[API] ${name} 失败:`, error);
      return false;
    }
  };

  return {
    apiBaseUrl,
    getAccessToken,
    setAccessToken,
    getRefreshToken,
    setRefreshToken,
    getUserInfo,
    setUserInfo,
    clearAuthState: () => inTurn(() => forget()),
    consumeAuthNotice,
    persistLoginResponse: (reply: LoginResponse) => inTurn(() => keep(reply)),
    getFreshAccessToken: async () => (await freshToken()).token,
    refreshAccessToken: async () => (await renew()).token,
    isLoggedIn: async () => Boolean((await freshToken()).token),
    request,
    requestLong: <Answer>(endpoint: string, options?: Options) =>
      request<Answer>(endpoint, options, LONG_TIMEOUT),
    loadDevAuthSlot,
    saveDevAuthSlot: (slot: number) =>
      slotWork('saveDevAuthSlot', async () => {
        const [access_token, refresh_token, user] = await Promise.all([
          getAccessToken(),
          getRefreshToken(),
          getUserInfo(),
        ]);
        if (!access_token || !user) return false;
        const kept = { access_token, refresh_token: refresh_token ?? undefined, user };
        await secrets.set(slotKey(slot), JSON.stringify(kept));
        return true;
      }),
    applyDevAuthSlot: (slot: number) =>
      slotWork('applyDevAuthSlot', async () => {
        const kept = await loadDevAuthSlot(slot);
        if (!kept) return false;
        await secrets.set(TOKEN_KEY, kept.access_token);
        if (kept.refresh_token) await secrets.set(REFRESH_TOKEN_KEY, kept.refresh_token);
        else await secrets.remove(REFRESH_TOKEN_KEY);
        await setUserInfo(kept.user);
        return true;
      }),
    clearDevAuthSlot: async (slot: number) => {
      await quietly('[API] clearDevAuthSlot 失败:', () => secrets.remove(slotKey(slot)));
    },
  };
}

export const LONG_TIMEOUT = 120_000;
const TIMED_OUT = '请求超时，请检查网络连接';
const lostConnection = (url: string) => `网络请求失败，请检查域名/HTTPS/证书: ${url}`;
const withoutQuery = (endpoint: string) => endpoint.split('?', 1)[0] ?? '';

const shouldPreRefreshToken = (endpoint: string) =>
  !['/users/send-code', '/users/login', '/users/refresh'].some((start) => endpoint.startsWith(start));

/** A token that can't be read, or that names no end, counts as good until the server refuses it. */
function isTokenExpired(token: string, margin: number) {
  const exp = decodeJwtPayload(token)?.exp;
  return typeof exp === 'number' && exp <= Math.floor(Date.now() / 1000) + margin;
}

function decodeJwtPayload(token: string): { exp?: unknown } | null {
  try {
    const part = token.split('.')[1] ?? '';
    const padded = part
      .replace(/-/g, '+')
      .replace(/_/g, '/')
      .padEnd(Math.ceil(part.length / 4) * 4, '=');
    return JSON.parse(atob(padded));
  } catch {
    return null;
  }
}

/** What the server says of a refusal, as one line; empty when it says nothing. */
export function errorText({ status, text }: { status: number; text: string }): string {
  if (!text) return '';
  try {
    const body = JSON.parse(text);
    const detail = body.detail;
    if (!detail) return body.message ? String(body.message) : JSON.stringify(body);
    if (typeof detail === 'string') return detail;
    if (Array.isArray(detail)) return detail.map((entry) => entry?.msg ?? JSON.stringify(entry)).join('; ');
    return JSON.stringify(detail);
  } catch {
    return `请求失败: ${status}`;
  }
}

export function refusalOf(answer: { status: number; text: string }, otherwise: string) {
  let fields: Record<string, unknown> = {};
  try {
    fields = { ...JSON.parse(answer.text) };
  } catch {}
  return new ApiError(errorText(answer) || otherwise, answer.status, fields);
}

/** One plain call without token or headers of its own. Only the wait for the answer's head is bounded. */
export async function fetchWithTimeout(url: string, options: RequestInit = {}, timeoutMs = 15_000) {
  const limit = new AbortController();
  const stop = () => limit.abort();
  const timer = setTimeout(stop, timeoutMs);
  if (options.signal?.aborted) stop();
  options.signal?.addEventListener('abort', stop);
  try {
    return await fetch(url, { ...options, signal: limit.signal });
  } catch (error) {
    throw limit.signal.aborted ? new Error(`请求超时（${timeoutMs}ms）`) : error;
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', stop);
  }
}

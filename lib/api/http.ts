/*
 * Builds the client that sends calls to the server, adds tokens and device headers, and turns
 * failures into `ApiError`. `request` gives a POST a name, `send` sets the time limit and words
 * the failures, and `sendRequest` does the bare exchange. Renewal uses `sendRequest` directly,
 * since going through `request` would ask for a valid token in order to get one. All calls of one
 * client share its sign-in, its renewal and its named calls.
 */
import { logger } from '@/lib/logger';
import { keepDebugSlots } from '@/lib/sign-in/debug-slots';
import { keepSignIn, type SignInStores } from '@/lib/sign-in/kept';
import { renewTokens } from '@/lib/sign-in/renewal';
import { nameDevice } from './device-id';
import { ApiError, extractErrorDetail, LOST_CONNECTION, refusalOf } from './error';
import { nameCalls, type PassOn } from './retries';
import { TimedOut, withinTime } from './time-limit';

type RequestErrorInfo = { endpoint: string; method: string; status?: number };
export type RequestErrorListener = (errorType: string, message: string, info: RequestErrorInfo) => void;
type Options = { method?: string; headers?: Record<string, string>; body?: string };
type Config = SignInStores & {
  apiBaseUrl: string;
  fetchImpl: typeof fetch;
  newId: () => string;
  passOn?: PassOn;
  onRequestError?: RequestErrorListener;
  enableApiLog?: boolean;
};

export const LONG_TIMEOUT = 120_000;
/** For what others wait behind: a page, or the next answer. */
export const SHORT_TIMEOUT = 10_000;

/** The client through which everything reaches the server, in the name of whoever is signed in. */
export function createQuorvelHttp(config: Config) {
  const { apiBaseUrl, fetchImpl, onRequestError, passOn = () => null, enableApiLog = true } = config;
  const getClientDeviceHeaders = nameDevice(config.storage, config.newId);
  const calls = nameCalls(config.newId, passOn);
  const signIn = keepSignIn(config);
  const tokens = renewTokens(signIn, (refresh_token, signal) =>
    sendRequest('/users/refresh', { method: 'POST', body: JSON.stringify({ refresh_token }) }, signal),
  );

  // The caller's headers are spread last and win over those set here. The body is read under the
  // same signal, so a slow one falls within the time limit too; a 204 has none and becomes ''.
  async function sendRequest(endpoint: string, { headers, ...options }: Options, signal: AbortSignal) {
    const answer = await fetchImpl(apiBaseUrl + endpoint, {
      ...options,
      headers: {
        'Content-Type': 'application/json',
        ...(await getClientDeviceHeaders()),
        // What was done earlier is told with its time, and the device's clock may be wrong.
        'X-Device-Time': String(Date.now()),
        ...headers,
      },
      signal,
    });
    return { status: answer.status, ok: answer.ok, text: answer.status === 204 ? '' : await answer.text() };
  }

  // Endpoint and body together tell whether two POSTs are the same: '/plans' with body '一' and
  // with '二' get different names. Other methods, and the calls for signing in, go without one.
  const request = <Answer>(endpoint: string, options: Options = {}, timeoutMs = 30_000): Promise<Answer> =>
    options.method === 'POST' && shouldPreRefreshToken(endpoint)
      ? calls.byName(`${endpoint} ${options.body ?? ''}`, (name) => send(endpoint, options, timeoutMs, name))
      : send(endpoint, options, timeoutMs);

  async function send<Answer>(
    endpoint: string,
    options: Options,
    timeoutMs: number,
    name = '',
  ): Promise<Answer> {
    const { log, reportError } = observe(endpoint, options);

    async function ask(signal: AbortSignal) {
      // Has three states: undefined before anything was sent, null for a call sent as a guest,
      // otherwise the token last used.
      let used: string | null | undefined;
      // Has to be read before `withToken`, because a renewal that is refused clears the sign-in,
      // and then nobody could tell that the call was a learner's.
      const isTheirs = name && (await signIn.getAccessToken());
      // The function may run twice, first with the token at hand and again with a renewed one
      // after a 401, so it must build its headers afresh each time.
      const answer = await tokens.withToken(async (token) => {
        // Their sign-in has just ended. Guests may send some things too, but this isn't a guest's.
        if (isTheirs && !token) return { status: 401, ok: false, text: '' };
        const isFirst = used === undefined;
        used = token;
        // An empty `name` spreads to nothing, so no empty key is sent.
        const headers = { ...bearer(token), ...(name && { 'Idempotency-Key': name }), ...options.headers };
        const answer = await sendRequest(endpoint, { ...options, headers }, signal);
        if (isFirst && answer.status === 401) log(401, '未授权，尝试自动续期');
        return answer;
      }, !shouldPreRefreshToken(endpoint) && signIn.getAccessToken);
      if (answer.status !== 401) return answer;
      log(401, '续期失败');
      // `endRefused` is told which token was refused, since another may have been stored
      // meanwhile.
      throw new ApiError(await signIn.endRefused(used), 401);
    }

    try {
      const answer = await withinTime(timeoutMs, ask);
      if (!answer.ok) {
        const text = extractErrorDetail(answer);
        log(answer.status, `错误: ${text}`);
        // `text` is '' for an empty body, so a bare 500 is reported as "HTTP 500".
        reportError('http', text || `HTTP ${answer.status}`, answer.status);
        throw refusalOf(answer, `请求失败: ${answer.status}`);
      }
      log(answer.status, '成功');
      // Must stay inside the `try`: a body that isn't JSON throws here and is told as a lost
      // connection.
      return answer.status === 204 ? (undefined as Answer) : JSON.parse(answer.text);
    } catch (error) {
      if (error instanceof TimedOut) {
        log('TIMEOUT');
        reportError('timeout', `请求超时 ${timeoutMs}ms`);
      }
      // Refusals already have their words and their report; without this line they would be
      // reported again as network failures.
      if (error instanceof ApiError) throw error;
      const message = (error instanceof Error && error.message) || 'unknown network error';
      log('ERROR', message);
      reportError('network', message);
      // A page in place of the answer comes from the network too, as that of a hotel that asks for a password.
      throw new ApiError(`${LOST_CONNECTION}: ${apiBaseUrl}${withoutQuery(endpoint)}`);
    }
  }

  /** Writes one call's way into the log, and tells of its failure. */
  function observe(endpoint: string, { method: wanted = 'GET' }: Options) {
    const method = wanted.toUpperCase();
    // Both log and listener get the path alone, so that what a query asks for doesn't end up in
    // either.
    const path = withoutQuery(endpoint);
    const started = Date.now();
    if (enableApiLog) logger.warn(`[API] → ${method} ${path}`);
    return {
      log(outcome: string | number, words?: string) {
        const line = `[API] ← ${outcome} ${path} (${Date.now() - started}ms)`;
        if (enableApiLog) logger.warn(words ? `${line} - ${words}` : line);
      },
      reportError(errorType: string, message: string, status?: number) {
        const info = { endpoint: path, method };
        // A listener that throws must not take the place of the call's own error.
        try {
          onRequestError?.(errorType, message, status === undefined ? info : { ...info, status });
        } catch {}
      },
    };
  }

  return {
    apiBaseUrl,
    ...signIn,
    ...tokens,
    ...keepDebugSlots(config, signIn),
    byName: calls.byName,
    lostSoFar: calls.lostSoFar,
    forgetCalls: calls.forget,
    request,
    requestLong: <Answer>(endpoint: string, options?: Options) =>
      request<Answer>(endpoint, options, LONG_TIMEOUT),
  };
}

/**
 * Neither null nor an empty token yields a header, so a guest's call goes out without one.
 */
export const bearer = (token: string | null): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {};

/**
 * '/a?secret=1' becomes '/a'; a path without a query stays as it is.
 */
const withoutQuery = (endpoint: string) => endpoint.split('?', 1)[0] ?? '';

/** Signing in goes out with whatever token is stored. */
const shouldPreRefreshToken = (endpoint: string) =>
  !['/users/send-code', '/users/login', '/users/refresh'].some((start) => endpoint.startsWith(start));

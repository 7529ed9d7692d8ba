/*
 * Tests the HTTP client against a fake server and two stores in memory. Each test sets `answer`,
 * which decides the reply to a call, and then looks at `sent`, the list of calls in the order they
 * went out, and at what the stores still hold. The cases cover renewal of tokens, the end of a
 * sign-in, the names that repeated calls carry, time limits and the wording of errors. Stores,
 * list and client are made anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { extractErrorDetail, SIGN_IN_AGAIN } from './error';
import { createQuorvelHttp } from './http';
import type { PassOn } from './retries';

type Sent = { path: string; token: string | null; name?: string | null };
type Reply = { status?: number; body?: unknown };

/**
 * Only the middle part carries anything: `exp` in whole seconds, as in a JWT. `tokenUntil(30)`
 * ends half a minute from now, which the tests below count as about to end.
 */
const tokenUntil = (seconds: number) =>
  `x.${btoa(JSON.stringify({ exp: Math.floor(Date.now() / 1000) + seconds }))}.x`;
const [FRESH, STALE, RENEWED] = [tokenUntil(3600), tokenUntil(30), tokenUntil(7200)];

const shelf = () => {
  const kept = new Map<string, string>();
  return {
    kept,
    getItem: async (key: string) => kept.get(key) ?? null,
    setItem: async (key: string, value: string) => kept.set(key, value),
    removeItem: async (key: string) => kept.delete(key),
  };
};

let plain = shelf();
let secure = shelf();
let sent: Sent[] = [];
let answer: (call: Sent) => Reply | Promise<Reply>;
const reported = vi.fn();
let ids = 0;
/**
 * `client` is hoisted, but it reads `plain`, `secure` and `reported` when called, so this line has
 * to stay below them.
 */
let http = client();

function client(passOn?: PassOn) {
  return createQuorvelHttp({
    passOn,
    apiBaseUrl: 'https://test/api/v1',
    storage: plain,
    secureStorage: secure,
    fetchImpl: async (url, options) => {
      const headers = new Headers(options?.headers);
      const call = {
        path: String(url).replace('https://test/api/v1', ''),
        name: headers.get('idempotency-key'),
        token: headers.get('authorization')?.replace('Bearer ', '') ?? null,
      };
      sent.push(call);
      // Like the real `fetch`, the fake rejects once its signal is aborted. Without this, an
      // answer that never comes would keep the call open beyond its time limit.
      const aborted = new Promise<never>((_, reject) =>
        options?.signal?.addEventListener('abort', () => reject(new Error('aborted'))),
      );
      const { status = 200, body = {} } = await Promise.race([answer(call), aborted]);
      // A string goes out as it is, so a test can send a page or nothing at all. Don't use 204
      // here: `Response` refuses a body with that status, even an empty one.
      return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status });
    },
    // The count runs on across tests and clients, so two equal names always mean that a name was
    // reused.
    newId: () => `id ${++ids}`,
    onRequestError: reported,
    enableApiLog: false,
  });
}

const signIn = (access: string, refresh = 'refresh-1') => {
  secure.kept.set('access_token', access);
  secure.kept.set('refresh_token', refresh);
  plain.kept.set('user_info', '{"id":1}');
};
const isRefresh = ({ path }: Sent) => path === '/users/refresh';
const renewed = { body: { access_token: RENEWED, refresh_token: 'refresh-2' } };

// The stores must be replaced before `client()` runs, since the client keeps the ones it is given.
beforeEach(() => {
  [plain, secure, sent] = [shelf(), shelf(), []];
  reported.mockClear();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  http = client();
});

test('calls with a token about to end share one refresh and go out with the new one', async () => {
  signIn(STALE);
  answer = (call) => (isRefresh(call) ? renewed : {});
  await Promise.all(['/a', '/b', '/c', '/d', '/e'].map((path) => http.request(path)));
  expect(sent.filter(isRefresh)).toHaveLength(1);
  // All five waited for the renewal: none went out with the old token.
  expect(sent.filter((call) => !isRefresh(call)).map(({ token }) => token)).toEqual(Array(5).fill(RENEWED));
  expect(secure.kept.get('refresh_token')).toBe('refresh-2');
});

test('a refused token is renewed and the call sent once more', async () => {
  signIn(FRESH);
  // The first token has an hour left, so nothing is renewed ahead; the 401 alone sets off the
  // refresh.
  answer = (call) => (isRefresh(call) ? renewed : { status: call.token === RENEWED ? 200 : 401 });
  await http.request('/a');
  expect(sent.map(({ path }) => path)).toEqual(['/a', '/users/refresh', '/a']);
});

// `http` is read inside the functions because the table is built before `beforeEach` puts a new
// client in place. The last column is the token that should be left.
test.each([
  ['signs out', () => http.clearAuthState(), null],
  ['signs in as another', () => http.persistLoginResponse({ access_token: 'b', refresh_token: 'b' }), 'b'],
])('a refresh that ends after somebody %s changes nothing', async (_, leave, left) => {
  // Neither a late success nor a late refusal may touch the state that came after it.
  for (const reply of [renewed, { status: 401 }]) {
    signIn(STALE);
    let finish = (_: Reply) => {};
    answer = () => new Promise((resolve) => (finish = resolve));
    const refreshing = http.refreshAccessToken();
    // `finish` resolves the reply only once the refresh has reached the fake server; before that
    // it does nothing.
    await vi.waitFor(() => expect(sent.some(isRefresh)).toBe(true));
    await leave();
    finish(reply);
    expect(await refreshing).toBe(left);
    expect(secure.kept.get('access_token') ?? null).toBe(left);
    // Otherwise the wait in the second round would be met by the first round's refresh.
    sent = [];
  }
});

// Here the server has already answered and the writing is under way. The sign-out must have the
// last word, whichever write ends later.
test('who signs out while renewed tokens are being kept stays signed out', async () => {
  signIn(STALE);
  answer = () => renewed;
  let goOn = () => {};
  const slow = new Promise<void>((resolve) => (goOn = resolve));
  const keep = vi.spyOn(secure, 'setItem').mockImplementation(async (key, value) => {
    await slow;
    return secure.kept.set(key, value);
  });
  const refreshing = http.refreshAccessToken();
  await vi.waitFor(() => expect(keep).toHaveBeenCalled());
  const leaving = http.clearAuthState();
  // The timer fires after the sign-out has started, so the held writes and the sign-out really
  // overlap.
  setTimeout(goOn);
  await Promise.all([refreshing, leaving]);
  expect([secure.kept.size, plain.kept.has('user_info')]).toEqual([0, false]);
});

test('what is tried again after its answer got lost goes by the same name, and anything else by another', async () => {
  signIn(FRESH);
  let isLost = true;
  answer = () => (isLost ? Promise.reject(new TypeError('Failed to fetch')) : {});
  const make = (title: string) => http.request('/plans', { method: 'POST', body: title });
  await expect(make('一')).rejects.toThrow('网络请求失败');
  isLost = false;
  // The second '一' follows a loss and takes over its name. That one is answered, so the third is a
  // new wish and gets a new name.
  for (const title of ['二', '一', '一']) await make(title);
  const [lost, other, again, anew] = sent.map(({ name }) => name);
  expect(again).toBe(lost);
  expect(new Set([lost, other, anew]).size).toBe(3);
});

// `lostSoFar` marks a moment and returns a function that settles what was lost up to then. A loss
// after the mark, or one repeated after it, keeps its name.
test('what got lost is meant anew once something that was begun after it has gone well', async () => {
  signIn(FRESH);
  const lose = () => {
    answer = () => Promise.reject(new TypeError('Failed to fetch'));
    return http.request('/plans', { method: 'POST' }).catch(() => sent.at(-1)?.name);
  };
  const begunBefore = http.lostSoFar();
  const lost = await lose();
  begunBefore();
  const begunAfter = http.lostSoFar();
  expect(await lose()).toBe(lost);
  // The same call was lost again after this mark was taken, so its name stays.
  begunAfter();
  expect(await lose()).toBe(lost);
  http.lostSoFar()();
  expect(await lose()).not.toBe(lost);
});

test('what was under way when the page was loaded anew keeps its name, too', async () => {
  signIn(FRESH);
  let left = () => '[]';
  // Stands in for what outlives a page: each new client gets what the one before it still had
  // open, and leaves its own function for the next.
  const passOn: PassOn = (_, whatIsLeft) => {
    const before = left();
    left = whatIsLeft;
    return before;
  };
  const save = (http: ReturnType<typeof client>, title: string) =>
    http.request('/plans', { method: 'POST', body: title });
  const before = client(passOn);
  answer = () => ({});
  await save(before, '一');
  answer = () => new Promise(() => {});
  // Not awaited, as its answer never comes; this is the call that the reload cuts off.
  save(before, '二');
  await vi.waitFor(() => expect(sent).toHaveLength(2));
  const after = client(passOn);
  answer = () => ({});
  for (const title of ['一', '二', '二']) await save(after, title);
  const names = sent.map(({ name }) => name);
  expect(names[3]).toBe(names[1]);
  // Five calls with four names: only the first '二' after the reload shares one, with the call that
  // was cut off.
  expect(new Set(names).size).toBe(4);
  answer = () => Promise.reject(new TypeError('Failed to fetch'));
  await expect(save(after, '三')).rejects.toThrow();
  expect(left()).toContain('三');
  after.forgetCalls();
  expect(left()).toBe('[]');
  await expect(save(after, '四')).rejects.toThrow();
  // A client must also be able to forget what it merely took over from the one before.
  client(passOn).forgetCalls();
  expect(left()).toBe('[]');
});

test('only a refresh that the server refuses ends the sign-in', async () => {
  signIn(STALE);
  answer = () => ({ status: 502, body: { detail: '维护中' } });
  await expect(http.request('/a')).rejects.toThrow('维护中');
  answer = () => Promise.reject(new TypeError('Failed to fetch'));
  await expect(http.request('/a')).rejects.toThrow('网络请求失败');
  expect(await http.getAccessToken()).toBe(STALE);

  const refused = { status: 401, body: { detail: '已在别处登录' } };
  answer = (call) => (isRefresh(call) ? refused : { status: call.path === '/public' ? 200 : 401 });
  await expect(http.request('/public', { method: 'POST' })).rejects.toThrow('已在别处登录');
  // The server would have taken the POST from a guest, yet it wasn't sent: it was begun in the
  // name of somebody whose sign-in had just ended.
  expect(sent.every(({ path }) => path !== '/public')).toBe(true);
  signIn(STALE);
  // A GET carries no name, so it may go on as a guest's once the sign-in has ended.
  await http.request('/public');
  expect(sent.at(-1)?.token).toBeNull();
  expect([await http.getAccessToken(), await http.getUserInfo()]).toEqual([null, null]);
  await expect(http.request('/own')).rejects.toThrow('已在别处登录');
  // The notice is handed out once and is gone after that.
  expect([await http.consumeAuthNotice(), await http.consumeAuthNotice()]).toEqual(['已在别处登录', null]);
});

test('a sign-in that can no longer be renewed ends with its token, and guests stay guests', async () => {
  answer = ({ token }) => ({ status: token ? 401 : 200 });
  signIn(FRESH);
  secure.kept.delete('refresh_token');
  // A missing refresh token alone doesn't end the sign-in; the access token still has an hour.
  expect(await http.isLoggedIn()).toBe(true);
  secure.kept.set('access_token', STALE);
  expect(await http.isLoggedIn()).toBe(false);
  expect([await http.getAccessToken(), await http.getUserInfo()]).toEqual([null, null]);
  expect(await http.consumeAuthNotice()).toBe(SIGN_IN_AGAIN);
  await http.request('/public');
  expect(await http.consumeAuthNotice()).toBeNull();
});

test('a renewal that hangs holds up neither the start nor a call beyond its own limit', async () => {
  vi.useFakeTimers();
  signIn(STALE);
  answer = () => new Promise(() => {});
  const isLoggedIn = http.isLoggedIn();
  const call = http.request('/a', {}, 10_000).catch(({ message }: Error) => message);
  await vi.advanceTimersByTimeAsync(1500);
  expect(await isLoggedIn).toBe(true);
  // 1500 and 8500 make up the call's limit of 10,000 ms, and waiting for the renewal counts
  // towards it.
  await vi.advanceTimersByTimeAsync(8500);
  expect(await call).toBe('请求超时，请检查网络连接');
  expect(secure.kept.get('refresh_token')).toBe('refresh-1');
  vi.useRealTimers();
});

// Reading the token is what moves it; no separate step is needed.
test('tokens of earlier installations move to the secure store, and leave with the sign-out', async () => {
  plain.kept.set('access_token', 'old').set('refresh_token', 'old-refresh');
  expect(await http.getAccessToken()).toBe('old');
  expect([plain.kept.has('access_token'), secure.kept.get('access_token')]).toEqual([false, 'old']);
  await http.clearAuthState();
  expect([plain.kept.size, secure.kept.size]).toEqual([0, 0]);
});

test('each failure is told in Chinese and reported once, without what the address asks', async () => {
  const fail = (reply: () => Reply | Promise<Reply>) => {
    answer = reply;
    return http.request('/a?secret=1').catch(({ message }: Error) => message);
  };
  expect(await fail(() => ({ status: 500, body: '' }))).toBe('请求失败: 500');
  expect(await fail(() => Promise.reject(new TypeError('Load failed')))).toBe(
    '网络请求失败，请检查域名/HTTPS/证书: https://test/api/v1/a',
  );
  // A page with status 200 can't be parsed as JSON and counts as a network failure.
  expect(await fail(() => ({ body: '<html>' }))).toContain('网络请求失败');
  expect(await fail(() => ({ status: 401 }))).toBe(SIGN_IN_AGAIN);
  // Four failures but three reports: the 401 is left out, as it belongs to the sign-in. The query
  // is missing from each endpoint.
  expect(reported.mock.calls.map(([type, , info]) => [type, info.endpoint])).toEqual([
    ['http', '/a'],
    ['network', '/a'],
    ['network', '/a'],
  ]);
});

// An empty body gives empty words, so the caller must supply its own. Entries of a list are joined
// with "; ", and one without `msg` is written out as JSON.
test.each([
  ['', ''],
  ['{"detail":"坏了"}', '坏了'],
  ['{"detail":[{"msg":"一"},{"loc":2}]}', '一; {"loc":2}'],
  ['{"detail":{"a":1}}', '{"a":1}'],
  ['{"message":"二"}', '二'],
  ['<html>', '请求失败: 502'],
])('what the server says of a refusal: %s', (text, words) => {
  expect(extractErrorDetail({ status: 502, text })).toBe(words);
});

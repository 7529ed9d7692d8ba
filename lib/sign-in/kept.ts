import { SIGN_IN_AGAIN } from '@/lib/api/error';
import { logger } from '@/lib/logger';
import type { UserInfo } from '@/lib/person';

export const TOKEN_KEY = 'access_token';
export const REFRESH_TOKEN_KEY = 'refresh_token';
export const USER_INFO_KEY = 'user_info';
export const AUTH_NOTICE_KEY = 'auth_notice';

export type TextStore = {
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
export type SignInStores = {
  storage: TextStore;
  secureStorage: TextStore;
  /** Told of every change of the signed-in person, and of the reason where the server has ended the sign-in. */
  onPerson?: (user: UserInfo | null, reason?: string) => void;
};

/**
 * Earlier installations kept secrets in the plain store: whoever reads one moves it, and every write or
 * removal also clears the plain copy.
 */
export function secretsIn({ storage, secureStorage }: SignInStores): TextStore {
  async function setItem(key: string, value: string) {
    await secureStorage.setItem(key, value);
    await storage.removeItem(key);
  }
  return {
    setItem,
    async getItem(key) {
      const kept = await secureStorage.getItem(key);
      if (kept !== null) return kept;
      const plain = await storage.getItem(key);
      if (plain !== null) await setItem(key, plain);
      return plain;
    },
    removeItem: (key) => Promise.all([secureStorage.removeItem(key), storage.removeItem(key)]),
  };
}

/** The sign-in as the device keeps it. A store that fails is logged, and never stops the caller. */
export function keepSignIn(stores: SignInStores) {
  const { storage, onPerson } = stores;
  const secrets = secretsIn(stores);
  const quietly = (failure: string, work: () => Promise<unknown>) =>
    work().catch((error) => logger.error(failure, error));

  const getAccessToken = () => secrets.getItem(TOKEN_KEY).catch(() => null);
  const getRefreshToken = () => secrets.getItem(REFRESH_TOKEN_KEY).catch(() => null);
  const setAccessToken = (token: string) =>
    quietly('保存 Token 失败:', () => secrets.setItem(TOKEN_KEY, token));
  const setRefreshToken = (token: string) =>
    quietly('保存 Refresh Token 失败:', () => secrets.setItem(REFRESH_TOKEN_KEY, token));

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

  const getNotice = () => storage.getItem(AUTH_NOTICE_KEY).catch(() => null);
  async function consumeAuthNotice() {
    const notice = await getNotice();
    if (notice !== null) await storage.removeItem(AUTH_NOTICE_KEY).catch(() => {});
    return notice;
  }

  async function keep({ access_token, refresh_token, user }: LoginResponse) {
    if (access_token) await setAccessToken(access_token);
    if (refresh_token) await setRefreshToken(refresh_token);
    if (user) await setUserInfo(user);
  }
  /** A store that fails on the way leaves the person signed in, and able to try again. */
  const forget = (reason?: string) =>
    quietly('清除登录状态失败:', async () => {
      await secrets.removeItem(TOKEN_KEY);
      await secrets.removeItem(REFRESH_TOKEN_KEY);
      await storage.removeItem(USER_INFO_KEY);
      onPerson?.(null, reason);
    });
  async function handleAuthExpired(reason: string) {
    await quietly('保存登录提示失败:', () => storage.setItem(AUTH_NOTICE_KEY, reason));
    await forget(reason);
  }

  let changes: Promise<unknown> = Promise.resolve();
  /** The sign-in changes once at a time: a refresh can't keep its tokens while somebody signs out. */
  function inTurn<Result>(change: () => Promise<Result>): Promise<Result> {
    const turn = changes.then(change);
    changes = turn.catch(() => {});
    return turn;
  }

  return {
    getAccessToken,
    setAccessToken,
    getRefreshToken,
    setRefreshToken,
    getUserInfo,
    setUserInfo,
    consumeAuthNotice,
    clearAuthState: () => inTurn(() => forget()),
    persistLoginResponse: (reply: LoginResponse) => inTurn(() => keep(reply)),

    /** Tells of the person as the device has them now; false where it holds tokens, but not whose they are. */
    tellPerson: () =>
      inTurn(async () => {
        const [token, user, notice] = await Promise.all([getAccessToken(), getUserInfo(), getNotice()]);
        onPerson?.(token ? user : null, (!token && notice) || undefined);
        return Boolean(user || !token);
      }),

    /** Takes what the server answered to a refresh token: new tokens, or the reason why there are none. */
    settleRenewal: (sent: string | null, answer: LoginResponse | string) =>
      inTurn(async () => {
        // Somebody signed out, or in as another, while the answer was on its way: it is no longer theirs.
        if ((await getRefreshToken()) !== sent) return getAccessToken();
        const tokens = typeof answer === 'string' ? {} : answer;
        if (tokens.access_token) await keep(tokens);
        else await handleAuthExpired((typeof answer === 'string' && answer) || SIGN_IN_AGAIN);
        return tokens.access_token ?? null;
      }),

    /** Ends the sign-in whose token the server refused for good, and answers the reason to show. */
    endRefused: (token?: string | null) =>
      inTurn(async () => {
        const stored = await getAccessToken();
        // What the server has said of it already tells more.
        const reason = (!stored && (await getNotice())) || SIGN_IN_AGAIN;
        if (!stored || stored === token) await handleAuthExpired(reason);
        return reason;
      }),
  };
}

export type KeptSignIn = ReturnType<typeof keepSignIn>;

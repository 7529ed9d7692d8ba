import { ApiError, extractErrorDetail, LOST_CONNECTION } from '@/lib/api/error';
import { withinTime } from '@/lib/api/time-limit';
import { logger } from '@/lib/logger';
import type { KeptSignIn } from './kept';
import { isTokenExpired } from './token';

/** Asks the server for new tokens. */
type Ask = (
  refreshToken: string,
  signal: AbortSignal,
) => Promise<{ status: number; ok: boolean; text: string }>;

/** A token to send, none, or the reason why none could be had just now. */
type Renewal = { token: string | null; failure?: ApiError };

const TIME_LIMIT = 15_000;
/** How long a start waits to hear whether the sign-in still holds. */
const PATIENCE = 1500;

/** Keeps the access token fresh. Whoever needs one while it is being renewed waits for that one renewal. */
export function renewTokens(signIn: KeptSignIn, ask: Ask) {
  let running: Promise<Renewal> | undefined;
  function renew(): Promise<Renewal> {
    running ??= renewOnce().finally(() => {
      running = undefined;
    });
    return running;
  }

  async function renewOnce(): Promise<Renewal> {
    const sent = await signIn.getRefreshToken();
    // Either nobody is signed in, or nobody can stay so.
    if (!sent) return { token: (await signIn.getAccessToken()) && (await signIn.settleRenewal(sent, '')) };
    try {
      const answer = await withinTime(TIME_LIMIT, (signal) => ask(sent, signal));
      if (!answer.ok && answer.status !== 401)
        return {
          token: null,
          failure: new ApiError(extractErrorDetail(answer) || `请求失败: ${answer.status}`),
        };
      const outcome = answer.ok ? JSON.parse(answer.text) : extractErrorDetail(answer);
      return { token: await signIn.settleRenewal(sent, outcome) };
    } catch (error) {
      logger.error('[API] 刷新 Token 失败:', error);
      const words = error instanceof ApiError ? error.message : LOST_CONNECTION;
      return { token: null, failure: new ApiError(words) };
    }
  }

  async function fresh(): Promise<Renewal> {
    const token = await signIn.getAccessToken();
    return token && !isTokenExpired(token, 60) ? { token } : renew();
  }

  return {
    getFreshAccessToken: async () => (await fresh()).token,
    refreshAccessToken: async () => (await renew()).token,

    /**
     * Only the server's refusal speaks against a kept sign-in. A renewal that fails or hangs is left to the
     * calls that follow.
     */
    isLoggedIn: () =>
      withinTime(PATIENCE, fresh).then(
        ({ token, failure }) => Boolean(token || failure),
        () => true,
      ),

    /** Sends with a fresh token, or with that of `first`, and once more with a new one when it was refused. */
    async withToken<Answer extends { status: number }>(
      send: (token: string | null) => Promise<Answer>,
      first?: (() => Promise<string | null>) | false,
    ) {
      const answer = await send(first ? await first() : usable(await fresh()));
      if (answer.status !== 401) return answer;
      const token = usable(await renew());
      return token ? send(token) : answer;
    },
  };
}

function usable({ token, failure }: Renewal) {
  if (failure) throw failure;
  return token;
}

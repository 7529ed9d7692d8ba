import { compose, type Options } from './call';
import { ApiError, refusalOf } from './http';
import type { Endpoint, Values } from './path';
import { API_BASE_URL } from './roots';
import { http } from './session';

type Headers = Record<string, string>;

export const bearer = (token: string | null): Headers => (token ? { Authorization: `Bearer ${token}` } : {});

/** In place of the transport's own words. */
export const lostConnection = () => {
  throw new ApiError('网络连接错误');
};

/** Sends with the learner's token, and once more with a new one when that was refused. */
export async function withToken<Answer extends { status: number }>(
  send: (headers: Headers) => Promise<Answer>,
) {
  const answer = await send(bearer(await http.getFreshAccessToken()));
  const renewed = answer.status === 401 && (await http.refreshAccessToken());
  return renewed ? send(bearer(renewed)) : answer;
}

type Opening = Options & {
  /** Begins the message of a refusal without words of its own. */
  refused?: string;
  signal?: AbortSignal;
};

/** A call whose answer is a file or a stream; it has no time limit. */
export async function open(
  endpoint: Endpoint,
  params: Values,
  { refused = '', signal, ...options }: Opening = {},
) {
  const { method, path, body } = await compose(endpoint, params, options);
  const answer = await withToken((token) =>
    fetch(API_BASE_URL + path, {
      method,
      body,
      signal,
      headers: { ...(body && { 'Content-Type': 'application/json' }), ...token },
    }).catch(lostConnection),
  );
  if (answer.ok) return answer;
  const { status } = answer;
  throw refusalOf({ status, text: await answer.text() }, `${refused}HTTP ${status}`);
}

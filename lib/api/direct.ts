import { compose, type Options } from './call';
import { ApiError, refusalOf } from './error';
import { bearer } from './http';
import type { Endpoint, Values } from './path';
import { API_BASE_URL } from './roots';
import { http } from './session';

/** In place of the transport's own words. */
export const lostConnection = () => {
  throw new ApiError('网络连接错误');
};

type Opening = Options & {
  /** Begins the message of a refusal without words of its own. */
  refused?: string;
  /** The kind of answer, where the server has to know it. */
  accept?: string;
  signal?: AbortSignal;
};

/** A call whose answer is a file or a stream; it has no time limit. */
export async function open(
  endpoint: Endpoint,
  params: Values,
  { refused = '', accept, signal, ...options }: Opening = {},
) {
  const { method, path, body } = await compose(endpoint, params, options);
  const answer = await http.withToken((token) =>
    fetch(API_BASE_URL + path, {
      method,
      body,
      signal,
      headers: {
        ...(body && { 'Content-Type': 'application/json' }),
        ...(accept && { Accept: accept }),
        ...bearer(token),
      },
    }).catch(lostConnection),
  );
  if (answer.ok) return answer;
  const { status } = answer;
  throw refusalOf({ status, text: await answer.text() }, `${refused}HTTP ${status}`);
}

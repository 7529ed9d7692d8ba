import type { FastifyInstance } from 'fastify';
import { firstCharacters } from '@/lib/text';
import type { Context } from '../context';
import { parsedJson } from '../json';
import { Refusal, refuse } from '../refusal';
import { originOf } from '../route';
import { type Sent, sent } from '../sent';
import type { User } from '../store';

type Place = { Params: { session: string }; Querystring: { token?: string } };

/** Tells the app to come back with a renewed sign-in. */
const SIGNED_OUT = 4401;
const LONGEST_MESSAGE = 4000;
const MOST_FILES = 20;
const LONGEST_ID = 200;
/** Whoever leaves more unread has gone, or means no good. */
const MOST_UNREAD = 1024 ** 2;
/** The app opens and sends a few in a minute, however many chats a person has open. */
const MOST_SIGNS = 200;
const MINUTE = 60_000;
/** Chats that one person has open. Those of a phone that lost its line seem open for long. */
const MOST_OPEN = 20;

/** One connection for each open chat: requests come in, and what happens there goes out. */
export async function chatSocket(server: FastifyInstance, { store, chat: { conversations } }: Context) {
  function personOf(token = '') {
    try {
      return store.users.get(Number(server.jwt.verify<{ sub: string }>(token).sub));
    } catch {}
  }

  /** Whose they are, the oldest first. */
  const open = new Map<{ terminate: () => void }, number>();
  /** What each person has opened and sent since some time. */
  const signs = new Map<number, { since: number; count: number }>();
  function isTooMuch({ id }: User) {
    const last = signs.get(id);
    const own = last && Date.now() - last.since < MINUTE ? last : { since: Date.now(), count: 0 };
    signs.set(id, own);
    return ++own.count > MOST_SIGNS;
  }

  server.get<Place>('/api/v1/ws/agent/:session', { websocket: true }, (socket, request) => {
    const { session } = request.params;
    const user = personOf(request.query.token);
    if (!user) return socket.close(SIGNED_OUT, '请先登录');
    if (isTooMuch(user)) {
      // Whoever is cut off comes back at once, and whoever waits does not.
      socket.pause();
      return void setTimeout(() => socket.terminate(), MINUTE).unref();
    }
    const send = (frame: object) =>
      socket.bufferedAmount > MOST_UNREAD ? socket.terminate() : socket.send(JSON.stringify(frame));
    const stop = conversations.listen(user, session, (event, payload) =>
      send({ type: 'event', event, payload }),
    );
    const own = [...open].filter(([, user_id]) => user_id === user.id);
    if (own.length >= MOST_OPEN) own[0]?.[0].terminate();
    open.set(socket, user.id);
    socket.on('close', () => {
      stop();
      open.delete(socket);
    });
    // What only asks whether somebody is there counts, too.
    socket.on('ping', () => isTooMuch(user) && socket.terminate());
    socket.on('message', (text) => {
      if (isTooMuch(user)) return socket.terminate();
      const frame = frameIn(String(text));
      if (frame.type !== 'req') return;
      const { method } = frame;
      // It goes back as it came, which only a text does safely.
      const id = typeof frame.id === 'string' && frame.id.length <= LONGEST_ID ? frame.id : undefined;
      try {
        const given = sent(frame).part('params');
        if ((given.id('user_id') ?? user.id) !== user.id) refuse(403, '只能以自己的身份说话');
        if (method === 'chat') conversations.ask(user, session, turnIn(given), originOf(request));
        else if (method !== 'ping') refuse(400, '没有这个请求');
        send({ type: 'res', id, ok: true, payload: {} });
      } catch (error) {
        if (!(error instanceof Refusal)) console.error(error);
        const reason = error instanceof Refusal ? error.message : '服务器暂时无法保存，请稍后重试';
        send({ type: 'res', id, ok: false, error: reason });
      }
    });
  });
}

function frameIn(text: string): Record<string, unknown> {
  try {
    return Object(parsedJson(text));
  } catch {
    return {};
  }
}

const turnIn = (params: Sent) => ({
  turn: params.text('turn') || undefined,
  message: firstCharacters(params.text('message') ?? '', LONGEST_MESSAGE),
  files: params.parts('attachments', MOST_FILES).map((file) => ({
    filename: file.text('filename') ?? '',
    cos_key: file.text('cos_key') ?? '',
    cos_url: file.text('cos_url') ?? '',
    content_type: file.text('content_type'),
    size: file.count('size'),
    source: file.text('source'),
  })),
  join_id: params.id('join_id') ?? null,
  context: params.text('context_type') ?? '',
  mode: params.text('mode') ?? '',
  provider: params.text('llm_provider'),
});

import { Readable } from 'node:stream';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { type Endpoint, MOST_IN_ADDRESS, type PathParams, type Values } from '@/lib/api/path';
import { rememberAnswers } from './answers';
import { byClockOf } from './clock';
import type { Files } from './files';
import { Refusal, refuse } from './refusal';
import type { Reserve } from './reserve';
import { type Sent, sent } from './sent';
import type { Shown } from './shown';
import type { Store, User } from './store';
import { type Allowance, type Upload, uploadIn } from './upload';

export type SentFile = { name: string; type: string; bytes: Buffer };

type Asked<Path extends string, Person> = {
  user: Person;
  params: PathParams<Path>;
  query: Sent;
  body: Sent;
  /** When something was done, by the clock of the device that tells it; without a time, now. */
  doneAt: (told?: number) => string;
  /** The address under which this server was asked; files are named with it. */
  origin: string;
  /** The file of a multipart form, with its other fields. It goes with the answer, unless it is kept. */
  upload: (allowanceOf: Allowance) => Promise<Upload>;
};
type Answering<Path extends string, Person, Answer> = (
  asked: Asked<Path, Person>,
) => Told<Answer> | Promise<Told<Answer>>;
type Told<Answer> = Answer extends FileAnswer | EventAnswer ? Answer : Shown<Answer>;

/** By which a call is known when it comes again. */
const LONGEST_NAME = 200;

/** That one person sends at once. */
const MOST_FORMS = 20;
/** What anybody may send. */
const MOST_FROM_GUESTS = 256 * 1024;

/** What a call answers that has nothing to tell. */
export type Done = { success: boolean };

export const originOf = ({ protocol, host }: FastifyRequest) => `${protocol}://${host}`;

/** An answer that is a file to keep. */
export class FileAnswer {
  constructor(readonly file: SentFile) {}
}

/** An answer that comes piece by piece, as server-sent events. */
export class EventAnswer {
  constructor(readonly events: AsyncIterable<unknown>) {}
}

export type Route = ReturnType<typeof routesOf>;

export function routesOf(server: FastifyInstance, { users }: Store, files: Files, withReserve: Reserve) {
  const answers = rememberAnswers();
  async function personOf(request: FastifyRequest) {
    const token = await request.jwtVerify<{ sub: string }>().catch(() => null);
    return token && (users.get(Number(token.sub)) ?? null);
  }
  const hasRunOut = ({ headers }: FastifyRequest, user: User | null) =>
    !user && Boolean(headers.authorization);
  const people = new WeakMap<FastifyRequest, User | null>();
  /** Whose forms are coming in: their fields lie in memory until they are whole. */
  const sending: (number | undefined)[] = [];
  async function formOf(request: FastifyRequest, person: number | undefined, allowanceOf: Allowance) {
    if (sending.filter((one) => one === person).length >= MOST_FORMS)
      refuse(429, '正在上传的文件太多，请等它们传完再试');
    sending.push(person);
    try {
      return await uploadIn(request, files, allowanceOf);
    } finally {
      sending.splice(sending.indexOf(person), 1);
    }
  }

  function add<Path extends Endpoint, Person, Answer>(
    endpoint: Path,
    answer: Answering<Path, Person, Answer>,
    guests: boolean,
    bodyLimit?: number,
  ) {
    const [method = 'GET', template = ''] = endpoint.split(' ');
    const isNumber = (name: string) => name === 'id' || name.endsWith('_id');
    const url = template.replace(
      /\{(\w+)\}/g,
      (_, name: string) => `:${name}${isNumber(name) ? '(^\\d{1,15}$)' : ''}`,
    );
    server.route({
      method,
      url: `/api/v1${url}`,
      bodyLimit,
      // Before anything of the body is taken in.
      async onRequest(request) {
        const user = await personOf(request);
        // A sign-in that has run out makes nobody a guest: what is written belongs to who wrote it.
        const isForgotten = hasRunOut(request, user) && method !== 'GET' && !url.startsWith('/users/');
        if (!user && (!guests || isForgotten)) refuse(401, '请先登录');
        people.set(request, user);
      },
      async handler(request, reply) {
        const user = people.get(request) ?? null;
        const params = Object.fromEntries(
          Object.entries(request.params as Record<string, string>).map(([name, value]) => [
            name,
            isNumber(name) ? Number(value) : value,
          ]),
        );
        let uploaded: Upload | undefined;
        try {
          const body = sent({ body: request.body }).part('body');
          const work = async () => {
            const result = await answer({
              user: user as Person,
              params: params as PathParams<Path>,
              query: sent(request.query as Values, MOST_IN_ADDRESS),
              body,
              doneAt: byClockOf(Number(request.headers['x-device-time'])),
              origin: originOf(request),
              upload: async (allowanceOf) => {
                uploaded = await formOf(request, user?.id, allowanceOf);
                return uploaded;
              },
            });
            return isStream(result) ? result : JSON.stringify(result ?? null);
          };
          // Whoever is to make room may have to sign in first; newcomers have nothing that could go.
          const comesBack =
            url === '/users/refresh' ||
            (url === '/users/login' && Boolean(users.first({ phone: body.text('phone') ?? '' })));
          const makesRoom = method === 'DELETE' || comesBack;
          const doWork = makesRoom ? () => withReserve(work) : work;
          const name = user && method !== 'GET' && request.headers['idempotency-key'];
          if (name && name.length > LONGEST_NAME) refuse(400, '请求的名称太长');
          const told = await (name ? answers.once(`${user.id} ${url} ${name}`, doWork) : doWork());
          if (user && method === 'DELETE') answers.forget(user.id);
          return send(reply, told);
        } catch (error) {
          const isHidden = error instanceof Refusal && (error.status === 403 || error.status === 404);
          // Renewed, it may show what was asked for.
          if (isHidden && hasRunOut(request, user) && method === 'GET') refuse(401, '请先登录');
          throw error;
        } finally {
          if (uploaded) files.forget(uploaded.file);
        }
      },
    });
  }

  /**
   * Answers one call of a signed-in person, and says the same as the app's side of it:
   * `route('GET /decks/{id}')<Deck>(({ user, params }) => …)`. `route.open` answers guests too. A call that brings
   * more than a megabyte says how many bytes it may have.
   */
  const route =
    <const Path extends Endpoint>(endpoint: Path, mostBytes?: number) =>
    <Answer = Done>(answer: Answering<Path, User, Answer>) =>
      add(endpoint, answer, false, mostBytes);
  route.open =
    <const Path extends Endpoint>(endpoint: Path) =>
    <Answer = Done>(answer: Answering<Path, User | null, Answer>) =>
      add(endpoint, answer, true, MOST_FROM_GUESTS);
  return route;
}

const isStream = (result: unknown) => result instanceof FileAnswer || result instanceof EventAnswer;

/** What isn't a file or a stream is JSON by now. */
function send(reply: FastifyReply, result: unknown) {
  if (result instanceof FileAnswer) {
    const { name, type, bytes } = result.file;
    return reply
      .type(type)
      .header('content-disposition', `attachment; filename*=UTF-8''${encodeURIComponent(name)}`)
      .send(bytes);
  }
  if (result instanceof EventAnswer) {
    return reply
      .type('text/event-stream')
      .header('cache-control', 'no-cache')
      .send(Readable.from(eventLines(result.events)));
  }
  return reply.type('application/json').send(result);
}

async function* eventLines(events: AsyncIterable<unknown>) {
  for await (const event of events) yield `data: ${JSON.stringify(event)}\n\n`;
}

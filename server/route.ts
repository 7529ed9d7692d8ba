import { Readable } from 'node:stream';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { Endpoint, PathParams } from '@/lib/api/path';
import type { Store, User } from './store';

type Values = Record<string, unknown>;
export type Query = Record<string, string | string[] | undefined>;
export type SentFile = { name: string; type: string; bytes: Buffer };

type Asked<Path extends string, Person> = {
  user: Person;
  params: PathParams<Path>;
  query: Query;
  body: Values;
  /** The address under which this server was asked; files are named with it. */
  origin: string;
  /** The file of a multipart form, and its other fields. */
  upload: () => Promise<{ file: SentFile; fields: Record<string, string> }>;
};

export const originOf = ({ protocol, host }: FastifyRequest) => `${protocol}://${host}`;

/** What the learner is told, in place of an answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    detail: string,
    /** Fields beside `detail`, where the app reads more than the text. */
    readonly more: Values = {},
  ) {
    super(detail);
  }
}

export function refuse(status: number, detail: string, more?: Values): never {
  throw new Refusal(status, detail, more);
}
/** The part of a long list that `limit` and `offset` ask for. */
export function sliceOf({ limit, offset }: Query, usual = 100, most = 500) {
  const wanted = Math.trunc(Number(limit)) || usual;
  return { limit: Math.min(Math.max(wanted, 1), most), offset: Math.max(Math.trunc(Number(offset)) || 0, 0) };
}
export const gone = (detail: string) => refuse(404, detail);

/** An answer that is a file to keep. */
export class FileAnswer {
  constructor(readonly file: SentFile) {}
}

/** An answer that comes piece by piece, as server-sent events. */
export class EventAnswer {
  constructor(readonly events: AsyncIterable<unknown>) {}
}

export type Route = ReturnType<typeof routesOf>;

export function routesOf(server: FastifyInstance, users: Store['users']) {
  async function personOf(request: FastifyRequest) {
    const token = await request.jwtVerify<{ sub: string }>().catch(() => null);
    return token && (users.get(Number(token.sub)) ?? null);
  }

  function add<Path extends Endpoint, Person>(
    endpoint: Path,
    answer: (asked: Asked<Path, Person>) => unknown,
    guests: boolean,
  ) {
    const [method = 'GET', template = ''] = endpoint.split(' ');
    const isNumber = (name: string) => name === 'id' || name.endsWith('_id');
    const url = template.replace(
      /\{(\w+)\}/g,
      (_, name: string) => `:${name}${isNumber(name) ? '(^\\d+$)' : ''}`,
    );
    server.route({
      method,
      url: `/api/v1${url}`,
      async handler(request, reply) {
        const user = await personOf(request);
        if (!user && !guests) refuse(401, '请先登录');
        const params = Object.fromEntries(
          Object.entries(request.params as Record<string, string>).map(([name, value]) => [
            name,
            isNumber(name) ? Number(value) : value,
          ]),
        );
        const result = await answer({
          user: user as Person,
          params: params as PathParams<Path>,
          query: request.query as Query,
          body: (request.body ?? {}) as Values,
          origin: originOf(request),
          upload: () => uploadOf(request),
        });
        return send(reply, result);
      },
    });
  }

  /** Answers one call of a signed-in person; `route.open` answers guests too. */
  const route = <const Path extends Endpoint>(
    endpoint: Path,
    answer: (asked: Asked<Path, User>) => unknown,
  ) => add(endpoint, answer, false);
  route.open = <const Path extends Endpoint>(
    endpoint: Path,
    answer: (asked: Asked<Path, User | null>) => unknown,
  ) => add(endpoint, answer, true);
  return route;
}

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
  return reply.type('application/json').send(JSON.stringify(result ?? null));
}

async function* eventLines(events: AsyncIterable<unknown>) {
  for await (const event of events) yield `data: ${JSON.stringify(event)}\n\n`;
}

async function uploadOf(request: FastifyRequest) {
  const fields: Record<string, string> = {};
  let file: SentFile | undefined;
  for await (const part of request.parts()) {
    if (part.type === 'field') fields[part.fieldname] = String(part.value);
    else file = { name: plain(part.filename), type: part.mimetype, bytes: await part.toBuffer() };
  }
  if (!file) refuse(400, '没有文件');
  return { file, fields };
}

/** A phone sends the name of its file percent-encoded. */
function plain(name: string) {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

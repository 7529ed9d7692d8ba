import { logger } from '@/lib/logger';
import type { Endpoint, PathParams } from './path';
import { http } from './session';

type Values = Record<string, unknown>;
type Arguments<Params> = Partial<Params> extends Params ? [params?: Params] : [params: Params];
type Options = {
  /** Stand in where the caller gives nothing, or null. */
  defaults?: Values;
  /** The values go into the address of a POST, PUT or PATCH too. */
  inQuery?: boolean;
  timeout?: number;
};

/**
 * One server call: `call('PUT /decks/{id}')<Deck, { title: string }>`. Values that the path names go there,
 * the rest is the query of a GET or DELETE, and the JSON body of anything else.
 */
export function call<Path extends Endpoint>(endpoint: Path, options: Options = {}) {
  return <Answer, Rest = unknown>(...[params]: Arguments<PathParams<Path> & Rest>): Promise<Answer> =>
    send(endpoint, { ...params }, options);
}

function send<Answer>(endpoint: Endpoint, params: Values, { defaults, inQuery, timeout }: Options) {
  const [method = 'GET', template = ''] = endpoint.split(' ');
  const rest = { ...params };
  for (const [name, value] of Object.entries(defaults ?? {})) rest[name] ??= value;
  const path = template.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = rest[name];
    delete rest[name];
    return encodeURIComponent(String(value));
  });
  if (inQuery || method === 'GET' || method === 'DELETE')
    return http.request<Answer>(path + queryOf(rest), { method }, timeout);
  const body = Object.keys(rest).length ? JSON.stringify(rest) : undefined;
  return http.request<Answer>(path, { method, body }, timeout);
}

/** Absent, null and empty values stay out; a list repeats its name. */
export function queryOf(values: Values) {
  const pairs = Object.entries(values).flatMap(([name, value]) =>
    [value]
      .flat()
      .flatMap((one) => (one === undefined || one === null || one === '' ? [] : [[name, String(one)]])),
  );
  return pairs.length ? `?${new URLSearchParams(pairs)}` : '';
}

/** One field of the answer, or `otherwise` when it is missing. */
export const pick =
  <Field extends string, Picked, Args extends unknown[]>(
    field: Field,
    otherwise: NoInfer<Picked>,
    ask: (...args: Args) => Promise<{ [Name in Field]?: Picked | null }>,
  ) =>
  async (...args: Args): Promise<Picked> =>
    (await ask(...args))?.[field] ?? otherwise;

/** For callers that live well with `otherwise` when the call fails; the log keeps the reason. */
export const orElse =
  <Answer, Otherwise extends Answer | null, Args extends unknown[]>(
    name: string,
    otherwise: Otherwise,
    ask: (...args: Args) => Promise<Answer>,
  ) =>
  (...args: Args): Promise<Answer | Extract<Otherwise, null>> =>
    ask(...args).catch((error: unknown) => {
      logger.error(`[API] ${name} 失败:`, error);
      return otherwise as Answer | Extract<Otherwise, null>;
    });

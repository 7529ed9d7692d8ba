import { logger } from '@/lib/logger';
import { list, type Reading, record, workedOut } from './complete';
import { ApiError } from './error';
import { loadable } from './loadable';
import { type Endpoint, fill, type PathParams, queryOf, type Values } from './path';
import { getCurrentUserId, http } from './session';

export type Options<Whole = unknown> = {
  /** Fills in what the server may leave out of its answer. */
  answer?: Reading<Whole>;
  /** Stand in where the caller gives nothing, or null. */
  defaults?: Values;
  /** What screens choose for "no filter"; it stays out. */
  all?: Values;
  /** The least and the most that the server takes. */
  within?: Record<string, [least: number, most: number]>;
  /** The values go into the address of a POST, PUT or PATCH too. */
  inQuery?: boolean;
  timeout?: number;
  /** The answer carries a code, and any but 0 is a refusal. */
  coded?: boolean;
  /** Names the learner as `user_id`, in the address or in the body. */
  user?: 'address' | 'body';
  /** What guests are told, without a call. */
  refusal?: string;
};

type Coded = { errcode?: number; errmsg?: string };

/** Written out, so that an editor shows what a call takes. */
type Flat<Params> = { [Name in keyof Params]: Params[Name] };
type Nullable<Params> = {
  [Name in keyof Params]: undefined extends Params[Name] ? Params[Name] | null : Params[Name];
};
export type Arguments<Path extends string, Rest> =
  Flat<
    PathParams<Path> & (Path extends `GET ${string}` | `DELETE ${string}` ? Nullable<Rest> : Rest)
  > extends infer Params
    ? keyof Params extends never
      ? []
      : Partial<Params> extends Params
        ? [params?: Params]
        : [params: Params]
    : never;

type Call<Path extends Endpoint, Whole> = {
  <Answer extends Whole, Rest = unknown>(...params: Arguments<Path, Rest>): Promise<Answer>;
  loads: string;
};

/**
 * One server call: `call('PUT /decks/{id}')<Deck, { title: string }>`. Values that the path names go there,
 * the rest is the query of a GET or DELETE, and the JSON body of anything else.
 */
export function call<Path extends Endpoint, Whole = unknown>(
  endpoint: Path,
  options: Options<Whole> = {},
): Call<Path, Whole> {
  const ask = <Answer, Rest = unknown>(...params: Arguments<Path, Rest>): Promise<Answer> =>
    request(endpoint, params as Values[], options);
  return Object.assign(ask, { loads: endpoint });
}

async function request<Answer>(endpoint: Endpoint, [params]: Values[], options: Options) {
  const { method, path, body } = await compose(endpoint, { ...params }, options);
  const answer = await http
    .request<Answer & Coded>(path, { method, body }, options.timeout)
    .catch((error) => {
      // The answer to an earlier try may have been lost: what is to go has gone.
      if (method === 'DELETE' && error instanceof ApiError && error.status === 404)
        return {} as Answer & Coded;
      throw error;
    });
  if (options.coded && answer?.errcode) throw new ApiError(answer.errmsg || '请求失败', 200);
  return options.answer ? (options.answer(answer) as Answer) : answer;
}

/** What goes out: the address under the server's root, and the JSON body. */
export async function compose(endpoint: Endpoint, params: Values, options: Options) {
  const { defaults, all, within, inQuery, user, refusal } = options;
  for (const [name, value] of Object.entries(defaults ?? {})) params[name] ??= value;
  for (const [name, value] of Object.entries(all ?? {})) if (params[name] === value) delete params[name];
  for (const [name, [least, most]] of Object.entries(within ?? {}))
    params[name] = Math.min(Math.max(Math.floor(Number(params[name])), least), most);
  const { method, path, rest } = fill(endpoint, params);
  const learner = { user_id: user && (await getCurrentUserId()) };
  if (refusal && !learner.user_id) throw new ApiError(refusal, 401);

  const inAddress = inQuery || method === 'GET' || method === 'DELETE';
  const query = queryOf({ ...(user === 'address' && learner), ...(inAddress && rest) }, inQuery);
  const fields = inAddress ? {} : { ...rest, ...(user === 'body' && learner) };
  const body = Object.keys(fields).length ? JSON.stringify(fields) : undefined;
  return { method, path: path + query, body };
}

export type Page<Item> = { items: Item[]; total: number };
export const EMPTY_PAGE = { items: [], total: 0 };
/** The rows of an answer, which may tell more beside them. */
export const rows = <Item>(read?: Reading<Item>) => record<{ items: Item[] }>({ items: list(read) });
export const page = <Item>(read?: Reading<Item>) =>
  record<Page<Item>>({ items: list(read), total: workedOut(({ items }) => items.length) });

type Ask<Args extends unknown[], Answer> = ((...args: Args) => Promise<Answer>) & { loads: string };

/** One field of the answer, or `otherwise` when it is missing. */
export function pick<
  Answer,
  Field extends keyof Answer,
  Otherwise extends Answer[Field] | null,
  Args extends unknown[],
>(field: Field, otherwise: Otherwise, ask: Ask<Args, Answer>) {
  type Picked = NonNullable<Answer[Field]> | Extract<Otherwise, null>;
  return loadable(
    `${ask.loads} ${String(field)}`,
    async (...args: Args) => ((await ask(...args))?.[field] ?? otherwise) as Picked,
  );
}

/**
 * Whoever calls says what a failure means to them: `.orThrow` tells it, as every load and every press has to, and
 * `.quietly` answers `otherwise` in its place and leaves the reason in the log.
 */
export const orElse = <Answer, Otherwise extends Answer | null, Args extends unknown[]>(
  name: string,
  otherwise: Otherwise,
  ask: Ask<Args, Answer>,
) => ({
  orThrow: ask,
  quietly: (...args: Args): Promise<Answer | Extract<Otherwise, null>> =>
    ask(...args).catch((error: unknown) => {
      logger.error(`[API] ${name} 失败:`, error);
      return otherwise as Answer | Extract<Otherwise, null>;
    }),
});

/** Answers whether it worked. */
export const worked = <Args extends unknown[]>(name: string, ask: Ask<Args, unknown>) =>
  orElse(
    name,
    false,
    loadable(ask.loads, (...args: Args) => ask(...args).then((): boolean => true)),
  );

/** Guests have none of it, and the server isn't asked. */
export const guestsGet = <Answer, Otherwise extends Answer | null, Args extends unknown[]>(
  otherwise: Otherwise,
  ask: Ask<Args, Answer>,
) =>
  loadable(ask.loads, async (...args: Args) =>
    (await getCurrentUserId()) ? ask(...args) : (otherwise as Answer | Extract<Otherwise, null>),
  );

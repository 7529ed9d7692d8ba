import {
  type InfiniteData,
  keepPreviousData,
  QueryClient,
  skipToken,
  type UseInfiniteQueryResult,
  useInfiniteQuery,
  useQuery,
} from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ApiError } from './api/error';
import { type Loadable, loadable } from './api/loadable';
import { forgetWithPerson } from './person';

export const cache = new QueryClient({
  defaultOptions: {
    queries: {
      retry: false,
      networkMode: 'always',
      refetchOnWindowFocus: false,
      // What failed comes by itself once the connection is back.
      refetchOnReconnect: ({ state }) => state.status === 'error',
    },
  },
});

// What was loaded for one person is never shown to the next; screens that still stand ask anew.
forgetWithPerson(() => {
  cache.removeQueries({ type: 'inactive' });
  cache.resetQueries();
});

export type Load<T> = { data: T | undefined; error: Error | null; reload: () => Promise<unknown> };
export type ChangeableLoad<T> = Load<T> & {
  /** Puts a change that the server took into what was loaded. */
  change: (change: (data: T) => T) => Promise<void>;
};

type Options = {
  /** For what never changes: whatever asks for it later takes what is there, also a page that is opened anew. */
  once?: boolean;
  /** What was asked for before stays until the new answer is there. */
  keep?: boolean;
  /**
   * Asks once for each page that opens, and shows nothing from before. For forms: they would save what is old, and
   * must not change when the learner comes back to them.
   */
  fresh?: boolean;
};
/** Stands where a load has nothing to ask yet, as while an id is missing. */
type Nothing = false | null | 0 | '';
type Asked<Params> = undefined extends Params
  ? [params?: Params | Nothing, options?: Options]
  : [params: Params | Nothing, options?: Options];

const isNothing = (params: unknown): params is Nothing => params !== undefined && !params;
/** Empty parameters aren't sent, so they don't make another key either. */
const keyOf = ({ loads }: { loads: string }, params: unknown) => [
  loads,
  typeof params === 'object' || params === undefined
    ? Object.fromEntries(Object.entries(params ?? {}).filter(([, value]) => (value ?? '') !== ''))
    : params,
];

/** What was deleted or closed meanwhile is no longer shown; any other failure of a reload leaves it standing. */
export const isWithdrawn = (error: Error | null) =>
  error instanceof ApiError && (error.status === 403 || error.status === 404);

/** Loads what a screen shows: `useLoad(libraryApi.getFolder, id && { folder_id: id })`. */
export function useLoad<Params, Answer>(
  load: Loadable<Params, Answer>,
  ...[params, { once, keep, fresh } = {}]: Asked<Params>
): ChangeableLoad<Answer> {
  const queryKey = keyOf(load, params);
  const [openedAt] = useState(Date.now);
  const query = useQuery({
    queryKey,
    // Reading the signal makes the query drop its answer once nobody waits for it.
    queryFn: isNothing(params) ? skipToken : ({ signal }) => load(params as Params, signal),
    staleTime: once || fresh ? Number.POSITIVE_INFINITY : 0,
    refetchOnMount: ({ state }) => (fresh ? state.dataUpdatedAt < openedAt && 'always' : true),
    placeholderData: keep ? keepPreviousData : undefined,
    subscribed: useIsFocused(),
  });
  const { data, error, refetch } = query;
  const reload = () => {
    // Without this, a reload during the first load would wait for the older answer.
    cache.cancelQueries({ queryKey, exact: true });
    return refetch();
  };
  const change = async (change: (data: Answer) => Answer) => {
    // A reload on its way would still bring the old.
    await cache.cancelQueries({ queryKey, exact: true });
    if (cache.getQueryData(queryKey) === undefined) await refetch();
    else cache.setQueryData<Answer>(queryKey, (data) => data && change(data));
  };
  // The query redraws the screen only for fields that were read of it: these are read only where they are needed.
  const isOld = fresh && !query.isPlaceholderData && query.dataUpdatedAt < openedAt;
  const isMissing = isNothing(params) || isWithdrawn(error) || isOld;
  return { data: isMissing ? undefined : data, error, reload, change };
}

const PAUSE = 3000;
/** Asks again and again for as long as something is being made. */
export function useReloadWhile({ reload }: Load<unknown>, isMaking: boolean) {
  const again = useEffectEvent(reload);
  useEffect(() => {
    if (!isMaking) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const ask = async () => {
      await again();
      if (timer) timer = setTimeout(ask, PAUSE);
    };
    timer = setTimeout(ask, PAUSE);
    return () => {
      clearTimeout(timer);
      timer = undefined;
    };
  }, [isMaking]);
}

/** Its first answer is still to come. */
export const isAwaited = ({ data, error }: Pick<Load<unknown>, 'data' | 'error'>) =>
  data === undefined && !error;

/** Holds a load back until the others beside it have come too, or have failed. */
export const beside = <T>(load: Load<T>, ...others: Load<unknown>[]): Load<T> => ({
  ...load,
  data: !others.some(isAwaited) ? load.data : undefined,
  reload: () => Promise.all([load, ...others].map(({ reload }) => reload())),
});

/** Asks for what a screen is about to show. Until the answer comes, it shows `kept`, from an earlier time. */
export function loadAhead<Params, Answer>(load: Loadable<Params, Answer>, params: Params, kept?: Answer) {
  const queryKey = keyOf(load, params);
  // Whatever came meanwhile is newer.
  if (kept !== undefined) cache.setQueryData(queryKey, (data) => data ?? kept, { updatedAt: 1 });
  return cache.prefetchQuery({ queryKey, queryFn: ({ signal }) => load(params, signal) });
}

/** Drops what this has brought: for these params, else whatever it was asked for. */
export const forgetLoaded = <Params>(load: Loadable<Params, unknown>, params?: NoInfer<Params>) =>
  cache.removeQueries({ queryKey: params ? keyOf(load, params) : [load.loads] });

/** Asks anew for all that this has brought, where it is still shown. */
export async function reloadShown({ loads }: { loads: string }) {
  const queryKey = [loads];
  // What was asked for before the change would bring the old.
  await cache.cancelQueries({ queryKey });
  await cache.invalidateQueries({ queryKey });
}

/** Puts a change that the server took into all that this has brought, whatever it was asked for. */
export async function changeLoaded<Answer>(
  { loads }: Loadable<never, Answer>,
  change: (data: Answer) => Answer,
) {
  const queryKey = [loads];
  // A reload on its way would still bring the old; what comes for the first time is waited for.
  await cache.cancelQueries({ queryKey, predicate: ({ state }) => state.data !== undefined });
  cache.setQueriesData<Answer>({ queryKey }, (data) => data && change(data));
}

/** Asks anew for all that the screen in front shows, whichever part of it has asked. */
export const reloadScreen = () => cache.refetchQueries({ type: 'active' });

/** Keeps only the first page of a list when its screen closes, so that it opens quickly the next time. */
function useFirstPageNext(queryKey: unknown[]) {
  const key = JSON.stringify(queryKey);
  useEffect(
    () => () => {
      cache.setQueryData<InfiniteData<unknown>>(
        JSON.parse(key),
        (data) => data && { pages: data.pages.slice(0, 1), pageParams: data.pageParams.slice(0, 1) },
      );
    },
    [key],
  );
}

export type Pages<T> = Load<T[]> & {
  /** How many there are in all, where the list tells. */
  total?: number;
  hasMore: boolean;
  more: () => void;
  loadingMore: boolean;
  moreFailed: boolean;
};

type Growing = Pick<
  UseInfiniteQueryResult,
  'isFetching' | 'isFetchingNextPage' | 'hasNextPage' | 'fetchNextPage'
>;
/** Asks for the next rows: at once, or when what is being asked for anew has come. */
function useMore({ isFetching, isFetchingNextPage, hasNextPage, fetchNextPage }: Growing) {
  const isWanted = useRef(false);
  const isAsking = useRef(false);
  function ask() {
    isWanted.current = false;
    if (!hasNextPage || isAsking.current) return;
    isAsking.current = true;
    fetchNextPage().finally(() => {
      isAsking.current = false;
    });
  }
  const askWhenFree = useEffectEvent(ask);
  useEffect(() => {
    if (!isFetching && isWanted.current) askWhenFree();
  }, [isFetching]);
  return () => {
    if (!isFetching) ask();
    else if (!isFetchingNextPage) isWanted.current = true;
  };
}

type Slice = { limit?: number; offset?: number };
/** A list comes by itself, or as a page that also counts the whole. */
type Rows<Row> = Row[] | { items: Row[]; total?: number };
const rowsIn = <Row>(answer: Rows<Row>) => (Array.isArray(answer) ? answer : answer.items);

/** Coming back to a long list would ask for every page again, so that is done only after something has changed. */
const whenShort = ({ state }: { state: { data?: { pages: unknown[] }; isInvalidated: boolean } }) =>
  state.isInvalidated || (state.data?.pages.length ?? 0) < 2;

/** A growing list as a screen takes it. What was withdrawn is no longer shown. */
function usePagesOf<Row>(query: UseInfiniteQueryResult<InfiniteData<Rows<Row>>>): Pages<Row> {
  const { data, error, refetch, hasNextPage, isFetchingNextPage, isFetchNextPageError } = query;
  const last = data?.pages.at(-1);
  const rows = data?.pages.flatMap(rowsIn);
  return {
    data: isWithdrawn(error) ? undefined : rows,
    // Some servers give only the length of the page.
    total: last && 'total' in last ? Math.max(last.total ?? 0, rows?.length ?? 0) : undefined,
    error,
    reload: refetch,
    hasMore: hasNextPage,
    more: useMore(query),
    loadingMore: isFetchingNextPage,
    moreFailed: isFetchNextPageError,
  };
}

/** Loads a list as far as the learner scrolls, `limit` rows at a time. */
export function usePages<Params, Row>(
  load: Loadable<Params & Slice, Rows<Row>>,
  { limit, ...params }: NoInfer<Params> & { limit: number },
): Pages<Row> {
  const queryKey = [...keyOf(load, params), 'pages'];
  useFirstPageNext(queryKey);
  return usePagesOf(
    useInfiniteQuery({
      queryKey,
      queryFn: ({ pageParam: offset, signal }) => load({ ...(params as Params), limit, offset }, signal),
      initialPageParam: 0,
      getNextPageParam: (last, pages) => (rowsIn(last).length < limit ? undefined : pages.length * limit),
      refetchOnMount: whenShort,
      subscribed: useIsFocused(),
    }),
  );
}

type ToCursor<Item> = { items: Item[]; next_cursor?: string | null };

/** The same for a list that says itself where it goes on. What was asked for before can stay meanwhile, as in `useLoad`. */
export function useCursorPages<Params, Item>(
  load: Loadable<NoInfer<Params> & { cursor?: string | null }, ToCursor<Item>>,
  params: Params | Nothing,
  { keep }: Pick<Options, 'keep'> = {},
) {
  const queryKey = [...keyOf(load, params), 'pages'];
  useFirstPageNext(queryKey);
  const pages = usePagesOf(
    useInfiniteQuery({
      queryKey,
      queryFn: isNothing(params)
        ? skipToken
        : ({ pageParam: cursor, signal }) => load({ ...(params as Params), cursor }, signal),
      initialPageParam: '',
      getNextPageParam: ({ next_cursor }) => next_cursor || undefined,
      refetchOnMount: whenShort,
      placeholderData: keep ? keepPreviousData : undefined,
      subscribed: useIsFocused(),
    }),
  );
  return isNothing(params) ? { ...pages, data: undefined } : pages;
}

const FEW = 100;

/** Reads a list to its end. `meanwhile` gets the rows that are there while more are on their way. */
export async function readToTheEnd<Params, Row extends { id: number | string }>(
  load: Loadable<Params & Slice, Rows<Row>>,
  params: NoInfer<Params>,
  signal = new AbortController().signal,
  meanwhile?: (rows: Row[]) => void,
) {
  // What is added meanwhile moves the rest on, so that a row can come twice.
  const rows = new Map<Row['id'], Row>();
  for (let offset = 0, limit = FEW; !signal.aborted; limit = 5 * FEW) {
    const slice = rowsIn(await load({ ...params, limit, offset }, signal));
    for (const row of slice) rows.set(row.id, row);
    // A server may give fewer at a time than it is asked for.
    if (slice.length < FEW) break;
    offset += slice.length;
    if (!signal.aborted) meanwhile?.([...rows.values()]);
  }
  return [...rows.values()];
}

/**
 * The same call, read to the end of its list. The first rows show while the others are on their way; a later
 * reload replaces them all at once.
 */
export function toTheEnd<Params, Row extends { id: number }>(load: Loadable<Params & Slice, Rows<Row>>) {
  const whole: Loadable<Params, Row[]> = loadable(`${load.loads} to the end`, (params, signal) => {
    const key = keyOf(whole, params);
    const isFirst = cache.getQueryData(key) === undefined;
    const show = (rows: Row[]) => cache.setQueryData(key, rows);
    return readToTheEnd(load, params, signal, isFirst ? show : undefined);
  });
  return whole;
}

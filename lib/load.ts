import { QueryClient, type QueryKey, skipToken, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { ApiError } from './api/http';
import { forgetWithPerson } from './person';

export const cache = new QueryClient({
  defaultOptions: { queries: { retry: false, networkMode: 'always', refetchOnWindowFocus: false } },
});

// What was loaded for one person is never shown to the next; screens that still stand ask anew.
forgetWithPerson(() => {
  cache.removeQueries({ type: 'inactive' });
  cache.resetQueries();
});

export type Load<T> = { data: T | undefined; error: Error | null; reload: () => Promise<unknown> };

type Options = {
  /** Coming back to the screen keeps what it has, and asks no more. */
  once?: boolean;
};

/** What was deleted or closed meanwhile is no longer shown; any other failure of a reload leaves it standing. */
const isWithdrawn = (error: Error | null) =>
  error instanceof ApiError && (error.status === 403 || error.status === 404);

/** Loads what a screen shows. Without a `load` there is nothing, as while an id is missing. */
export function useLoad<T>(
  key: QueryKey,
  load: ((signal: AbortSignal) => Promise<T>) | null | false,
  { once }: Options = {},
): Load<T> {
  const { data, error, refetch } = useQuery({
    queryKey: key,
    // Reading the signal makes the query drop its answer once nobody waits for it.
    queryFn: load ? ({ signal }) => load(signal) : skipToken,
    staleTime: once ? Number.POSITIVE_INFINITY : 0,
    subscribed: useIsFocused(),
  });
  const reload = () => {
    // Without this, a reload during the first load would wait for the older answer.
    cache.cancelQueries({ queryKey: key, exact: true });
    return refetch();
  };
  return { data: load && !isWithdrawn(error) ? data : undefined, error, reload };
}

/** Puts a change that the server took into what was loaded; a reload on its way would still bring the old. */
export async function changeLoaded<T>(key: QueryKey, change: (data: T) => T) {
  await cache.cancelQueries({ queryKey: key, exact: true });
  cache.setQueryData<T>(key, (data) => data && change(data));
}

export type Pages<T> = Load<T[]> & { more: () => void; loadingMore: boolean };

/** `load` answers page 1, 2, … ; an answer shorter than `size` is the last. */
export function usePages<T>(
  key: QueryKey,
  size: number,
  load: (page: number, signal: AbortSignal) => Promise<T[]>,
): Pages<T> {
  const { data, error, refetch, fetchNextPage, hasNextPage, isFetching, isFetchingNextPage } =
    useInfiniteQuery({
      queryKey: key,
      queryFn: ({ pageParam, signal }) => load(pageParam, signal),
      initialPageParam: 1,
      getNextPageParam: (last, pages) => (last.length < size ? undefined : pages.length + 1),
      // Coming back would ask for every page again; a long list is asked for anew only when told to.
      refetchOnMount: ({ state }) => (state.data?.pages.length ?? 0) < 2,
      subscribed: useIsFocused(),
    });
  const more = () => {
    if (hasNextPage && !isFetching) fetchNextPage();
  };
  return { data: data?.pages.flat(), error, reload: refetch, more, loadingMore: isFetchingNextPage };
}

type Slice = { limit: number; offset: number };
const FEW = 100;

/**
 * Reads a list to its end. The first rows show while the others are on their way; a later reload replaces
 * them all at once.
 */
export function useWholeList<T extends { id: number }>(
  key: QueryKey,
  load: ((slice: Slice) => Promise<T[]>) | false,
) {
  const readAll = async (signal: AbortSignal) => {
    const isFirst = cache.getQueryData(key) === undefined;
    // What is added meanwhile moves the rest on, so that a row can come twice.
    const rows = new Map<number, T>();
    for (let offset = 0, limit = FEW; load && !signal.aborted; limit = 5 * FEW) {
      const slice = await load({ limit, offset });
      for (const row of slice) rows.set(row.id, row);
      // A server may give fewer at a time than it is asked for.
      if (slice.length < FEW) break;
      offset += slice.length;
      if (isFirst && !signal.aborted) cache.setQueryData(key, [...rows.values()]);
    }
    return [...rows.values()];
  };
  return useLoad(key, load && readAll);
}

/*
 * Binds the endpoints for articles from outside sources: reading groups, sources and articles, and
 * changing what is read, starred or subscribed. Reads go through `orElse` with an empty fallback,
 * changes through `worked`. Groups and sources are picked out of the object they come in, so
 * callers get a bare list; the article list keeps its whole page, because its counts matter too.
 * `articleRecord` is exported so that articles from elsewhere are read by the same rules.
 */
import { call, orElse, type Page, pick, worked } from './call';
import { number, record, text, texts } from './complete';

/** An article of a source outside, with what the server's AI says of it. */
export type SubscriptionContent = {
  id: number;
  title: string;
  url?: string | null;
  summary?: string | null;
  ai_summary?: string | null;
  /**
   * Required, as `articleRecord` reads it with `texts`. `getContents` passes no reader, so there
   * it rests on what the server sends.
   */
  ai_tags: string[];
  ai_category?: string | null;
  /** Up to 1. */
  ai_importance?: number | null;
  source_name?: string | null;
  source_icon?: string | null;
  image_url?: string | null;
  published_at?: string | null;
  word_count?: number | null;
  read_time_minutes?: number | null;
  /**
   * This and `is_starred` are all that `updateContentState` takes. Both stay optional there, so `{
   * is_starred: true }` can be sent without touching the other.
   */
  is_read?: boolean;
  is_starred?: boolean;
};
/**
 * The fallback in `getContents` spells out this whole shape, so a new required field here needs a
 * value there too.
 */
type ContentPage = Page<SubscriptionContent> & { unread_count: number; has_more: boolean };
/**
 * `getContents` has defaults for three of these: page 1, limit 20 and 'desc'. With `{ page: 2 }`
 * the limit is still 20; `sort_by` has no default.
 */
type ContentFilter = {
  group_id?: number;
  source_id?: number;
  is_read?: boolean;
  is_starred?: boolean;
  keyword?: string;
  page?: number;
  limit?: number;
  sort_by?: string;
  sort_order?: 'asc' | 'desc';
};
/**
 * The defaults are page 1 and limit 50. `getSources` hands on only `items`, without the total, so
 * a caller who wants a 51st source has to ask for page 2.
 */
type SourceFilter = {
  category?: string;
  keyword?: string;
  is_official?: boolean;
  page?: number;
  limit?: number;
};

/** Also reads an article that comes with an address, which anybody can write. */
export const articleRecord = record<SubscriptionContent>({
  title: text,
  url: text,
  summary: text,
  ai_summary: text,
  ai_tags: texts,
  ai_category: text,
  ai_importance: number,
  source_name: text,
  source_icon: text,
  image_url: text,
  word_count: number,
  read_time_minutes: number,
});

/**
 * The label given first to `orElse` and `worked` repeats the member's name as plain text, so
 * rename both together.
 */
export const subscriptionApi = {
  getGroups: orElse(
    'subscriptionApi.getGroups',
    [],
    pick('groups', [], call('GET /subscriptions/groups')<{ groups: unknown[] }>),
  ),
  getContents: orElse(
    'subscriptionApi.getContents',
    { items: [], total: 0, unread_count: 0, has_more: false },
    call('GET /subscriptions/contents', { defaults: { page: 1, limit: 20, sort_order: 'desc' } })<
      ContentPage,
      ContentFilter
    >,
  ),
  getSources: orElse(
    'subscriptionApi.getSources',
    [],
    pick(
      'items',
      [],
      call('GET /subscriptions/sources', { defaults: { page: 1, limit: 50 } })<Page<unknown>, SourceFilter>,
    ),
  ),
  getSubscribedSources: orElse(
    'subscriptionApi.getSubscribedSources',
    [],
    pick('items', [], call('GET /subscriptions/subscribe/sources')<Page<unknown>>),
  ),
  getContent: orElse(
    'subscriptionApi.getContent',
    null,
    call('GET /subscriptions/contents/{content_id}', { answer: articleRecord })<SubscriptionContent>,
  ),
  updateContentState: worked(
    'subscriptionApi.updateContentState',
    call('PATCH /subscriptions/contents/{content_id}/state')<
      unknown,
      Pick<SubscriptionContent, 'is_read' | 'is_starred'>
    >,
  ),
  markAllRead: worked(
    'subscriptionApi.markAllRead',
    call('POST /subscriptions/contents/mark-all-read', { inQuery: true })<unknown, { group_id?: number }>,
  ),
  subscribeSource: worked(
    'subscriptionApi.subscribeSource',
    call('POST /subscriptions/subscribe/source')<unknown, { source_id: number }>,
  ),
};

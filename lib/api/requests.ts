/*
 * Handles the board of wishes, with its votes and comments, and the plugins with the feature
 * requests made to each. Each call passes the same `coded` option, and most are wrapped so that a
 * failure becomes a plain value: an empty page or list where nothing to show will do, null where
 * the caller has to notice. Creating a request answers only its id, so the full entry has to be
 * loaded separately.
 */
import { call, EMPTY_PAGE, orElse, type Page, page, pick, worked } from './call';
import { ifAny, record } from './complete';

/** A wish for content or a feature, on the board where learners vote for it. */
export type PlatformRequest = {
  id: number;
  title: string;
  /** May end in contact details, which only the author sees. */
  description?: string | null;
  category: string;
  category_label?: string;
  /**
   * Tells how far the wish itself has got; whether it may stand on the board is a separate matter,
   * held in `moderation_status`.
   */
  status: 'open' | 'planned' | 'in_progress' | 'done' | 'rejected';
  /** Null for everybody but the author. */
  author_id?: number | null;
  author_name?: string | null;
  created_at: string;
  is_public?: boolean;
  /** "pending" and "rejected" ones don't stand on the board. */
  moderation_status?: string | null;
  moderation_note?: string | null;
  contact_note?: string | null;
  ai_summary?: string | null;
  vote_count: number;
  is_voted?: boolean;
  comment_count?: number;
};
export type PlatformRequestComment = {
  id: number;
  content: string;
  author_name?: string | null;
  is_mine?: boolean;
  created_at: string;
};

type RequestFilter = {
  sort?: 'votes' | 'newest';
  category?: string;
  pending_only?: boolean;
  discover_only?: boolean;
  feature_only?: boolean;
  mine_only?: boolean;
  limit?: number;
  offset?: number;
};
type NewRequest = {
  title: string;
  description: string;
  category?: string;
  is_public?: boolean;
  contact_note?: string;
};
type Slice = { limit?: number; offset?: number };

/**
 * Spread into a new object where a call needs further options, so this shared one stays unchanged.
 */
const coded = { coded: true };
/**
 * Used for the list and for a single request, so `vote_count` gets the same default of 0 in both.
 */
const request = record<PlatformRequest>({ vote_count: 0 });

export const getPlatformRequests = orElse(
  'getPlatformRequests',
  EMPTY_PAGE,
  call('GET /plugins/platform-requests', { ...coded, answer: page(request) })<
    Page<PlatformRequest>,
    RequestFilter
  >,
);
/**
 * Null covers a failed request as well as an answer whose `item` is null; callers can't tell which
 * it was.
 */
export const getPlatformRequest = orElse(
  'getPlatformRequest',
  null,
  pick(
    'item',
    null,
    call('GET /plugins/platform-requests/{request_id}', {
      ...coded,
      answer: record<{ item: PlatformRequest | null }>({ item: ifAny(request) }),
    })<{ item: PlatformRequest | null }>,
  ),
);
/**
 * A wish is public unless the caller says otherwise, so a private one must send `is_public:
 * false`.
 */
export const createPlatformRequest = orElse(
  'createPlatformRequest',
  null,
  pick(
    'request_id',
    null,
    call('POST /plugins/platform-requests', {
      ...coded,
      defaults: { category: 'general', is_public: true, contact_note: '' },
    })<{ request_id?: number }, NewRequest>,
  ),
);
export const deletePlatformRequest = worked(
  'deletePlatformRequest',
  call('DELETE /plugins/platform-requests/{request_id}', coded),
);
/** Gives the learner's vote, or takes it back; `is_voted` says which, where another page may have been first. */
export const voteFeatureRequest = orElse(
  'voteFeatureRequest',
  null,
  call('POST /plugins/feature-requests/{request_id}/vote', coded)<
    { is_voted?: boolean; vote_count?: number },
    { is_voted?: boolean }
  >,
);

/**
 * Falls back to null, not to an empty page as the list of requests does, so a failed load can be
 * told from a wish without comments.
 */
export const getPlatformRequestComments = orElse(
  'getPlatformRequestComments',
  null,
  call('GET /plugins/platform-requests/{request_id}/comments', {
    ...coded,
    answer: page<PlatformRequestComment>(),
  })<Page<PlatformRequestComment>, Slice>,
);
/**
 * Answers the stored comment, whose `id` is needed to delete it later.
 */
export const createPlatformRequestComment = orElse(
  'createPlatformRequestComment',
  null,
  pick(
    'comment',
    null,
    call('POST /plugins/platform-requests/{request_id}/comments', coded)<
      { comment?: PlatformRequestComment },
      { content: string }
    >,
  ),
);
/**
 * The path names two ids, so the comment's own is not enough: `request_id` has to be given too.
 */
export const deletePlatformRequestComment = worked(
  'deletePlatformRequestComment',
  call('DELETE /plugins/platform-requests/{request_id}/comments/{comment_id}', coded),
);

/**
 * The entries are `unknown` and no reader is named, so callers must check the fields themselves.
 */
export const getPluginsDiscover = orElse(
  'getPluginsDiscover',
  EMPTY_PAGE,
  call('GET /plugins/discover', coded)<
    Page<unknown>,
    Slice & { category?: string; sort?: string; q?: string }
  >,
);
export const getPluginDetail = orElse(
  'getPluginDetail',
  null,
  pick('plugin', null, call('GET /plugins/{plugin_id}', coded)<{ plugin?: unknown }>),
);
/**
 * Sorted by votes unless told otherwise; an empty list may also mean that the request failed.
 */
export const getPluginFeatureRequests = orElse(
  'getPluginFeatureRequests',
  [],
  pick(
    'items',
    [],
    call('GET /plugins/{plugin_id}/feature-requests', { ...coded, defaults: { sort: 'votes' } })<
      Page<unknown>,
      { sort?: string }
    >,
  ),
);
/**
 * Belongs to one plugin and, unlike a wish for the board, fills in no defaults.
 */
export const createFeatureRequest = orElse(
  'createFeatureRequest',
  null,
  pick(
    'request_id',
    null,
    call('POST /plugins/{plugin_id}/feature-requests', coded)<
      { request_id?: number },
      { title: string; description?: string }
    >,
  ),
);

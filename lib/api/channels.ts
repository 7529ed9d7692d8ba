/*
 * Describes channels and their episodes, and holds the server calls that list, change, fill and
 * filter them. Most of the calls are plain `call` declarations, and the readings above them put
 * arrays and zeros where an answer leaves fields out, so that screens can loop and count without
 * checks. Listing episodes and getting a single one are wrapped to reshape what goes out or comes
 * back. Writing an episode is different: it opens an event stream and follows it until the stream
 * ends or reports an error.
 */
import { call, pick, rows } from './call';
import { byName, list, record } from './complete';
import { open } from './direct';
import { ApiError } from './error';
import { EVENTS, readEvents } from './events';
import { loadable } from './loadable';

export type ChannelSource = {
  kind: 'rss' | 'wechat_mp' | 'html' | 'bilibili';
  /** An address, or the id of a public account. */
  url: string;
  config?: Record<string, unknown>;
};
/** What its owner decides. Only feeds have sources and a schedule. */
export type ChannelSettings = {
  /**
   * `patch` takes any part of these settings and adds no defaults, so it sends only what the
   * caller names, while `create` needs at least the title and a kind.
   */
  title: string;
  description?: string | null;
  topic_prompt?: string | null;
  cover_url?: string | null;
  is_public?: boolean;
  is_discoverable?: boolean;
  sources?: ChannelSource[];
  /** "digest" makes news cards of what was found, "raw" lets it through. */
  ingestion_mode?: 'digest' | 'raw';
  /** How many found items make an episode. */
  fetch_window?: number;
  update_strategy?: 'manual' | 'scheduled';
  schedule_kind?: 'cron' | 'every' | 'at';
  schedule_expr?: string | null;
  schedule_tz?: string | null;
  keyword_whitelist?: string[];
  keyword_blacklist?: string[];
};
/**
 * Kept out of `ChannelSettings`, so the type of `patch` offers no way to turn a feed into a
 * column; `create` asks for it, and the two channel lists can filter by it.
 */
type ChannelKind = 'feed' | 'column';
export type Channel = ChannelSettings & {
  id: number;
  /** A feed is filled from outside, a column by its owner. */
  kind?: ChannelKind;
  is_owner?: boolean;
  is_subscribed?: boolean;
  /**
   * The one count that `channelRecord` fills in with 0; the optional counts may be missing and
   * need a fallback where they are shown.
   */
  episode_count: number;
  subscriber_count?: number | null;
  unread_count?: number;
  item_count?: number;
  last_episode_at?: string | null;
  last_fetched_at?: string | null;
  /** Above 0 for a recommended one. */
  official_rank?: number;
  owner_user_id?: number;
  owner_nickname?: string | null;
  owner_avatar_url?: string | null;
};

export type ChannelEntry = {
  id: number;
  title: string;
  description?: string | null;
  icon?: string | null;
  /** An announcement, a news card as JSON, or plain text. */
  text_content?: string | null;
  external_url?: string | null;
  primary_content_id?: number | null;
  primary_item_type?: string | null;
};
/**
 * Listing and getting episodes ensure that `entries` is an array. Changing and publishing have no
 * reading, so there the episode is just as the server sent it.
 */
export type ChannelEpisode = {
  batch: {
    id: number;
    seq_no?: number | null;
    title: string;
    note?: string | null;
    /** "draft", or published. */
    batch_status?: string;
    /** "material_folder", or like a course. */
    presentation_mode?: string;
    episode_format?: string | null;
    /** The lesson that carries it. */
    primary_node_id?: number | null;
    published_at?: string | null;
    created_at: string;
  };
  entries: ChannelEntry[];
};
/**
 * Items point to content that already exists, by its id. `changeEpisode` accepts the same fields
 * without `status`, because publishing a draft has a call of its own.
 */
export type ChannelEpisodeCreate = {
  title: string;
  summary?: string;
  cover_url?: string | null;
  items: { kind: 'content_ref'; content_id: number }[];
  status: 'draft' | 'published';
  published_at?: string | null;
};
/** What a feed has found, and waits for the next episode. */
export type ChannelSourceItem = {
  id: number;
  title?: string | null;
  link: string;
  summary?: string | null;
  source_kind?: string;
  published_at?: string | null;
};
/**
 * `fetchNow` answers this with zeros and an empty `batch_ids` for whatever the server leaves out.
 */
export type FetchNowResult = { inserted_count: number; pending_count: number; batch_ids: number[] };
export type FeedTemplate = {
  id: number | string;
  title: string;
  topic_prompt?: string;
  sources: ChannelSource[];
};
/** A feed behind a web address. */
export type FeedCandidate = { url: string; title?: string | null };

export type ChannelFilterOption = { value: string; label: string; item_count?: number };
export type ChannelFilterDimension = {
  key: string;
  label: string;
  /** Several can be chosen where this is "tag", or `multiple` is set. */
  type?: string;
  multiple?: boolean;
  options?: ChannelFilterOption[];
};
/** By the dimension's key. */
export type ChannelFilterValues = Record<string, string | string[]>;

/**
 * Joined to the pages of channels and episodes; both calls take a `cursor` among their parameters
 * to go on from there. A reading keeps fields that it doesn't name, so `next_cursor` passes
 * through untouched.
 */
type Cursor = { next_cursor?: string | null };
type EpisodeFilter = {
  limit?: number;
  cursor?: string | null;
  include_drafts?: boolean;
  filters?: ChannelFilterValues;
};

/**
 * Used for single channels and for the rows of both lists, so a null or missing `episode_count`
 * reads as 0 in all of them.
 */
export const channelRecord = record<Channel>({ episode_count: 0 });
const episodePage = rows(record<ChannelEpisode>({ entries: list() }));
const feedTemplate = record<FeedTemplate>({ sources: list() });
const fetched = record<FetchNowResult>({ inserted_count: 0, pending_count: 0, batch_ids: list() });

/**
 * The raw call behind `listEpisodes`. It takes the filters as one JSON text, since they go into
 * the query of a GET, where a nested object has no place of its own.
 */
const episodes = call('GET /channels/{channel_id}/episodes', { answer: episodePage })<
  Cursor & { items: ChannelEpisode[] },
  Omit<EpisodeFilter, 'filters'> & { filters_json?: string }
>;
/**
 * The server answers a single episode in the same `items` page as a list. This takes the rows out,
 * and `getEpisode` then answers the first of them, or null when there are none.
 */
const episode = pick(
  'items',
  [],
  call('GET /channels/{channel_id}/episodes/{batch_id}', { answer: episodePage })<{
    items: ChannelEpisode[];
  }>,
);

/**
 * Names found in a path, such as `channel_id`, go into the address, and the rest becomes the query
 * of a GET or the JSON body of a POST, PATCH or PUT. `listEpisodes` turns `{ level: ['a', 'b'] }`
 * into the text `{"level":["a","b"]}`, and passes null when no filter is chosen. Both deletions
 * count a 404 as done, because an earlier try may have succeeded. Calls without an `answer`
 * reading hand on what the server sent, so their optional fields need checking.
 */
export const channelsApi = {
  /** The learner's own and the subscribed ones. */
  list: call('GET /channels', { answer: list(channelRecord) })<Channel[], { kind?: ChannelKind }>,
  discover: call('GET /channels/discover', { answer: rows(channelRecord) })<
    Cursor & { items: Channel[] },
    { keyword?: string; cursor?: string; limit?: number; kind?: ChannelKind; category_key?: string }
  >,
  get: call('GET /channels/{channel_id}', { answer: channelRecord })<Channel>,
  create: call('POST /channels')<Channel, ChannelSettings & { kind: ChannelKind }>,
  patch: call('PATCH /channels/{channel_id}')<unknown, Partial<ChannelSettings>>,
  remove: call('DELETE /channels/{channel_id}')<unknown>,
  subscribe: call('POST /channels/{channel_id}/subscribe')<unknown>,
  unsubscribe: call('POST /channels/{channel_id}/unsubscribe')<unknown>,
  markRead: call('POST /channels/{channel_id}/mark-read', { defaults: { clear_unread: true } })<unknown>,

  feedTemplates: call('GET /channels/feed-templates', {
    answer: record<{ templates: FeedTemplate[] }>({ templates: list(feedTemplate) }),
  })<{ templates: FeedTemplate[] }>,
  discoverFeeds: call('POST /channels/sources/discover-feeds', { answer: rows<FeedCandidate>() })<
    { items: FeedCandidate[] },
    { url: string }
  >,
  fetchNow: call('POST /channels/{channel_id}/fetch-now', { answer: fetched })<FetchNowResult>,
  listSourceItems: call('GET /channels/{channel_id}/source-items', { answer: rows<ChannelSourceItem>() })<
    { items: ChannelSourceItem[] },
    { status?: string; limit?: number }
  >,

  listEpisodes: loadable(
    episodes.loads,
    ({ filters = {}, ...filter }: EpisodeFilter & { channel_id: number }) =>
      episodes({ ...filter, filters_json: Object.keys(filters).length ? JSON.stringify(filters) : null }),
  ),
  getEpisode: loadable(
    episode.loads,
    async (place: { channel_id: number; batch_id: number }) => (await episode(place))[0] ?? null,
  ),
  createEpisode: call('POST /channels/{channel_id}/episodes')<unknown, ChannelEpisodeCreate>,
  changeEpisode: call('PATCH /channels/{channel_id}/episodes/{batch_id}')<
    ChannelEpisode,
    Partial<Omit<ChannelEpisodeCreate, 'status'>>
  >,
  publishEpisode: call('POST /channels/{channel_id}/episodes/{batch_id}/publish')<ChannelEpisode>,
  deleteEpisode: call('DELETE /channels/{channel_id}/episodes/{batch_id}')<unknown>,
  bulkEpisodesFromFiles: call('POST /channels/{channel_id}/episodes/bulk-from-files')<unknown, object>,

  getFilterSchema: call('GET /channels/{channel_id}/filter-schema', {
    answer: record<{ dimensions: ChannelFilterDimension[] }>({ dimensions: list() }),
  })<{ dimensions: ChannelFilterDimension[] }>,
  inferFilterSchema: call('POST /channels/{channel_id}/filter-schema/infer', { defaults: { force: false } })<
    unknown,
    { force?: boolean }
  >,
  getFilterOptions: call('GET /channels/{channel_id}/filter-options', {
    answer: record<{ options: Record<string, ChannelFilterOption[]> }>({ options: byName(list()) }),
  })<{ options: Record<string, ChannelFilterOption[]> }, { dim_key?: string; limit_per_dim?: number }>,
  saveFilterValues: call('PUT /channels/{channel_id}/filter-values')<
    unknown,
    { filter_values: ChannelFilterValues }
  >,
};

/**
 * `error` is read when `type` is "error" and `batch_id` when it is "done"; events of other types
 * matter only to `onLine`.
 */
export type EpisodeGenerateEvent = { type: string; batch_id?: number; error?: string };

/** Has an episode written, and answers its id; a refusal and a failure on the way are errors. */
export async function streamChannelEpisodeGenerate(
  params: { channel_id: number; user_note: string | null },
  onLine?: (event: EpisodeGenerateEvent) => void,
) {
  // Stays empty until a "done" event arrives, so callers must allow for a missing `batch_id`.
  let made: { batch_id?: number } = {};
  const answer = await open('POST /channels/{channel_id}/episodes/generate', params, { accept: EVENTS });
  // `onLine` runs before the type is looked at, so a screen sees the "error" event too before the
  // `ApiError` is thrown. A "done" event doesn't stop the reading; if several came, the last would
  // set the id.
  await readEvents<EpisodeGenerateEvent>(answer, (event) => {
    onLine?.(event);
    if (event.type === 'error') throw new ApiError(event.error || '生成失败');
    if (event.type === 'done') made = { batch_id: event.batch_id };
  });
  return made;
}

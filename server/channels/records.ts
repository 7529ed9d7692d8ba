import type { ChannelFilterValues, Channel as ChannelItem, ChannelSource } from '@/lib/api/channels';
import { now } from '../clock';
import type { Records, Stored } from '../records';

export type Channel = Stored & {
  user_id: number;
  title: string;
  description: string;
  topic_prompt: string;
  kind: NonNullable<ChannelItem['kind']>;
  cover_url: string | null;
  is_public: boolean;
  /** Can be found by whoever doesn't know of it. */
  is_discoverable: boolean;
  /** Everybody sees it, and only those who follow it see what came out. */
  for_followers: boolean;
  official_rank: number;
  sources: ChannelSource[];
  ingestion_mode: 'digest' | 'raw';
  fetch_window: number;
  update_strategy: 'manual' | 'scheduled';
  schedule_kind: 'cron' | 'every' | 'at';
  schedule_expr: string;
  schedule_tz: string;
  keyword_whitelist: string[];
  keyword_blacklist: string[];
  last_episode_at: string | null;
  last_fetched_at: string | null;
  created_at: string;
};
export type Subscription = Stored & {
  user_id: number;
  channel_id: number;
  /** When they last saw what had come out. */
  seen_at: string;
};

/** What comes out together. */
export type Episode = Stored & {
  channel_id: number;
  /** Its number, once it is out. */
  seq_no: number | null;
  title: string;
  note: string;
  cover_url: string | null;
  status: 'draft' | 'published';
  episode_format: string | null;
  /** The lesson that carries it, where it belongs to a course. */
  primary_node_id: number | null;
  /** By dimension, for the filters. */
  tags: Record<string, string[]>;
  entry_count: number;
  /** The date that it carries. */
  published_at: string | null;
  /** When it really came out. */
  came_out_at: string | null;
  created_at: string;
};
export type Entry = Stored & {
  episode_id: number;
  title: string;
  description: string;
  /** A content of the owner's, or how something from outside is shown. */
  kind: 'content' | 'card' | 'notice' | 'link';
  content_id: number | null;
  content_format: string | null;
  /** Where it was found, and what it is called there. */
  link: string | null;
  source: string;
  /** The whole text of a notice. */
  body: string;
};

/** What a feed has found. It waits for an episode, and is remembered after that. */
export type SourceItem = Stored & {
  channel_id: number;
  link: string;
  title: string;
  summary: string;
  source: string;
  source_kind: ChannelSource['kind'];
  status: 'pending' | 'used';
  published_at: string | null;
};

export type ChosenFilters = Stored & { user_id: number; channel_id: number; values: ChannelFilterValues };

/** What others find a channel by. Its sources and words may be a hundred times as long. */
export const FOUND_BY = [
  'user_id',
  'kind',
  'last_episode_at',
  'title',
  'description',
  'topic_prompt',
] as const satisfies (keyof Channel)[];

export const channelCollections = ({ collection }: Records) => ({
  channels: collection<Channel>('channels', 'user_id', ['is_public', 'is_discoverable', ...FOUND_BY]).with({
    description: '',
    topic_prompt: '',
    kind: 'column',
    cover_url: null,
    is_public: false,
    is_discoverable: true,
    for_followers: false,
    official_rank: 0,
    sources: () => [],
    ingestion_mode: 'digest',
    fetch_window: 5,
    update_strategy: 'manual',
    schedule_kind: 'cron',
    schedule_expr: '',
    schedule_tz: 'Asia/Shanghai',
    keyword_whitelist: () => [],
    keyword_blacklist: () => [],
    last_episode_at: null,
    last_fetched_at: null,
    created_at: now,
  }),
  subscriptions: collection<Subscription>('channel_subscriptions', 'user_id', 'channel_id').with({
    seen_at: now,
  }),
  episodes: collection<Episode>('channel_episodes', 'channel_id', 'primary_node_id').with({
    seq_no: null,
    note: '',
    cover_url: null,
    status: 'draft',
    episode_format: null,
    primary_node_id: null,
    tags: () => ({}),
    entry_count: 0,
    published_at: null,
    came_out_at: null,
    created_at: now,
  }),
  entries: collection<Entry>('channel_entries', ['episode_id', 'content_id'], 'content_id').with({
    description: '',
    kind: 'content',
    content_id: null,
    content_format: null,
    link: null,
    source: '',
    body: '',
  }),
  sourceItems: collection<SourceItem>('channel_source_items', ['channel_id', 'link']).with({
    summary: '',
    source: '',
    status: 'pending',
    published_at: null,
  }),
  chosenFilters: collection<ChosenFilters>('channel_filters', ['user_id', 'channel_id']),
});

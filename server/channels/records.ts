import type { Channel as ChannelItem } from '@/lib/api/channels';
import { now } from '../clock';
import type { Records, Stored } from '../records';

export type Channel = Stored & {
  user_id: number;
  title: string;
  description: string;
  kind: NonNullable<ChannelItem['kind']>;
  cover_url: string | null;
  is_public: boolean;
  /** Can be found by whoever doesn't know of it. */
  is_discoverable: boolean;
  created_at: string;
};
export type Subscription = Stored & { user_id: number; channel_id: number; seen_at: string };
/** What came out together. */
export type Episode = Stored & {
  channel_id: number;
  title: string;
  status: 'draft' | 'published';
  entry_count: number;
  published_at: string | null;
  created_at: string;
};

export const channelCollections = ({ collection }: Records) => ({
  channels: collection<Channel>('channels', 'user_id').with({
    description: '',
    kind: 'column',
    cover_url: null,
    is_public: false,
    is_discoverable: true,
    created_at: now,
  }),
  subscriptions: collection<Subscription>('channel_subscriptions', 'user_id', 'channel_id').with({
    seen_at: now,
  }),
  episodes: collection<Episode>('channel_episodes', 'channel_id').with({
    status: 'draft',
    entry_count: 0,
    published_at: null,
    created_at: now,
  }),
});

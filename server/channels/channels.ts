import type { Channel as ChannelItem } from '@/lib/api/channels';
import { grouped } from '@/lib/grouped';
import { addressOf } from '../files';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import type { Channel } from './records';

export type Channels = ReturnType<typeof openChannels>;

/** Channels: what they hold, and who follows them. */
export function openChannels({ channels, subscriptions, episodes, users }: Store) {
  function listed(list: Channel[], viewer: User | null, origin: string): Shown<ChannelItem>[] {
    const channel_id = list.map(({ id }) => id);
    const followers = subscriptions.countBy('channel_id', { channel_id });
    const own = viewer ? subscriptions.where({ user_id: viewer.id, channel_id }) : [];
    const published = grouped(episodes.where({ channel_id, status: 'published' }), (one) => one.channel_id);
    const owners = users.where({ id: list.map(({ user_id }) => user_id) });
    return list.map(({ user_id, created_at: _, ...channel }) => {
      const out = published.get(channel.id) ?? [];
      const seen = own.find((subscription) => subscription.channel_id === channel.id);
      const timeOf = ({ published_at }: (typeof out)[0]) => published_at ?? '';
      const owner = owners.find(({ id }) => id === user_id);
      return {
        ...channel,
        owner_user_id: user_id,
        owner_nickname: owner?.nickname,
        owner_avatar_url: addressOf(origin, owner?.avatar_url),
        is_owner: user_id === viewer?.id,
        is_subscribed: Boolean(seen),
        subscriber_count: followers.get(channel.id) ?? 0,
        episode_count: out.length,
        item_count: out.reduce((sum, { entry_count }) => sum + entry_count, 0),
        unread_count: seen ? out.filter((one) => timeOf(one) > seen.seen_at).length : 0,
        last_episode_at: out.map(timeOf).sort().at(-1) ?? null,
      };
    });
  }
  return {
    listed,
    /** The learner's own, then those that they follow. */
    of(user: User) {
      const followed = subscriptions.where({ user_id: user.id }).map(({ channel_id }) => channel_id);
      const own = channels.where({ user_id: user.id });
      return [...own, ...channels.where({ id: followed }).filter(({ user_id }) => user_id !== user.id)];
    },
    /** What everybody may find, the newest first. */
    market: (keyword = '') =>
      channels
        .where({ is_public: true, is_discoverable: true }, { newest: true })
        .filter(({ title, description }) => `${title}\n${description}`.includes(keyword)),
  };
}

/*
 * Decides who may see a channel and who may read what comes out in it, and builds the view of it
 * that a viewer gets. There are two levels: an open channel can be looked at, while its episodes
 * may still be kept for followers. On opening, the same rule is handed to the library and the
 * courses, which follow a content or a course back through published episodes to their channels.
 * Methods that take an id go through `seen` before they ask about ownership or following. Counts
 * are worked out from the other tables on each view and not stored on the channel.
 */
import type { Channel as ChannelItem } from '@/lib/api/channels';
import { isFound } from '@/lib/discover/exam-names';
import { grouped } from '@/lib/grouped';
import { now } from '../clock';
import type { Courses } from '../courses/courses';
import { addressOf } from '../files';
import type { Contents } from '../library/contents';
import { gone, refuse } from '../refusal';
import { type Shown, without } from '../shown';
import type { Store, User } from '../store';
import { deletedIn } from './episodes';
import { type Channel, type Episode, FOUND_BY } from './records';

/** What its owner reads, and when, is nobody else's business. */
const NOT_FOR_READERS = {
  sources: [],
  keyword_whitelist: [],
  keyword_blacklist: [],
  schedule_kind: undefined,
  schedule_expr: undefined,
  schedule_tz: undefined,
};

export type Channels = ReturnType<typeof openChannels>;

/** Channels: whose they are, who follows them, and who reads what they bring. */
export function openChannels(store: Store, contents: Contents, courses: Courses) {
  const { channels, subscriptions, episodes, entries, users } = store;

  // A guest is null and follows nothing.
  const follows = (user: User | null, { id: channel_id }: Channel) =>
    Boolean(user && subscriptions.first({ user_id: user.id, channel_id }));
  const isOpen = (user: User | null, channel: Channel) =>
    channel.is_public || channel.user_id === user?.id || follows(user, channel);
  // Narrower than `isOpen`: a public channel marked `for_followers` can be found and looked at by
  // a stranger, who gets its episodes only after following it.
  const isRead = (user: User | null, channel: Channel) =>
    isOpen(user, channel) &&
    (!channel.for_followers || channel.user_id === user?.id || follows(user, channel));

  // One readable channel is enough: a content that came out in both a private and a public channel
  // is open to whoever reads the public one.
  const isReadIn = (user: User | null, found: Episode[]) =>
    found.length > 0 &&
    channels.where({ id: found.map(({ channel_id }) => channel_id) }).some((one) => isRead(user, one));

  /** Whoever reads a channel reads what lies in its episodes, in every viewer, and the lessons that they are. */
  contents.opens((user, { id: content_id, deleted_at }) => {
    // Entries stay when their content is deleted, so without this line a deleted text would remain
    // readable through an old episode.
    if (deleted_at) return false;
    const id = entries.where({ content_id }).map(({ episode_id }) => episode_id);
    return id.length > 0 && isReadIn(user, episodes.where({ id, status: 'published' }));
  });
  courses.opens((user, primary_node_id) =>
    isReadIn(user, episodes.where({ primary_node_id, status: 'published' })),
  );

  // Tells a channel that is gone from one that is closed to this person. It says nothing yet about
  // reading the episodes.
  function seen(user: User | null, id: number) {
    const channel = channels.get(id) ?? gone('频道不存在或已删除');
    return isOpen(user, channel) ? channel : refuse(403, '这个频道没有公开');
  }

  // The tables are asked once for the whole list and then matched in memory, so a longer list
  // needs no more queries. The order of the list is kept.
  function listed(list: Channel[], viewer: User | null, origin: string): Shown<ChannelItem>[] {
    const channel_id = list.map(({ id }) => id);
    const followers = subscriptions.countBy('channel_id', { channel_id });
    const own = viewer ? subscriptions.where({ user_id: viewer.id, channel_id }) : [];
    const published = grouped(episodes.where({ channel_id, status: 'published' }), (one) => one.channel_id);
    const episode_id = [...published.values()].flat().map(({ id }) => id);
    // `entry_count` was noted when the episode was filled and still includes contents deleted
    // since. With 5 noted and 2 deleted, 3 are shown.
    const deleted = grouped(deletedIn(store, episode_id), (one) => one.episode_id);
    const owners = users.where({ id: list.map(({ user_id }) => user_id) });
    return list.map((channel) => {
      // Published episodes only, so drafts enter no count, not even the owner's own. Unread ones
      // go by `came_out_at` and not by the date shown, so an episode dated back still counts as
      // new to a follower.
      const out = published.get(channel.id) ?? [];
      const followed = own.find((subscription) => subscription.channel_id === channel.id);
      const owner = owners.find(({ id }) => id === channel.user_id);
      // The channel is spread first and the owner's or the readers' version of its fields after
      // it. The other way round, the sources and keywords would go out to readers.
      return {
        ...without(channel, 'user_id', 'created_at', 'for_followers'),
        ...(channel.user_id === viewer?.id
          ? {
              sources: channel.sources.map((source) => ({
                ...source,
                url: addressOf(origin, source.url) ?? '',
              })),
            }
          : NOT_FOR_READERS),
        owner_user_id: channel.user_id,
        owner_nickname: owner?.nickname,
        owner_avatar_url: addressOf(origin, owner?.avatar_url),
        is_owner: channel.user_id === viewer?.id,
        is_subscribed: Boolean(followed),
        subscriber_count: followers.get(channel.id) ?? 0,
        episode_count: out.length,
        item_count: out.reduce(
          (sum, { id, entry_count }) => sum + entry_count - (deleted.get(id)?.length ?? 0),
          0,
        ),
        unread_count: followed ? out.filter((one) => (one.came_out_at ?? '') > followed.seen_at).length : 0,
      };
    });
  }

  return {
    listed,
    shown: (channel: Channel, viewer: User | null, origin: string) =>
      listed([channel], viewer, origin)[0] ?? gone('频道不存在或已删除'),
    seen,
    // `seen` goes first, so a stranger learns that a private channel is closed and not who may
    // manage it.
    own(user: User, id: number) {
      const channel = seen(user, id);
      return channel.user_id === user.id ? channel : refuse(403, '只有创建者可以管理这个频道');
    },
    /** One whose episodes this person may read. */
    read(user: User | null, id: number) {
      const channel = seen(user, id);
      return isRead(user, channel) ? channel : refuse(403, '订阅后就能查看往期内容');
    },
    /** The learner's own, then those that they follow. */
    of(user: User) {
      const followed = subscriptions.where({ user_id: user.id }).map(({ channel_id }) => channel_id);
      const own = channels.where({ user_id: user.id });
      // Somebody's own channel is left out of the second part, so that it can't appear twice.
      return [...own, ...channels.where({ id: followed }).filter(({ user_id }) => user_id !== user.id)];
    },
    /** What everybody may find, the last that brought something first, as far as it is looked through. */
    market: (keyword = '') =>
      channels
        .pick({ is_public: true, is_discoverable: true }, [...FOUND_BY])
        .filter(({ title, description, topic_prompt }) =>
          isFound(keyword, { named: [title], told: [description, topic_prompt] }),
        )
        .sort(
          (one, other) =>
            (other.last_episode_at ?? '').localeCompare(one.last_episode_at ?? '') || other.id - one.id,
        ),
    /** Those of a list, whole. */
    whole: (list: Pick<Channel, 'id'>[]) => list.flatMap(({ id }) => channels.get(id) ?? []),

    follow(user: User, id: number) {
      const { user_id, id: channel_id } = seen(user, id);
      const subscription = { user_id: user.id, channel_id };
      // Owners don't follow their own channel, and following twice changes nothing: the
      // subscription keeps its `seen_at`.
      if (user_id !== user.id && !subscriptions.first(subscription)) subscriptions.add(subscription);
    },
    // Needs no look at the channel. Whoever leaves one that has become private can't come back,
    // since following was what kept it open to them.
    unfollow: (user: User, channel_id: number) => subscriptions.removeWhere({ user_id: user.id, channel_id }),
    /** What was new to a follower no longer is. */
    sawAll(user: User | null, { id: channel_id }: Channel) {
      const subscription = user && subscriptions.first({ user_id: user.id, channel_id });
      if (subscription) subscriptions.change(subscription.id, { seen_at: now() });
    },

    remove: ({ id: channel_id }: Channel) =>
      store.together(() => {
        // Entries know only their episode, so they have to be found through the episodes before
        // those are removed.
        entries.removeWhere({ episode_id: episodes.where({ channel_id }).map(({ id }) => id) });
        for (const table of [episodes, subscriptions, store.sourceItems, store.chosenFilters])
          table.removeWhere({ channel_id });
        channels.remove(channel_id);
      }),
  };
}

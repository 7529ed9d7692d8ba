/*
 * Handles the episodes of a channel: reading and filtering them, drafting, publishing and
 * generating, and keeping the filters that a reader chose. The channel is resolved first, through
 * channels.read for readers and channels.own for changes, and an episode is then looked up within
 * that channel. Creation and editing share one parser for the owner's input and one helper that
 * turns the saved episode into the answer.
 */
import type {
  ChannelEpisode,
  ChannelFilterDimension,
  ChannelFilterOption,
  EpisodeGenerateEvent,
} from '@/lib/api/channels';
import { pageAfter } from '../channels/cursor';
import { entryOf, shownDate } from '../channels/episodes';
import { dimensionsIn, filtersIn, fits, optionsIn } from '../channels/filters';
import type { Episode } from '../channels/records';
import type { Context } from '../context';
import { refuse } from '../refusal';
import { EventAnswer } from '../route';
import { type Sent, sent } from '../sent';
import type { User } from '../store';

const MOST_ENTRIES = 200;

export function episodeRoutes({ route, store, channels, episodes, contents, nextEpisode }: Context) {
  const { chosenFilters } = store;

  /** Filters come as JSON within the address. */
  function chosenIn(text: string | undefined) {
    try {
      // Wrapping the parsed JSON lets it pass through the same checks as a request body; a missing
      // text stands for no filters. The catch covers broken JSON and whatever filtersIn throws, so
      // both end as a 400.
      return filtersIn(sent({ values: JSON.parse(text || '{}') }).part('values'));
    } catch {
      return refuse(400, '筛选条件有误');
    }
  }

  route.open('GET /channels/{channel_id}/episodes')<{ items: ChannelEpisode[]; next_cursor: string | null }>(
    ({ user, params, query, origin }) => {
      const channel = channels.read(user, params.channel_id);
      // The flag works for the owner alone. For others it has no effect and causes no refusal.
      const withDrafts = channel.user_id === user?.id && query.flag('include_drafts');
      // Filtering comes before paging, so that a page isn't thinned out after it was cut.
      const found = episodes.of(channel, withDrafts).filter(fits(chosenIn(query.text('filters_json'))));
      const { page, next_cursor } = pageAfter(found, shownDate, query, 20);
      // This runs whichever page or filters were asked for, but not if the filters were refused
      // above. The user may be missing here.
      channels.sawAll(user, channel);
      return { items: episodes.shown(page, origin), next_cursor };
    },
  );
  route.open('GET /channels/{channel_id}/episodes/{batch_id}')<{ items: ChannelEpisode[] }>(
    ({ user, params, origin }) => {
      const channel = channels.read(user, params.channel_id);
      const episode = episodes.in(channel, params.batch_id);
      // Being able to read the channel isn't enough for a draft. A visitor without an account gets
      // a 401, and anybody else must own the channel.
      if (episode.status === 'draft') channels.own(user ?? refuse(401, '请先登录'), channel.id);
      return { items: episodes.shown([episode], origin, true) };
    },
  );
  /** What the owner puts together; what isn't sent is undefined. */
  function draftIn(user: User, body: Sent) {
    const items = body.parts('items');
    if (items.length > MOST_ENTRIES) refuse(422, `一期最多放 ${MOST_ENTRIES} 份资料`);
    // Each content must be the user's own. They are all resolved before anything is saved, so a
    // single foreign one refuses the whole request.
    const inside = items.map((item) => entryOf(contents.own(user, item.id('content_id') ?? 0)));
    const title = body.text('title');
    if (title === '') refuse(422, '请填写本期标题');
    const given = body.time('published_at');
    // The time is rewritten in UTC, so 08:00 at +08:00 becomes 00:00 with a Z. Without items in
    // the request, inside is undefined and not an empty list, which lets an edit leave the entries
    // alone.
    return {
      title,
      note: body.text('summary'),
      cover_url: body.textOrNone('cover_url'),
      published_at: given === undefined ? undefined : new Date(given).toISOString(),
      inside: body.has('items') ? inside : undefined,
    };
  }
  // The list of episodes is built for many, so a single one goes in as a list and comes out as its
  // first element. The last argument is true here and in the view of one episode, but is left out
  // for the paged list.
  const whole = (episode: Episode, origin: string) =>
    episodes.shown([episode], origin, true)[0] ?? refuse(500, '没有保存下来');

  route('POST /channels/{channel_id}/episodes')<ChannelEpisode>(({ user, params, body, origin }) => {
    const channel = channels.own(user, params.channel_id);
    // An episode is published only if the request says so; a missing status makes a draft.
    const isOut = body.choice('status', ['draft', 'published']) === 'published';
    const { title = refuse(422, '请填写本期标题'), inside = [], ...draft } = draftIn(user, body);
    // A draft may be empty, a published episode may not. The check stands before add, so a refused
    // request leaves nothing behind.
    if (isOut && !inside.length) refuse(422, '发布需要至少选择一份资料');
    return whole(episodes.add(channel, { title, ...draft }, inside, isOut), origin);
  });
  route('PATCH /channels/{channel_id}/episodes/{batch_id}')<ChannelEpisode>(
    ({ user, params, body, origin }) => {
      const channel = channels.own(user, params.channel_id);
      // There is no default for inside here, in contrast to creation: undefined has to reach
      // change as the sign that no items were sent.
      const { inside, ...draft } = draftIn(user, body);
      return whole(episodes.change(channel, episodes.in(channel, params.batch_id), draft, inside), origin);
    },
  );
  route('POST /channels/{channel_id}/episodes/{batch_id}/publish')<ChannelEpisode>(
    ({ user, params, origin }) => {
      const channel = channels.own(user, params.channel_id);
      return whole(episodes.publish(channel, episodes.in(channel, params.batch_id)), origin);
    },
  );
  route('DELETE /channels/{channel_id}/episodes/{batch_id}')(({ user, params }) => {
    const channel = channels.own(user, params.channel_id);
    episodes.remove(channel, episodes.in(channel, params.batch_id));
    return { success: true };
  });
  route('POST /channels/{channel_id}/episodes/generate')(({ user, params, body }) => {
    const channel = channels.own(user, params.channel_id);
    // The owner is checked before the events are set up, so a refusal is an ordinary answer and
    // not part of the stream.
    const events: AsyncIterable<EpisodeGenerateEvent> = nextEpisode(user, channel, body.text('user_note'));
    return new EventAnswer(events);
  });

  // The drafts argument is left out, even when the owner asks, so the dimensions come from the
  // same episodes that readers are shown.
  route.open('GET /channels/{channel_id}/filter-schema')<{ dimensions: ChannelFilterDimension[] }>(
    ({ user, params }) => ({ dimensions: dimensionsIn(episodes.of(channels.read(user, params.channel_id))) }),
  );
  route.open('GET /channels/{channel_id}/filter-options')<{ options: Record<string, ChannelFilterOption[]> }>(
    ({ user, params, query }) => {
      // A limit of 0 or none at all becomes 100 options for each dimension.
      const options = optionsIn(
        episodes.of(channels.read(user, params.channel_id)),
        query.count('limit_per_dim', 500) || 100,
      );
      const key = query.text('dim_key');
      // Asking for one dimension keeps the shape of the answer: an unknown key comes back with an
      // empty list, not as an error.
      return { options: key ? { [key]: options[key] ?? [] } : options };
    },
  );
  route('PUT /channels/{channel_id}/filter-values')(({ user, params, body }) => {
    // Reading the channel is enough, since the choice belongs to the reader and not to the
    // channel.
    const { id: channel_id } = channels.read(user, params.channel_id);
    const values = filtersIn(body.part('filter_values'));
    // There is one row for each user and channel. A new choice replaces the stored values as a
    // whole and isn't merged with them.
    const kept = chosenFilters.first({ user_id: user.id, channel_id });
    if (kept) chosenFilters.change(kept.id, { values });
    else chosenFilters.add({ user_id: user.id, channel_id, values });
    return { success: true };
  });
}

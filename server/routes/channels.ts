/*
 * Handles channels: listing and discovery, the owner's settings, following, the search for feeds
 * and fetching on demand. Creation and editing share one parser for the settings, and the saved
 * record is then checked for a workable schedule within the same block as the write. Handlers for
 * the owner resolve the channel through channels.own before they do anything with it. Addresses on
 * the sample site lose this server's origin on the way in and get one back on the way out.
 */
import type {
  Channel,
  ChannelSourceItem,
  FeedCandidate,
  FeedTemplate,
  FetchNowResult,
} from '@/lib/api/channels';
import { pageAfter } from '../channels/cursor';
import { MOST_PENDING } from '../channels/feeds';
import { SAMPLE_SITE } from '../channels/outside';
import type { Channel as ChannelRecord } from '../channels/records';
import { nextAfter } from '../channels/schedule';
import { FEED_TEMPLATES } from '../channels/templates';
import type { Context } from '../context';
import { addressOf } from '../files';
import { refuse } from '../refusal';
import type { Sent } from '../sent';

const MOST_SOURCES = 20;
/**
 * This counts for the whitelist and the blacklist separately, so a channel can have 100 words in
 * each.
 */
const MOST_WORDS = 100;
// Everybody who looks for channels reads through all of them.
const LONGEST_WORD = 200;
const LONGEST_TEXT = 2000;

/**
 * Too long a list is refused, not cut short: 20 sources pass where 20 is the most, 21 end the
 * request with a 422.
 */
const within = <Thing>(list: Thing[], most: number, what: string) =>
  list.length > most ? refuse(422, `${what}最多 ${most} 个`) : list;

export function channelRoutes({ route, store, channels, catalogue, sources, feeds }: Context) {
  const { sourceItems } = store;

  /** The sample site is kept without the address under which this server was asked. */
  function addressIn(text: string, origin: string) {
    // What remains is a path, so a stored channel isn't tied to one host; addressOf is given the
    // current origin when the address is shown.
    if (text.startsWith(origin + SAMPLE_SITE)) return text.slice(origin.length);
    return /^https?:\/\//i.test(text) ? text : `https://${text}`;
  }

  /** What the owner decides; what isn't sent is undefined. */
  function settingsIn(body: Sent, origin: string) {
    // Undefined means that the list wasn't sent, an empty list that it was sent without words.
    // Blank words are dropped before the count, so they take up no places.
    const wordsIn = (name: string) =>
      body.has(name)
        ? within(
            body
              .texts(name, LONGEST_WORD)
              .map((word) => word.trim())
              .filter(Boolean),
            MOST_WORDS,
            '关键词',
          )
        : undefined;
    // A null clears the text and is turned into a blank string; undefined passes through, so that
    // a field that wasn't sent can still be told apart.
    const orBlank = (text: string | null | undefined) => (text === null ? '' : text);
    const title = body.text('title', LONGEST_WORD);
    // An empty title is refused here, but a missing one passes, since an edit may leave it out.
    // Creation refuses that case by itself.
    if (title === '') refuse(422, '请填写频道标题');
    // A fetch_window of 0 becomes undefined through the || and so counts as not sent. Unlike the
    // two texts above it, cover_url may stay null.
    return {
      title,
      description: orBlank(body.textOrNone('description', LONGEST_TEXT)),
      topic_prompt: orBlank(body.textOrNone('topic_prompt', LONGEST_TEXT)),
      cover_url: body.textOrNone('cover_url', LONGEST_TEXT),
      is_public: body.flag('is_public'),
      is_discoverable: body.flag('is_discoverable'),
      ingestion_mode: body.choice('ingestion_mode', ['digest', 'raw']),
      fetch_window: body.count('fetch_window', 500) || undefined,
      update_strategy: body.choice('update_strategy', ['manual', 'scheduled']),
      schedule_kind: body.choice('schedule_kind', ['cron', 'every', 'at']),
      schedule_expr: body.text('schedule_expr', LONGEST_WORD),
      schedule_tz: body.text('schedule_tz', LONGEST_WORD),
      keyword_whitelist: wordsIn('keyword_whitelist'),
      keyword_blacklist: wordsIn('keyword_blacklist'),
      sources: body.has('sources')
        ? within(body.parts('sources'), MOST_SOURCES, '抓取源').flatMap((source) => {
            // A source that names no kind is taken for an RSS feed.
            const kind = source.choice('kind', ['rss', 'wechat_mp', 'html', 'bilibili']) ?? 'rss';
            const url = source.text('url', LONGEST_TEXT);
            // Sources without an address are dropped without a word, but only after the limit was
            // applied: 21 sources are refused even if two of them are blank.
            if (!url) return [];
            return {
              kind,
              url: kind === 'wechat_mp' ? url : addressIn(url, origin),
              config: source.has('config') ? source.part('config').whole(LONGEST_TEXT) : undefined,
            };
          })
        : undefined,
    };
  }
  // Both callers ignore the value, so this can stop a request only by throwing from nextAfter.
  // Channels that aren't scheduled skip the check, whatever their schedule fields hold.
  const checkSchedule = (channel: ChannelRecord) =>
    channel.update_strategy === 'scheduled' && nextAfter(channel, new Date());

  route('GET /channels')<Channel[]>(({ user, query, origin }) => {
    const kind = query.choice('kind', ['feed', 'column']);
    const own = channels.of(user).filter((channel) => !kind || channel.kind === kind);
    return channels.listed(own, user, origin);
  });
  route.open('GET /channels/discover')<{ items: Channel[]; next_cursor: string | null }>(
    ({ user, query, origin }) => {
      const isAbout = catalogue.isAbout(query.text('category_key') ?? '');
      const kind = query.choice('kind', ['feed', 'column']);
      // Kind and category are filtered before the page is cut; the other way round, pages would
      // come out short. A channel has no category of its own here: isAbout judges its title and
      // description.
      const found = channels
        .market(query.text('keyword'))
        .filter((channel) => !kind || channel.kind === kind)
        .filter(({ title, description }) => isAbout({ about: `${title} ${description}` }));
      const { page, next_cursor } = pageAfter(found, ({ last_episode_at }) => last_episode_at, query, 20);
      // The fuller records are fetched for this page alone, not for everything that was found.
      return { items: channels.listed(channels.whole(page), user, origin), next_cursor };
    },
  );
  route('POST /channels')<Channel>(({ user, body, origin }) => {
    // The default is evaluated only if the title is undefined, so this is where a creation without
    // a title ends.
    const { title = refuse(422, '请填写频道标题'), ...settings } = settingsIn(body, origin);
    // The kind is read here and not in settingsIn, so editing a channel can't change it.
    const kind = body.choice('kind', ['feed', 'column']) ?? 'column';
    // The check comes after the write because it needs a full channel record, and inside this
    // block so that a throw leaves it before it has finished.
    const channel = store.together(() => {
      const added = store.channels.add({ ...settings, title, kind, user_id: user.id });
      checkSchedule(added);
      return added;
    });
    return channels.shown(channel, user, origin);
  });
  route.open('GET /channels/{channel_id}')<Channel>(({ user, params, origin }) =>
    channels.shown(channels.seen(user, params.channel_id), user, origin),
  );
  route('PATCH /channels/{channel_id}')<Channel>(({ user, params, body, origin }) => {
    const own = channels.own(user, params.channel_id);
    const changed = store.together(() => {
      // An edit may send just one schedule field. Checking the changed record instead of the
      // request judges that field along with those already stored.
      const changed = store.channels.change(own.id, settingsIn(body, origin)) ?? own;
      checkSchedule(changed);
      return changed;
    });
    return channels.shown(changed, user, origin);
  });
  route('DELETE /channels/{channel_id}')(({ user, params }) => {
    channels.remove(channels.own(user, params.channel_id));
    return { success: true };
  });
  route('POST /channels/{channel_id}/subscribe')(({ user, params }) => {
    channels.follow(user, params.channel_id);
    return { success: true };
  });
  route('POST /channels/{channel_id}/unsubscribe')(({ user, params }) => {
    channels.unfollow(user, params.channel_id);
    return { success: true };
  });

  // Template sources may be paths on this server, so each address is completed with the origin
  // under which the request came. The fallback keeps url a string, as the type demands.
  route.open('GET /channels/feed-templates')<{ templates: FeedTemplate[] }>(({ origin }) => ({
    templates: FEED_TEMPLATES.map(({ sources, ...template }) => ({
      ...template,
      sources: sources.map((source) => ({ ...source, url: addressOf(origin, source.url) ?? '' })),
    })),
  }));
  route('POST /channels/sources/discover-feeds')<{ items: FeedCandidate[] }>(async ({ body, origin }) => {
    const found = await sources.feedsBehind(
      addressIn(body.text('url') ?? refuse(400, '请先填入网址'), origin),
    );
    return { items: found.map((feed) => ({ ...feed, url: addressOf(origin, feed.url) ?? '' })) };
  });
  route('POST /channels/{channel_id}/fetch-now')<FetchNowResult>(({ user, params }) => {
    const channel = channels.own(user, params.channel_id);
    // A channel without sources is refused before any fetching begins.
    return channel.sources.length ? feeds.fetchNow(channel) : refuse(409, '请先给频道添加抓取源');
  });
  route('GET /channels/{channel_id}/source-items')<{ items: ChannelSourceItem[] }>(
    ({ user, params, query, origin }) => {
      // Only the owner gets to see the collected items; being able to see the channel isn't
      // enough.
      const { id: channel_id } = channels.own(user, params.channel_id);
      const status = query.choice('status', ['pending', 'used']);
      // Just the limit is taken from the slice, so an offset in the request has no effect on this
      // list.
      const { limit } = query.slice(MOST_PENDING, MOST_PENDING);
      const items = sourceItems.where({ channel_id, status }, { limit });
      return {
        items: items.map(({ id, title, summary, link, source_kind, published_at }) => ({
          id,
          title,
          summary,
          source_kind,
          published_at,
          link: addressOf(origin, link) ?? '',
        })),
      };
    },
  );
}

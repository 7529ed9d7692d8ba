/*
 * Keeps the episodes of channels: fills them with entries, publishes, changes and removes them,
 * and turns them into what the app shows. What is derived is written down on the way: `fill` notes
 * count, format and tags on the episode, and `dated` notes on the channel when something last came
 * out. So a change to entries goes through `fill`, and one to published episodes is followed by
 * `dated`. The writes that belong together run inside `together`, so that a refusal midway leaves
 * nothing half done. Contents deleted by their owner keep their entries, which are filtered out on
 * reading.
 */
import type { ChannelEntry, ChannelEpisode } from '@/lib/api/channels';
import { joinBody } from '@/lib/channels/announcements';
import type { DigestCard } from '@/lib/channels/digest-card';
import { grouped } from '@/lib/grouped';
import { inChina } from '../china-time';
import { now } from '../clock';
import { addressOf } from '../files';
import type { Content } from '../library/records';
import { gone, refuse } from '../refusal';
import type { Shown } from '../shown';
import type { Store } from '../store';
import { tagsOf } from './filters';
import type { Channel, Entry, Episode } from './records';

export type NewEntry = Omit<Entry, 'id' | 'episode_id'>;
/**
 * Carries no status or number, since those are set only by publishing.
 */
type Draft = Pick<Episode, 'title'> &
  Partial<Pick<Episode, 'note' | 'cover_url' | 'published_at' | 'primary_node_id'>>;

/** The date under which it stands in its channel. */
export const shownDate = ({ published_at, created_at }: Episode) => published_at ?? created_at;

/** What something from outside is as a text, which the app reads. */
function textOf({ kind, title, description, source, body }: Entry, link: string) {
  // A notice carries its article and a card only its summary. Other kinds have no text of their
  // own here and give null.
  if (kind === 'notice')
    return joinBody({ digest: description, body, officialUrl: link, officialLabel: source });
  const card: DigestCard = {
    kind: 'digest_card',
    title,
    source_label: source,
    one_liner: description,
    link: link || null,
  };
  return kind === 'card' ? JSON.stringify(card) : null;
}

/** What stands in these episodes and whose content the owner has deleted since: it is no longer shown. */
export function deletedIn({ contents, entries }: Store, episode_id: number[]) {
  // Counting by content serves to get each id once; entries without a content have none and are
  // dropped.
  const given = [...entries.countBy('content_id', { episode_id }).keys()].flatMap((id) => id ?? []);
  const there = contents.countBy('id', { id: given, deleted_at: null });
  // An id is missing from `there` if its content is marked deleted or if the row is gone
  // altogether; both count as deleted.
  const content_id = given.filter((id) => !there.has(id));
  return content_id.length ? entries.where({ episode_id, content_id }) : [];
}

/** The channel in which each of these contents has come out, by its title. */
export function publishedIn({ channels, episodes, entries }: Store, content_id: number[]) {
  const holding = entries.where({ content_id });
  const out = episodes.where({ id: holding.map(({ episode_id }) => episode_id), status: 'published' });
  const titles = new Map(
    channels.where({ id: out.map(({ channel_id }) => channel_id) }).map(({ id, title }) => [id, title]),
  );
  const channelOf = new Map(out.map(({ id, channel_id }) => [id, titles.get(channel_id)]));
  // Contents that lie only in drafts are not in the map. If one has come out in several channels,
  // the last of its entries decides, since a later pair overwrites an earlier one.
  return new Map(
    holding
      .filter(({ episode_id }) => channelOf.has(episode_id))
      .map(({ content_id, episode_id }) => [content_id, channelOf.get(episode_id)]),
  );
}

export type Episodes = ReturnType<typeof openEpisodes>;

/** What comes out in channels. */
export function openEpisodes(store: Store) {
  const { channels, contents, episodes, entries, users, together } = store;

  /** What the owner took from somebody else names them. */
  function credited(entry: NewEntry): NewEntry {
    // Entries from a feed have no content and so no author to name. With an author 甲 and the
    // description 力学 the result is "来自 甲 · 力学"; an empty part leaves no separator behind.
    const author = users.get(contents.get(entry.content_id ?? 0)?.author_id ?? 0);
    const facts = [author && `来自 ${author.nickname}`, entry.description];
    return { ...entry, description: facts.filter(Boolean).join(' · ') };
  }

  /** Its place among the channels goes by what came out last. */
  function dated({ id }: Channel) {
    const out = episodes.where({ channel_id: id, status: 'published' });
    const times = out.map((one) => {
      // Three cases for an episode that came out on 4 May: dated 20 May it counts from when it
      // came out, dated 4 May likewise, and dated 1 May it counts from 1 May. Days are compared as
      // they are in China.
      const [shown, since] = [shownDate(one), one.came_out_at ?? one.created_at];
      // A date tells no hour, and one to come moves no channel ahead of the others.
      return shown > since || inChina(shown).day === inChina(since).day ? since : shown;
    });
    // The times are compared as text, and the last is the newest. With nothing published the
    // channel has no date.
    channels.change(id, { last_episode_at: times.sort().at(-1) ?? null });
  }

  /** Puts more into an episode, and notes what it holds by then. */
  function fill(episode: Episode, more: NewEntry[]) {
    // Counts what is stored and not just what is added, so calling it with an empty list brings
    // the episode up to date after a removal.
    const episode_id = episode.id;
    for (const entry of more) entries.add({ ...credited(entry), episode_id });
    const inside = entries.where({ episode_id });
    const formats = new Set(inside.flatMap(({ content_format }) => content_format ?? []));
    // Entries without a format are left out: one format among the rest names the episode, several
    // make it 'mixed', and none gives null.
    const held = {
      entry_count: inside.length,
      episode_format: formats.size > 1 ? 'mixed' : ([...formats][0] ?? null),
      tags: tagsOf(inside),
    };
    return episodes.change(episode_id, held) ?? episode;
  }

  function publish(channel: Channel, { id, published_at }: Episode) {
    // The number goes by the highest one in the channel now: after 1 and 2 comes 3, and the first
    // episode gets 1. If the newest is removed, its number is given again.
    const last = episodes.where({ channel_id: channel.id }, { by: 'seq_no', newest: true, limit: 1 })[0];
    const came_out_at = now();
    // A date set on the draft is kept, while `came_out_at` is the actual moment, by which
    // followers' unread episodes are counted.
    const out = episodes.change(id, {
      status: 'published',
      seq_no: (last?.seq_no ?? 0) + 1,
      published_at: published_at ?? came_out_at,
      came_out_at,
    });
    // Has to follow the change, because only published episodes are looked at.
    dated(channel);
    return out ?? gone('这一期不存在或已删除');
  }

  return {
    /** Lists leave the texts out. */
    shown(list: Episode[], origin: string, isWhole?: boolean): Shown<ChannelEpisode>[] {
      const episode_id = list.map(({ id }) => id);
      const deleted = new Set(deletedIn(store, episode_id).map(({ id }) => id));
      const inside = grouped(
        entries.where({ episode_id }).filter(({ id }) => !deleted.has(id)),
        (entry) => entry.episode_id,
      );
      // The address is made whole first, since both the text and the outside link need it. Only a
      // 'link' entry gives it out as `external_url`; notices and cards carry it inside their text.
      const shownEntry = (entry: Entry): Shown<ChannelEntry> => {
        const { id, title, description, kind, content_id, content_format } = entry;
        const link = addressOf(origin, entry.link) ?? '';
        return {
          id,
          title,
          description,
          text_content: isWhole ? textOf(entry, link) : null,
          external_url: kind === 'link' ? link : null,
          primary_content_id: content_id,
          primary_item_type: content_format,
        };
      };
      // An episode tied to a course node is presented as a course, any other as a folder of
      // material. One whose contents are all deleted still appears, with an empty list.
      return list.map(({ id, seq_no, title, note, status, episode_format, primary_node_id, ...episode }) => ({
        batch: {
          id,
          seq_no,
          title,
          note,
          batch_status: status,
          episode_format,
          primary_node_id,
          presentation_mode: primary_node_id ? 'course' : 'material_folder',
          published_at: episode.published_at,
          created_at: episode.created_at,
        },
        entries: (inside.get(id) ?? []).map(shownEntry),
      }));
    },

    of: ({ id: channel_id }: Channel, withDrafts = false) =>
      episodes.where({ channel_id, status: withDrafts ? ['draft', 'published'] : 'published' }),
    // An episode of another channel gets the same answer as one that doesn't exist, so rights in
    // one channel give no hold on another's episodes.
    in({ id: channel_id }: Channel, id: number) {
      const episode = episodes.get(id);
      return episode?.channel_id === channel_id ? episode : gone('这一期不存在或已删除');
    },

    add: (channel: Channel, draft: Draft, inside: NewEntry[], isOut: boolean) =>
      together(() => {
        // Filled before it is published, and both in one go, so no empty or half-filled episode
        // comes out.
        const episode = fill(episodes.add({ ...draft, channel_id: channel.id }), inside);
        return isOut ? publish(channel, episode) : episode;
      }),
    /** News from a feed that stands in it stays, whatever of the owner's contents does. */
    change: (channel: Channel, { id }: Episode, draft: Partial<Draft>, inside?: NewEntry[]) =>
      together(() => {
        // Without a list the contents stay as they are; an empty list takes them out. Adding the
        // new ones afterwards puts them behind the news that stayed.
        if (inside) entries.removeWhere({ episode_id: id, kind: 'content' });
        const changed = fill(episodes.change(id, draft) ?? gone('这一期不存在或已删除'), inside ?? []);
        // Can be judged only after `fill` has counted what is left. By then the old entries are
        // removed, and it is the surrounding `together` that brings them back.
        if (changed.status === 'published' && !changed.entry_count)
          refuse(422, '已发布的一期至少要有一份资料');
        // The change may have moved `published_at`, and with it the channel's place.
        dated(channel);
        return changed;
      }),
    publish(channel: Channel, episode: Episode) {
      if (episode.status === 'published') refuse(409, '这一期已经发布');
      // Equal counts mean that nothing can be shown: either there are no entries (0 and 0), or the
      // content of each one has been deleted.
      const count = entries.count({ episode_id: episode.id });
      if (count === deletedIn(store, [episode.id]).length) refuse(422, '本期没有资料，不能发布');
      return together(() => publish(channel, episode));
    },
    /** What lay in it stays in the owner's library. */
    remove: (channel: Channel, { id }: Episode) =>
      together(() => {
        entries.removeWhere({ episode_id: id });
        episodes.remove(id);
        // Comes after the removal, so that the channel falls back to the episode before, or to no
        // date at all.
        dated(channel);
      }),
  };
}

/** A content of the owner's as an entry. */
export const entryOf = ({ id, title, description, content_format }: Content): NewEntry => ({
  kind: 'content',
  title,
  description,
  content_id: id,
  content_format,
  link: null,
  source: '',
  body: '',
});

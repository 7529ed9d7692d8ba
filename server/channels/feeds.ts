import type { FetchNowResult } from '@/lib/api/channels';
import { clip } from '@/lib/text';
import { inChina } from '../china-time';
import { now } from '../clock';
import { eachAlone, ifPossible } from '../patience';
import { Refusal, refuse } from '../refusal';
import type { Store } from '../store';
import type { Episodes, NewEntry } from './episodes';
import type { Channel, SourceItem } from './records';
import { nextAfter } from './schedule';
import type { Sources } from './sources';

/** Whoever looks into the pool sees so many. */
export const MOST_PENDING = 50;
const MINUTE = 60_000;
/** After this long no further articles are read, since somebody waits. */
const PATIENCE = 15_000;
/** How many pages are read for one episode; further announcements stay short. */
const MOST_ARTICLES = 20;
const IS_NOTICE = /公告|通知|简章|报名|准考证|成绩|面试|笔试|招聘|招录/;

export type Feeds = ReturnType<typeof openFeeds>;

/** Fills channels from outside: what is found waits in a pool until there is enough for an episode. */
export function openFeeds(store: Store, { episodes, sources }: { episodes: Episodes; sources: Sources }) {
  const { channels, sourceItems } = store;
  const running = new Map<number, Promise<FetchNowResult>>();
  const pending = ({ id: channel_id }: Channel, limit = -1) =>
    sourceItems.where({ channel_id, status: 'pending' }, { limit });

  async function entryOf(item: SourceItem, isRaw: boolean, isShort: boolean): Promise<NewEntry> {
    const { title, summary, source, link } = item;
    const entry = { title, description: summary, link, source, content_id: null, content_format: null };
    if (isRaw) return { ...entry, kind: 'link', body: '' };
    const isNotice = !isShort && IS_NOTICE.test(title);
    const body = isNotice ? await sources.articleAt(link, title).catch(() => '') : '';
    return { ...entry, kind: body ? 'notice' : 'card', body };
  }

  /** An episode of what has waited longest. */
  async function form(channel: Channel, items: SourceItem[], isOut: boolean, isLate = false) {
    const isRaw = channel.ingestion_mode === 'raw';
    const made = await Promise.all(
      items.map((item, place) => entryOf(item, isRaw, isLate || place >= MOST_ARTICLES)),
    );
    const [first] = items;
    const more = items.length > 1 ? ` 等 ${items.length} 条` : '';
    const title = `${inChina(now()).day}｜${clip(first?.title ?? '', 40, '…')}${more}`;
    return store.together(() => {
      // Another episode may have taken them meanwhile, or the channel has gone.
      const isFree = items.every(({ id }) => sourceItems.get(id)?.status === 'pending');
      if (!isFree) refuse(409, '抓取池刚刚更新，请再试一次');
      for (const { id } of items) sourceItems.change(id, { status: 'used' });
      return episodes.add(channel, { title }, made, isOut);
    });
  }

  function take(
    { id: channel_id, ...channel }: Channel,
    found: Omit<SourceItem, 'id' | 'status' | 'channel_id'>[],
  ) {
    const hits = (words: string[], text: string) =>
      words.some((word) => text.toLowerCase().includes(word.toLowerCase()));
    const { keyword_whitelist: wanted, keyword_blacklist: unwanted } = channel;
    let taken = 0;
    for (const item of found) {
      const text = `${item.title}\n${item.summary}`;
      if ((wanted.length && !hits(wanted, text)) || hits(unwanted, text)) continue;
      if (sourceItems.first({ channel_id, link: item.link })) continue;
      sourceItems.add({ ...item, channel_id, status: 'pending' });
      taken++;
    }
    return taken;
  }

  async function read(channel: Channel): Promise<FetchNowResult> {
    const late = Date.now() + PATIENCE;
    const answers = await Promise.allSettled(channel.sources.map(sources.itemsIn));
    const found = answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
    const [failure] = answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []));
    // One place that doesn't answer takes nothing from the others.
    if (failure && answers.every(({ status }) => status === 'rejected')) throw failure;
    // What came last stands first in a feed, and the oldest goes out first.
    const inserted_count = store.together(() => take(channel, found.toReversed()));
    channels.change(channel.id, { last_fetched_at: now() });

    const batch_ids: number[] = [];
    for (let items = pending(channel, channel.fetch_window); items.length === channel.fetch_window; ) {
      batch_ids.push((await form(channel, items, true, Date.now() > late)).id);
      items = pending(channel, channel.fetch_window);
    }
    return { inserted_count, pending_count: pending(channel, MOST_PENDING).length, batch_ids };
  }

  /** Whoever asks while a channel is being read waits for the same answer. */
  function fetchNow(channel: Channel) {
    const reading = running.get(channel.id) ?? read(channel).finally(() => running.delete(channel.id));
    running.set(channel.id, reading);
    return reading;
  }

  const isDue = (channel: Channel) =>
    nextAfter(channel, new Date(channel.last_fetched_at ?? channel.created_at)) <= new Date();
  const readDue = () =>
    eachAlone(channels.where({ kind: 'feed', update_strategy: 'scheduled' }), (channel) => {
      if (!isDue(channel)) return;
      fetchNow(channel).catch((error) => {
        if (!(error instanceof Refusal)) console.error(error);
        // What can't be read now is tried again when it is next due.
        ifPossible(() => channels.change(channel.id, { last_fetched_at: now() }));
      });
    });
  const clock = setInterval(() => ifPossible(readDue), MINUTE);
  clock.unref();

  return { pending, form, fetchNow, close: () => clearInterval(clock) };
}

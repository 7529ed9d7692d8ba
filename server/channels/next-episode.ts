import { setTimeout as pause } from 'node:timers/promises';
import type { EpisodeGenerateEvent } from '@/lib/api/channels';
import { formatOf } from '@/lib/library/formats';
import { clip } from '@/lib/text';
import { SUBJECTS } from '../discover/categories';
import { linesOn } from '../generation/known';
import type { Helpers } from '../helpers/helpers';
import type { Contents } from '../library/contents';
import { tellerOf, untold } from '../making/answers/known';
import { topicIn } from '../making/answers/topic';
import { Refusal, refuse } from '../refusal';
import type { Store, User } from '../store';
import { type Episodes, entryOf } from './episodes';
import type { Feeds } from './feeds';
import type { Channel } from './records';

type Services = {
  store: Store;
  helpers: Helpers;
  contents: Contents;
  episodes: Episodes;
  feeds: Feeds;
  stepSeconds: number;
};
type Told = EpisodeGenerateEvent & { text?: string };

const MOST = 5;

/** Puts a channel's next episode together, as a draft, and tells how far it is. */
export function openNextEpisode({ store, helpers, contents, episodes, feeds, stepSeconds }: Services) {
  /** The owner's newest material that hasn't been in the channel yet, on a topic if there is one. */
  function materialOn(user: User, channel: Channel, topic: string) {
    const out = episodes.of(channel).map(({ id }) => id);
    const used = new Set(store.entries.where({ episode_id: out }).map(({ content_id }) => content_id));
    const folders = new Map(store.folders.where({ user_id: user.id }).map(({ id, title }) => [id, title]));
    const tells = topic ? tellerOf(topic) : () => true;
    return (
      store.contents
        .where({ user_id: user.id, node_id: null, deleted_at: null }, { newest: true })
        .filter(({ id }) => !used.has(id))
        // Of what was made for the owner, cards and questions are for others, too.
        .filter(
          ({ source_type, content_format }) =>
            source_type !== 'ai_generate' || formatOf(content_format).isPractised,
        )
        .filter(({ title, description, folder_id }) =>
          tells([title, description, folders.get(folder_id ?? 0)].join('\n')),
        )
        .slice(0, MOST)
    );
  }

  async function write(user: User, topic: string) {
    const lines = await linesOn({ store, contents, helpers }, user, topic);
    if (!lines.length) refuse(409, topic ? untold(topic) : '资料库里没有还没发过的资料，先放进一份');
    const text = [`# ${topic}`, ...lines.map((line) => `- ${line}`)].join('\n\n');
    const made = { title: topic, content_format: 'markdown', source_type: 'ai_generate', text };
    return contents.add({ user_id: user.id, folder_id: null }, made);
  }

  async function fromPool(channel: Channel) {
    const items = feeds.pending(channel, channel.fetch_window);
    if (!items.length) refuse(409, '抓取池里还没有条目，请先「立即抓取」');
    return feeds.form(channel, items, false);
  }

  return async function* nextEpisode(user: User, channel: Channel, note = ''): AsyncGenerator<Told> {
    const step = async (text: string): Promise<Told> => {
      await pause(stepSeconds * 1000);
      return { type: 'progress', text };
    };
    const subject = SUBJECTS.find((name) => channel.title.toLowerCase().includes(name)) ?? '';
    const topic = clip(topicIn(note) || channel.topic_prompt || subject, 40, '');
    try {
      yield await step(
        channel.kind === 'feed'
          ? '正在读取抓取池'
          : topic
            ? `正在资料库里找「${topic}」`
            : '没有指定主题，正在找最近的资料',
      );
      if (channel.kind === 'feed') {
        yield { type: 'done', batch_id: (await fromPool(channel)).id };
        return;
      }
      const found = materialOn(user, channel, topic);
      yield await step(
        found.length ? `找到 ${found.length} 份资料，正在编排` : '没有找到现成的一份，正在从资料里摘录',
      );
      const material = found.length ? found : [await write(user, topic)];
      const draft = {
        title: `${topic || channel.title}（AI 编排）`,
        note: material.map(({ title }) => title).join('、'),
      };
      yield { type: 'done', batch_id: episodes.add(channel, draft, material.map(entryOf), false).id };
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(error);
      yield { type: 'error', error: error instanceof Refusal ? error.message : '生成失败，请稍后重试' };
    }
  };
}

import { setTimeout as pause } from 'node:timers/promises';
import type { EpisodeGenerateEvent } from '@/lib/api/channels';
import { clip } from '@/lib/text';
import { knownTo } from '../generation/known';
import type { Helpers } from '../helpers/helpers';
import type { Contents } from '../library/contents';
import { inCommon, pairsIn, untold } from '../making/known';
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
const MOST_LINES = 12;
/** A hint that names no topic, but says how the episode should be. */
const ABOUT_STYLE = /风格|语气|[多少](放|一?些|一?点)|一点|详细|简[单短洁]|轻松|不要/;

/** Puts a channel's next episode together, as a draft, and tells how far it is. */
export function openNextEpisode({ store, helpers, contents, episodes, feeds, stepSeconds }: Services) {
  /** The owner's material on a topic that hasn't been in the channel yet, the closest first. */
  function materialOn(user: User, channel: Channel, topic: string) {
    const out = episodes.of(channel).map(({ id }) => id);
    const used = new Set(store.entries.where({ episode_id: out }).map(({ content_id }) => content_id));
    const pairs = pairsIn(topic);
    return store.contents
      .where({ user_id: user.id, node_id: null, deleted_at: null }, { newest: true })
      .filter(({ id }) => !used.has(id))
      .map((content) => ({ content, shared: inCommon(`${content.title} ${content.description}`, pairs) }))
      .filter(({ shared }) => shared > 0)
      .sort((one, other) => other.shared - one.shared)
      .slice(0, MOST)
      .map(({ content }) => content);
  }

  async function write(user: User, topic: string) {
    const known = await knownTo({ store, contents }, user, topic);
    const found = (await helpers.ask(user.id, 'sentencesOn', topic, known)).slice(0, MOST_LINES);
    if (!found.length) refuse(409, untold(topic));
    const lines = found.map(({ sentence, title }) => `- ${sentence}（《${title}》）`);
    const text = [`# ${topic}`, ...lines].join('\n\n');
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
    const topic = clip((ABOUT_STYLE.test(note) ? '' : note) || channel.topic_prompt || channel.title, 40, '');
    try {
      yield await step(channel.kind === 'feed' ? '正在读取抓取池' : `正在资料库里找「${topic}」`);
      if (channel.kind === 'feed') {
        yield { type: 'done', batch_id: (await fromPool(channel)).id };
        return;
      }
      const found = materialOn(user, channel, topic);
      yield await step(
        found.length ? `找到 ${found.length} 份资料，正在编排` : '没有找到现成的一份，正在从资料里摘录',
      );
      const material = found.length ? found : [await write(user, topic)];
      const draft = { title: `${topic}（AI 编排）`, note: material.map(({ title }) => title).join('、') };
      yield { type: 'done', batch_id: episodes.add(channel, draft, material.map(entryOf), false).id };
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(error);
      yield { type: 'error', error: error instanceof Refusal ? error.message : '生成失败，请稍后重试' };
    }
  };
}

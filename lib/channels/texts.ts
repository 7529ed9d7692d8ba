import type { Channel, ChannelEntry, ChannelEpisode } from '@/lib/api/channels';
import { WEEKDAYS } from '@/lib/days';
import { calendarDay, fullTime, parseBackendTime, shortTime } from '@/lib/time';

const HOUR = 3600_000;

/** Whatever isn't a column is filled from outside. */
export const isFeed = ({ kind }: Pick<Channel, 'kind'>) => kind !== 'column';

/** How long ago something last came out. */
export function formatChannelLastUpdate(last_episode_at: string | null | undefined) {
  const hours = (Date.now() - parseBackendTime(last_episode_at).getTime()) / HOUR;
  if (Number.isNaN(hours)) return '尚未更新';
  if (hours >= 0 && hours < 1) return '刚刚更新';
  if (hours >= 0 && hours < 24) return `${Math.floor(hours)} 小时前更新`;
  const days = Math.floor(hours / 24);
  if (days >= 0 && days < 30) return `${days} 天前更新`;
  return `更新于 ${shortTime(last_episode_at).slice(0, 5)}`;
}

const joined = (facts: (string | 0 | false | null | undefined)[]) => facts.filter(Boolean).join(' · ');

/** The facts of a channel in a list: of the learner's own, of those followed, or of all that is public. */
export function buildChannelMetaLine(channel: Channel, mode: 'subscribed' | 'mine' | 'discover') {
  const { is_owner, unread_count = 0, episode_count = 0, item_count = 0, official_rank = 0 } = channel;
  const isDiscover = mode === 'discover';
  const followers = channel.subscriber_count ?? 0;
  return joined([
    '频道',
    isDiscover ? official_rank > 0 && '推荐' : is_owner ? '我的' : unread_count > 0 && `${unread_count} 未读`,
    formatChannelLastUpdate(channel.last_episode_at),
    episode_count > 0 && `共 ${episode_count} 期`,
    item_count > 0 && `${item_count} 条内容`,
    isDiscover && followers > 0 && `${followers} 订阅`,
  ]);
}

/** The last to bring something first. */
export function sortByLastUpdateDesc(channels: Channel[]) {
  const timeOf = ({ last_episode_at }: Channel) => parseBackendTime(last_episode_at).getTime() || 0;
  return channels.toSorted((one, other) => timeOf(other) - timeOf(one) || other.id - one.id);
}

/** "26.3.7" */
function formatUpdateLabel(time: string | null | undefined) {
  const date = parseBackendTime(time);
  return Number.isNaN(date.getTime())
    ? ''
    : `${String(date.getFullYear()).slice(-2)}.${date.getMonth() + 1}.${date.getDate()}`;
}

/** The facts of a channel on its own page. */
export function describeChannel(channel: Channel) {
  const { is_public, is_owner, is_subscribed, episode_count = 0, unread_count = 0 } = channel;
  const followers = channel.subscriber_count ?? 0;
  const updated = formatUpdateLabel(channel.last_episode_at);
  return joined([
    isFeed(channel) ? '资讯流' : '专栏',
    is_public ? '公开' : '私密',
    is_owner ? '我的' : is_subscribed && '已订阅',
    `共 ${episode_count} 期`,
    followers > 0 && `${followers} 订阅`,
    unread_count > 0 && `${unread_count} 未读`,
    updated && `更新于 ${updated}`,
  ]);
}

export const describeIngestion = ({ ingestion_mode, fetch_window = 5 }: Channel) =>
  `${ingestion_mode?.toLowerCase() === 'raw' ? '直通' : '摘要'} · 每期 ${fetch_window} 条`;

export function describeUpdateStrategy(channel: Channel) {
  const { update_strategy, schedule_kind, schedule_expr, sources = [] } = channel;
  if (update_strategy?.toLowerCase() !== 'scheduled') return sources.length ? '抓取触发' : '手动更新';
  const before = { cron: '', every: '每 ', at: '' }[schedule_kind?.toLowerCase() ?? ''];
  return before === undefined || !schedule_expr ? '定时更新' : `定时 · ${before}${schedule_expr}`;
}

/** An episode's own title, without the date that it may begin with, else its number. */
export function episodeTitle({ title, seq_no, id }: ChannelEpisode['batch']) {
  const words = title?.trim() ?? '';
  const rest = words.replace(/^\d{4}([-/.])\d\d\1\d\d\s*[｜|]\s*/, '').trim();
  return rest || `第 ${seq_no ?? id} 期`;
}

const timeOf = ({ published_at, created_at }: ChannelEpisode['batch']) => published_at || created_at;

/** "2026 年 5 月 8 日 · 周五", or nothing where there is no readable time. */
export function episodeDate(batch: ChannelEpisode['batch']) {
  const date = parseBackendTime(timeOf(batch));
  if (Number.isNaN(date.getTime())) return '';
  const weekday = WEEKDAYS[(date.getDay() + 6) % 7];
  return `${date.getFullYear()} 年 ${date.getMonth() + 1} 月 ${date.getDate()} 日 · 周${weekday}`;
}

/** By day and minute, the newest first; those without a readable time come last. */
export function inEpisodeOrder(episodes: ChannelEpisode[]) {
  const placeOf = ({ batch }: ChannelEpisode) => fullTime(timeOf(batch));
  return episodes.toSorted((one, other) => placeOf(other).localeCompare(placeOf(one)));
}

const PREVIEWED = 4;
/** The titles of what is inside, as far as there is room. */
export function formatEntryPreview(entries: ChannelEntry[]) {
  const titles = entries.slice(0, PREVIEWED).flatMap(({ title }) => title?.trim() || []);
  return titles.length ? titles.join(' · ') + (entries.length > PREVIEWED ? '…' : '') : '';
}

/** The noon of a day named "2026-05-08", as the server is told; null for any other text. */
export function localDateOnlyToUtcIso(text: string) {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text.trim()) ?? [];
  return year ? new Date(Number(year), Number(month) - 1, Number(day), 12).toISOString() : null;
}

export const fetchedAt = (time: string) => `${calendarDay(time)} ${shortTime(time).slice(-5)}`;

/*
 * Pins down the texts, order, parsing and form values of channels with small inputs whose results
 * can be worked out by hand. The clock stands still in each test, so ages such as "3 小时前更新" come
 * out the same on every run. Announcements and channel settings are also taken through both
 * directions, from stored to split or typed and back, to show what survives the trip.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Channel, ChannelEpisode } from '@/lib/api/channels';
import { joinBody, splitBody } from './announcements';
import { isData, parseDigestCard } from './digest-card';
import { inferEntryFmtKey } from './entries';
import { blankForm, formOf, newChannelOf, settingsOf, sourceRow } from './settings';
import {
  buildChannelMetaLine,
  episodeTitle,
  formatChannelLastUpdate,
  formatEntryPreview,
  inEpisodeOrder,
  localDateOnlyToUtcIso,
} from './texts';

beforeEach(() => {
  // Local noon on 23 December 2026; both `ago` and the code under test read this clock, so no time
  // passes between them.
  vi.useFakeTimers({ now: new Date(2026, 11, 23, 12) });
});
afterEach(() => {
  vi.useRealTimers();
});
const ago = (hours: number) => new Date(Date.now() - hours * 3600_000).toISOString();

test('a channel says how alive it is', () => {
  // Unreadable times count as no update. A time 24 hours ahead gives -1 days and so falls through
  // to the plain date, 23.98 hours are cut to 23, and at 30 days the date takes over.
  const told = [null, 'soon', ago(-24), ago(0.98), ago(23.98), ago(24), ago(29 * 24), ago(30 * 24)];
  expect(told.map(formatChannelLastUpdate)).toEqual([
    ...['尚未更新', '尚未更新', '更新于 12-24', '刚刚更新', '23 小时前更新', '1 天前更新', '29 天前更新'],
    '更新于 11-23',
  ]);
  const channel: Channel = {
    id: 1,
    title: '',
    official_rank: 2,
    unread_count: 4,
    episode_count: 12,
    subscriber_count: 5,
    last_episode_at: ago(3),
  };
  // Facts that are zero or missing drop out. Discovering shows the rank and the subscribers, while
  // a follower sees the unread count in their place.
  expect(buildChannelMetaLine(channel, 'discover')).toBe('频道 · 推荐 · 3 小时前更新 · 共 12 期 · 5 订阅');
  expect(buildChannelMetaLine(channel, 'subscribed')).toBe('频道 · 4 未读 · 3 小时前更新 · 共 12 期');
});

test('an episode is called by its own words, without the date before them', () => {
  // Only one leading date goes, and only with a bar after it. Where nothing is left, seq_no 3 is
  // shown and not id 9.
  const titles = {
    '2026-05-08｜周报精选': '周报精选',
    '2026/05/08 | 周报': '周报',
    '2026.05.08｜': '第 3 期',
    '2026-05-08 周报': '2026-05-08 周报',
    '2026-05-08｜2026-05-09｜周报': '2026-05-09｜周报',
    ' ': '第 3 期',
  };
  for (const [title, shown] of Object.entries(titles))
    expect(episodeTitle({ id: 9, seq_no: 3, title, created_at: '' })).toBe(shown);
  // The first four entries are looked at; the blank one isn't replaced by the fifth, which only
  // brings the dots.
  expect(formatEntryPreview(['a', '', 'c', 'd', 'e'].map((title, id) => ({ id, title })))).toBe('a · c · d…');
});

test('episodes stand by day and minute, and those without a time last', () => {
  const episode = (id: number, published_at: string, created_at = ''): ChannelEpisode => ({
    batch: { id, title: '', published_at, created_at },
    entries: [],
  });
  const shown = inEpisodeOrder([
    ...[episode(1, ''), episode(2, '2026-05-01T09:05:40'), episode(3, '2026-05-01T09:05:10')],
    ...[episode(4, '', '2026-05-02T08:00:00'), episode(5, 'soon', '2026-05-03T08:00:00')],
  ]);
  // Episode 4 has no published_at and goes by created_at. Episode 5 does not, because "soon" isn't
  // empty, so it ends among those without a readable time, where 1 and 5 keep their given order.
  expect(shown.map(({ batch }) => batch.id)).toEqual([4, 2, 3, 1, 5]);
  // February 2026 has 28 days, so the 30th rolls over to 2 March.
  expect(localDateOnlyToUtcIso('2026-02-30')).toBe(new Date(2026, 2, 2, 12).toISOString());
  expect(localDateOnlyToUtcIso('2026-5-8')).toBeNull();
});

test('an announcement comes apart as it was put together', () => {
  const parts = {
    digest: '招 3 人',
    body: '全文\n第二行',
    officialUrl: 'https://a.example/x',
    officialLabel: '人社局',
  };
  expect(splitBody(joinBody(parts))).toEqual(parts);
  const more = '<!--full_body-->\n招 3 人\r\n[查看公告与岗位详情](https://a.example)\n### 公告正文\n全文';
  // The heading is found from the second # of "###" on, so the first one stays with the digest,
  // while the line holding the link text is dropped whole.
  expect(splitBody(more)).toMatchObject({ digest: '招 3 人\n#', body: '全文', officialUrl: '' });
  // The marker counts only at the very start; after a space it is ordinary text.
  expect(splitBody(' <!--full_body-->x').digest).toContain('<!--full_body-->');
});

test('a text is a card only when it says so', () => {
  expect(parseDigestCard(' {"kind":"digest_card","title":" "} ')).toEqual({
    kind: 'digest_card',
    title: '条目',
    source_label: '来源',
    one_liner: '',
    link: null,
  });
  // Both text that isn't an object and JSON that breaks off give null instead of throwing.
  for (const text of [null, '', '[1]', '{"kind":"other"}', '{', 'null'])
    expect(parseDigestCard(text)).toBeNull();
  const texts = [
    '{"kind":"other"}',
    '{ "kind":"digest_card","tit',
    '[{"a":1}]',
    '[图] 公告',
    '{注} 公告',
    null,
  ];
  expect(texts.map(isData)).toEqual([true, true, true, false, false, false]);
  const formats = [{ icon: '🎬🧠' }, { icon: '字' }, { primary_item_type: 'MD', icon: '🎬' }];
  // With two emoji the order of the hints decides, video before mindmap; a given type outranks the
  // icon.
  expect(formats.map((entry) => inferEntryFmtKey({ id: 1, title: '', ...entry }))).toEqual([
    ...['video', 'other', 'markdown'],
  ]);
});

test('what is sent of a channel is what was typed, within its limits', () => {
  const feed = { ...blankForm('feed'), title: ' 资讯 ', wanted: ' 公告 \r\n\n招聘', isScheduled: true };
  const windows = { '0': 5, abc: 5, '12abc': 12, '800': 500 };
  for (const [window, fetch_window] of Object.entries(windows))
    expect(settingsOf({ ...feed, window }).fetch_window).toBe(fetch_window);
  // The schedule is switched on but has no expression, so the channel stays manual.
  expect(newChannelOf(feed)).toEqual({
    kind: 'feed',
    title: '资讯',
    cover_url: null,
    topic_prompt: '',
    is_public: false,
    is_discoverable: true,
    update_strategy: 'manual',
    ingestion_mode: 'digest',
    fetch_window: 5,
    keyword_whitelist: ['公告', '招聘'],
  });
  expect(settingsOf({ ...feed, expression: ' 2h ', zone: ' ', schedule: 'every' })).toMatchObject({
    update_strategy: 'scheduled',
    schedule_kind: 'every',
    schedule_expr: '2h',
    schedule_tz: 'Asia/Shanghai',
  });
  expect(settingsOf({ ...feed, kind: 'column' })).not.toHaveProperty('sources');
});

test('a source that nobody changed is sent back as it was', () => {
  const stored = { kind: 'HTML', url: 'https://a.example', config: { selector: '.news' } };
  const form = formOf({
    id: 1,
    title: '资讯',
    sources: [stored, { kind: 'other', url: 'b' }],
  } as unknown as Channel);
  expect(form.sources.map(({ kind }) => kind)).toEqual(['html', 'rss']);
  const sources = [...form.sources, sourceRow('html', ' c '), sourceRow('rss', ' ')];
  // Stored sources return with their own spelling and selector, although the form shows "html" and
  // "rss"; the row with a blank address is left out.
  expect(settingsOf({ ...form, sources }).sources).toEqual([
    ...[stored, { kind: 'other', url: 'b' }, { kind: 'html', url: 'c', config: {} }],
  ]);
});

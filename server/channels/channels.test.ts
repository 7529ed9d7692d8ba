// @vitest-environment node
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test, vi } from 'vitest';
import type {
  Channel,
  ChannelEpisode,
  ChannelFilterOption,
  EpisodeGenerateEvent,
  FeedCandidate,
  FetchNowResult,
} from '@/lib/api/channels';
import type { ContentItem } from '@/lib/api/library';
import { splitBody } from '@/lib/channels/announcements';
import { testServer } from '../test';

/**
 * Spied on before the server starts, because the callbacks of its timers are taken from the
 * recorded calls afterwards. The spy passes calls through, so the real timers are set as well.
 */
const clocks = vi.spyOn(globalThis, 'setInterval');
const { signIn, guest, url, store } = await testServer({ stepSeconds: 0 });
/**
 * Picks the callback of the first timer with a pause of 60 000 ms, the pause that feeds.ts gives
 * its clock, so that a test can run a tick without waiting a minute. Without such a timer this
 * stays undefined.
 */
const [everyMinute] = clocks.mock.calls.find(([, pause]) => pause === 60_000) ?? [];
type Person = Awaited<ReturnType<typeof signIn>>;
type Page<Item> = { items: Item[]; next_cursor: string | null };

/**
 * Settings are spread last, so they override the defaults of a public column.
 */
const open = async ({ ask }: Person, settings: object = {}) =>
  (await ask<Channel>('POST /channels', { title: '物理', kind: 'column', is_public: true, ...settings }))
    .body;

async function addText({ ask }: Person, name: string, text = `${name}讲的是摩擦力。`) {
  const form = new FormData();
  form.append('file', new Blob([text]), `${name}.md`);
  return (await ask<ContentItem>('POST /study/contents/upload', form)).body.id;
}
/**
 * `more` is spread last: `{ status: 'draft' }` keeps the episode back, and `published_at` dates
 * it. Only the batch comes back, so a test that needs the entries has to read the episode again.
 */
const publish = async ({ ask }: Person, { id }: Channel, content_id: number, more: object = {}) =>
  (
    await ask<ChannelEpisode>(`POST /channels/${id}/episodes`, {
      title: '第一期',
      status: 'published',
      items: [{ kind: 'content_ref', content_id }],
      ...more,
    })
  ).body.batch;

test('what came out opens for whoever reads the channel, and for nobody else', async () => {
  const [owner, reader, stranger] = [await signIn(), await signIn(), await signIn()];
  const [shown, hidden] = [await addText(owner, '讲义'), await addText(owner, '草稿')];
  // Written straight into the store, so that the text counts as taken from somebody else. It has
  // to happen before publishing, since the credit is written into the entry when the episode is
  // filled.
  store.contents.change(shown, { author_id: stranger.user.id });
  const channel = await open(owner);
  await publish(owner, channel, shown);
  const draft = await publish(owner, channel, hidden, { status: 'draft' });
  const read = ({ ask }: Person, id: number) => ask(`GET /study/contents/${id}`).then(({ status }) => status);
  // The second text lies only in a draft, and drafts open nothing: the reader gets the same 404 as
  // for a text that isn't there.
  expect([await read(reader, shown), await read(reader, hidden)]).toEqual([200, 404]);
  expect((await guest(`GET /study/contents/${shown}`)).status).toBe(200);
  const own = (await owner.ask<ContentItem[]>('GET /study/contents')).body;
  expect(own.filter(({ published_in }) => published_in)).toMatchObject([{ id: shown, published_in: '物理' }]);
  const episodes = `/channels/${channel.id}/episodes`;
  // Asking for drafts doesn't help a reader: of the two episodes only the published one is listed.
  const listed = await reader.ask<Page<ChannelEpisode>>(`GET ${episodes}?include_drafts=true`);
  expect(listed.body.items).toHaveLength(1);
  expect(listed.body.items[0]?.entries[0]?.description).toBe(`来自 ${stranger.user.nickname}`);
  expect((await reader.ask(`GET ${episodes}/${draft.id}`)).status).toBe(403);
  expect((await reader.ask(`POST ${episodes}/${draft.id}/publish`)).status).toBe(403);
  expect((await reader.ask(`PATCH /channels/${channel.id}`, { title: '我的' })).status).toBe(403);

  // Who followed it while it was public still reads it.
  await reader.ask(`POST /channels/${channel.id}/subscribe`);
  await owner.ask(`PATCH /channels/${channel.id}`, { is_public: false });
  // The stranger is named as the author of this text, yet that opens nothing: access comes from
  // owning the text or from reading a channel that holds it.
  expect([await read(reader, shown), await read(stranger, shown)]).toEqual([200, 404]);
  expect((await stranger.ask(`GET /channels/${channel.id}`)).status).toBe(403);
  expect((await stranger.ask(`POST /channels/${channel.id}/subscribe`)).status).toBe(403);

  await owner.ask(`DELETE /channels/${channel.id}`);
  // With the channel go its entries, and with them the reader's only way to the text. The owner's
  // content itself is untouched.
  expect([await read(reader, shown), await read(owner, shown)]).toEqual([404, 200]);
});

test('an episode that is out is changed and taken back by its owner', async () => {
  const [owner, reader] = [await signIn(), await signIn()];
  const [wrong, right] = [await addText(owner, '旧讲义'), await addText(owner, '新讲义')];
  const channel = await open(owner);
  const { id, published_at } = await publish(owner, channel, wrong);
  // Stands for news from a feed. Its kind is not 'content', so replacing the items below must
  // leave it in place.
  store.entries.add({ episode_id: id, title: '一条新闻', kind: 'link', link: '/news' });
  const episode = `/channels/${channel.id}/episodes/${id}`;
  expect((await reader.ask(`PATCH ${episode}`, { title: '我的' })).status).toBe(403);
  await owner.ask(`PATCH ${episode}`, { items: [{ kind: 'content_ref', content_id: right }] });
  // Sends no items at all, which keeps the entries, whereas an empty list would take the owner's
  // contents out.
  await owner.ask(`PATCH ${episode}`, { title: '第一期（更正）' });
  const [read] = (await reader.ask<Page<ChannelEpisode>>(`GET ${episode}`)).body.items;
  expect(read?.batch).toMatchObject({ title: '第一期（更正）', published_at, seq_no: 1 });
  // The link was there before the correction and the new text was added after it, hence this
  // order.
  expect(read?.entries.map(({ title }) => title)).toEqual(['一条新闻', '新讲义']);

  store.entries.removeWhere({ episode_id: id, kind: 'link' });
  // With the link gone, an empty list would leave a published episode with nothing in it. The
  // refusal comes after the entries were removed, so the read that follows checks that the removal
  // was undone.
  expect((await owner.ask(`PATCH ${episode}`, { items: [] })).status).toBe(422);
  expect((await reader.ask<Page<ChannelEpisode>>(`GET ${episode}`)).body.items[0]?.entries).toHaveLength(1);
  await owner.ask(`DELETE ${episode}`);
  expect((await reader.ask(`GET ${episode}`)).status).toBe(404);
});

test('new episodes are counted until they are seen, and neither repeat nor hide others', async () => {
  const [owner, reader] = [await signIn(), await signIn()];
  const content = await addText(owner, '讲义');
  const channel = await open(owner);
  await reader.ask(`POST /channels/${channel.id}/subscribe`);
  // Published out of the order of their dates, so that numbers and dates disagree: 02 comes out
  // last but has to be listed between 03 and 01.
  for (const day of ['01', '03', '02'])
    await publish(owner, channel, content, { title: day, published_at: `2026-05-${day}T04:00:00Z` });
  // Reading the channel itself leaves the count alone; it is the list of episodes that marks them
  // as seen, as the 0 after the first page shows.
  const unread = async () => (await reader.ask<Channel>(`GET /channels/${channel.id}`)).body.unread_count;
  expect(await unread()).toBe(3);
  const page = async (cursor = '') =>
    (await reader.ask<Page<ChannelEpisode>>(`GET /channels/${channel.id}/episodes?limit=2&cursor=${cursor}`))
      .body;
  const first = await page();
  expect(await unread()).toBe(0);
  // Comes out between two pages. A cursor that counted rows would go on at the third of 04, 03,
  // 02, 01 and show 02 again; one that holds to a place goes on below 02 and gives only 01.
  await publish(owner, channel, content, { title: '04', published_at: '2026-05-04T04:00:00Z' });
  const second = await page(first.next_cursor ?? '');
  const titles = [...first.items, ...second.items].map(({ batch }) => batch.title);
  expect(titles).toEqual(['03', '02', '01']);
  expect(second.next_cursor).toBeNull();
  expect(second.items[0]?.batch.seq_no).toBe(1);

  const count = async () => (await reader.ask<Channel>(`GET /channels/${channel.id}`)).body.item_count;
  // Four episodes hold the same text, and it counts once in each of them.
  expect(await count()).toBe(4);
  const draft = await publish(owner, channel, content, { status: 'draft' });
  await owner.ask(`DELETE /study/contents/${content}`);
  // The entries outlive the deleted text, but they are subtracted from the count: 4 - 4 = 0.
  expect(await count()).toBe(0);
  // The draft still has one entry, whose content is deleted, so publishing has to compare the two
  // counts and not just look for entries.
  const empty = await owner.ask(`POST /channels/${channel.id}/episodes/${draft.id}/publish`);
  expect(empty.status, 'nothing is left in it').toBe(422);
});

test('a feed takes what is new, by its words, and makes episodes of it', async () => {
  const { ask } = await signIn();
  const site = `${url}/news-site/`;
  const found = await ask<{ items: FeedCandidate[] }>('POST /channels/sources/discover-feeds', { url: site });
  expect(found.body.items.map((feed) => feed.url)).toEqual([`${site}exams.xml`, `${site}methods.xml`]);

  // The cast will do because `open` uses nothing of a person but `ask`. A window of 4 means that
  // four waiting items make an episode.
  const feed = await open({ ask } as Person, {
    kind: 'feed',
    fetch_window: 4,
    sources: [{ kind: 'rss', url: found.body.items[0]?.url }],
    keyword_blacklist: ['英语'],
  });
  const fetchNow = async () => (await ask<FetchNowResult>(`POST /channels/${feed.id}/fetch-now`)).body;
  const first = await fetchNow();
  expect(first.inserted_count).toBeGreaterThan(4);
  // Whole windows become episodes and the remainder waits: 10 items would give 2 episodes and
  // leave 2 pending.
  expect(first.batch_ids).toHaveLength(Math.floor(first.inserted_count / 4));
  expect(first.pending_count).toBe(first.inserted_count % 4);
  // Nothing on the site has changed, and links that the channel already holds are skipped, even
  // those already used in an episode.
  expect(await fetchNow()).toMatchObject({ inserted_count: 0, batch_ids: [] });
  await fetch(`${site}next`, { method: 'POST' });
  expect((await fetchNow()).inserted_count).toBeLessThan(2);

  const episode = `GET /channels/${feed.id}/episodes`;
  const [entry] =
    (await ask<Page<ChannelEpisode>>(`${episode}/${first.batch_ids[0]}`)).body.items[0]?.entries ?? [];
  // Texts are sent only when a single episode is read. This one was joined from the digest, the
  // article and its link, and is taken apart again here.
  const { body, officialUrl } = splitBody(entry?.text_content);
  expect(body).toContain('注意事项');
  expect(officialUrl).toMatch(`${site}exams/`);

  const { options } = (
    await ask<{ options: Record<string, ChannelFilterOption[]> }>(`GET /channels/${feed.id}/filter-options`)
  ).body;
  const [stage] = options.stage ?? [];
  const filters = encodeURIComponent(JSON.stringify({ stage: stage?.value }));
  const narrowed = await ask<Page<ChannelEpisode>>(`${episode}?filters_json=${filters}`);
  // The number shown beside an option has to be the number of episodes that choosing it leaves.
  expect(narrowed.body.items).toHaveLength(stage?.item_count ?? 0);
});

test('saving changes what is sent, and refuses a schedule that nobody can read', async () => {
  const owner = await signIn();
  const config = { selector: '.news' };
  const feed = await open(owner, {
    kind: 'feed',
    description: '每天更新',
    sources: [{ kind: 'html', url: 'https://a.example/', config }],
  });
  const patch = async (change: object) =>
    (await owner.ask<Channel>(`PATCH /channels/${feed.id}`, change)).body;
  // Only the title was sent, so the rest has to survive, including the `config` inside a source.
  expect(await patch({ title: '力学' })).toMatchObject({
    title: '力学',
    description: '每天更新',
    is_public: true,
    sources: [{ kind: 'html', config }],
  });
  expect((await patch({ description: null })).description).toBe('');
  const scheduled = { update_strategy: 'scheduled', schedule_kind: 'every' };
  // An interval that is no interval, a moment given as cron, and a cron expression with seven
  // fields.
  for (const [schedule_kind, schedule_expr] of [
    ['every', '常常'],
    ['cron', '2099-12-24T09:13:52'],
    ['cron', '0 0 8 1 1 * 2099'],
  ]) {
    const change = { ...scheduled, schedule_kind, schedule_expr };
    // The expression goes along as the message, so that a failure tells which of the three got
    // through.
    expect((await owner.ask(`PATCH /channels/${feed.id}`, change)).status, schedule_expr).toBe(422);
  }
  // None of the refused changes may leave a part behind: the strategy sent along with the bad
  // expression was not saved either.
  expect((await owner.ask<Channel>(`GET /channels/${feed.id}`)).body.update_strategy).toBe('manual');
  expect(await patch({ ...scheduled, schedule_expr: '2h' })).toMatchObject(scheduled);
});

test('a feed whose schedule has come to its end keeps no other from being read', async () => {
  const owner = await signIn();
  const [ended, due] = [await open(owner, { kind: 'feed' }), await open(owner, { kind: 'feed' })];
  // A feed never read is due from its `created_at`. Moved back to 2020, the daily schedule is long
  // overdue, while the single moment in 2019 lies before it and has no next time.
  const scheduled = { update_strategy: 'scheduled', created_at: '2020-01-01T00:00:00.000Z' } as const;
  // Goes past the route and straight into the store. This feed was also opened first, so its
  // failure comes before the other's turn.
  store.channels.change(ended.id, { ...scheduled, schedule_expr: '2019-01-01T08:00:00' });
  store.channels.change(due.id, { ...scheduled, schedule_expr: '0 8 * * *' });
  const told = vi.spyOn(console, 'error').mockReturnValue();
  everyMinute?.();
  expect(told).toHaveBeenCalledOnce();
  // The tick only starts the reading and doesn't wait for it, so the result has to be polled for.
  await vi.waitFor(() => expect(store.channels.get(due.id)?.last_fetched_at).toBeTruthy());
  told.mockRestore();
});

test('nothing behind the server is read, whichever way an address leads there', async () => {
  const { ask } = await signIn();
  const asked: string[] = [];
  // A server on this machine that notes whatever reaches it. It would answer with a valid feed, so
  // a request that got through would not fail for its content.
  const secret = createServer((request, response) => {
    asked.push(request.url ?? '');
    response.end('<rss><channel><title>inside</title></channel></rss>');
  }).listen(0);
  const { port } = secret.address() as AddressInfo;
  // Several spellings of this same machine, then the test server's own API and a local file. The
  // feed test reads `/news-site/` on that same server, so the refusal there depends on more than
  // the host.
  const addresses = [
    ...[
      `http://127.0.0.1:${port}/`,
      `http://localhost:${port}/`,
      `http://[::1]:${port}/`,
      `http://0:${port}/`,
    ],
    ...[`http://[::ffff:127.0.0.1]:${port}/`, `${url}/api/v1/channels/discover`, 'file:///etc/passwd'],
  ];
  for (const address of addresses) {
    const { status } = await ask('POST /channels/sources/discover-feeds', { url: address });
    expect(status, address).toBe(400);
  }
  secret.close();
  // A status of 400 could also follow a request that was sent and then failed; the empty list
  // shows that none went out.
  expect(asked).toEqual([]);
});

test('the next episode is put together from what the owner has, else from what their texts say', async () => {
  const owner = await signIn();
  const channel = await open(owner, { topic_prompt: '摩擦力' });
  // The answer is a stream of events parted by blank lines. Each has six characters before its
  // JSON, the empty piece after the last separator is dropped, and the last event tells how it
  // ended.
  const lastOf = async (user_note: string | null, id = channel.id): Promise<EpisodeGenerateEvent> => {
    const { body } = await owner.ask<string>(`POST /channels/${id}/episodes/generate`, { user_note });
    return body
      .split('\n\n')
      .flatMap((line) => (line ? [JSON.parse(line.slice(6))] : []))
      .at(-1);
  };
  const generate = async (user_note: string | null) => {
    const last = await lastOf(user_note);
    expect(last.type).toBe('done');
    const episode = `GET /channels/${channel.id}/episodes/${last.batch_id}`;
    return (await owner.ask<Page<ChannelEpisode>>(episode)).body.items[0];
  };
  const content = await addText(owner, '摩擦力');
  const found = await generate(null);
  expect(found?.batch.batch_status).toBe('draft');
  expect(found?.entries?.map(({ primary_content_id }) => primary_content_id)).toContain(content);
  // A note about tone names no subject, so the channel's topic still decides.
  expect((await generate('语气轻松一点'))?.entries?.[0]?.title).toBe('摩擦力');
  // 咏物诗 stands only in the text and not in the title, so no content is named after it, and the
  // entry found below is written from what the text says.
  await addText(owner, '语文笔记', '咏物诗借事物写志向。');
  const [written] = (await generate('咏物诗'))?.entries ?? [];
  expect(written?.title).toBe('咏物诗');
  const reason = '你的资料里还没有专门讲「古诗词鉴赏」的内容，先把讲它的资料放进资料库';
  // The failure arrives as the last event of the stream, with a reason that the owner can act on.
  expect(await lastOf('古诗词鉴赏')).toEqual({ type: 'error', error: reason });
  // This channel has no topic prompt, so the subject has to be taken from its title.
  const chemistry = await open(owner, { title: '化学小课' });
  expect((await lastOf(null, chemistry.id)).error).toContain('「化学」');
});

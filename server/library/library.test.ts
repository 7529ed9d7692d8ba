// @vitest-environment node
import { expect, test } from 'vitest';
import type { SharedContentPreview, StudyFolder } from '@/lib/api/library';
import { openOperator } from '../operator/operator';
import type { User } from '../store';
import { testServer } from '../test';
import type { Content as Kept } from './records';

type Folder = {
  id: number;
  title: string;
  contents_count: number;
  children_count: number;
  fork_count: number;
  is_public: boolean;
  share_token: string | null;
};
type Content = {
  id: number;
  title: string;
  content_format: string;
  file_url: string;
  folder_id: number | null;
  text_content?: string;
};
type Person = Awaited<ReturnType<typeof signIn>>;

const { guest, signIn, url, store, contents, flashcards, cloze } = await testServer();

const idOf = ({ id }: { id: number }) => id;

async function newFolder({ ask }: Person, title = '资料', more = {}) {
  return (await ask<Folder>('POST /study/folders', { title, ...more })).body;
}
async function upload(
  { ask }: Person,
  name: string,
  text: BlobPart,
  fields: Record<string, string | number> = {},
) {
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) form.append(field, String(value));
  form.append('file', new File([text], name));
  return ask<Content>('POST /study/contents/upload', form);
}

test('a library belongs to its owner alone', async () => {
  const [owner, other] = [await signIn(), await signIn()];
  const folder = await newFolder(owner);
  const { body: content } = await upload(owner, '笔记.md', '# 笔记', { folder_id: folder.id });
  for (const [call, body] of [
    [`GET /study/folders/${folder.id}`],
    [`PUT /study/folders/${folder.id}?title=x`],
    [`DELETE /study/folders/${folder.id}?permanent=true`],
    [`POST /study/folders/${folder.id}/discover-visibility`, { is_public: true }],
    ['POST /study/folders', { title: 'x', parent_id: folder.id }],
    [`GET /study/contents/${content.id}`],
    [`PUT /study/contents/${content.id}?title=x`],
    [`DELETE /study/contents/${content.id}`],
    [`GET /study/contents/${content.id}/derived`],
  ] as const) {
    expect([call, (await other.ask(call, body)).status]).toEqual([call, 404]);
    expect([call, (await guest(call, body)).status]).toEqual([call, 401]);
  }
  expect((await upload(other, 'a.txt', 'a', { folder_id: folder.id })).status).toBe(404);
  expect((await other.ask(`GET /study/contents?folder_id=${folder.id}`)).body).toEqual([]);
});

test('counts follow every upload and deletion, whichever way things go', async () => {
  const me = await signIn();
  const folder = await newFolder(me);
  const child = await newFolder(me, '子文件夹', { parent_id: folder.id });
  const counts = async () => {
    const { body } = await me.ask<Folder>(`GET /study/folders/${folder.id}`);
    return [body.contents_count, body.children_count];
  };
  const first = await upload(me, 'a.txt', 'a', { folder_id: folder.id });
  const second = await upload(me, 'b.txt', 'b', { folder_id: folder.id });
  const deep = await upload(me, 'c.txt', 'c', { folder_id: child.id });
  expect(await counts()).toEqual([2, 1]);

  await me.ask(`DELETE /study/contents/${first.body.id}?permanent=false`);
  await me.ask(`DELETE /study/folders/${child.id}?permanent=false`);
  expect(await counts()).toEqual([1, 0]);
  // What lies in the recycle bin keeps its file; what is gone for good doesn't.
  expect((await me.ask(`GET /study/contents/${deep.body.id}`)).status).toBe(404);
  expect((await fetch(deep.body.file_url)).status).toBe(200);

  await me.ask(`DELETE /study/folders/${folder.id}?permanent=true`);
  for (const { body } of [first, second, deep]) expect((await fetch(body.file_url)).status).toBe(404);
  expect((await me.ask('GET /study/folders?all=true')).body).toEqual([]);
});

test('a folder says when something was last put into it, however deep', async () => {
  const me = await signIn();
  const { id } = await newFolder(me);
  const said = async () => (await me.ask<StudyFolder>(`GET /study/folders/${id}`)).body.formatted_date;
  store.folders.change(id, { created_at: '2020-01-02T03:00:00.000Z' });
  expect(await said()).toBe('2020年1月2日');
  const child = await newFolder(me, '子文件夹', { parent_id: id });
  store.folders.change(child.id, { created_at: '2021-03-04T03:00:00.000Z' });
  expect(await said()).toBe('2021年3月4日');
  const { body: content } = await upload(me, '笔记.md', '# 笔记', { folder_id: child.id });
  store.contents.change(content.id, { created_at: '2022-05-06T03:00:00.000Z' });
  expect(await said()).toBe('2022年5月6日');
});

test('what lies in the recycle bin is given back by the makers, with all that went with it', async () => {
  const phone = '13800000031';
  const me = await signIn(phone);
  const folder = await newFolder(me, '讲义');
  const child = await newFolder(me, '第一章', { parent_id: folder.id });
  const { body: early } = await upload(me, '先删.md', 'a', { folder_id: child.id });
  const { body: late } = await upload(me, '后删.md', 'b', { folder_id: child.id });
  await me.ask(`DELETE /study/contents/${early.id}?permanent=false`);
  await me.ask(`DELETE /study/folders/${folder.id}?permanent=false`);
  const operator = openOperator(store);
  expect(operator.giveBack(phone, '讲义')).toBe(3);
  expect((await me.ask<Content>(`GET /study/contents/${late.id}`)).body.folder_id).toBe(child.id);
  expect(operator.binned(phone).map(({ title }) => title)).toEqual([early.title]);
});

test('a list is read to its end without a repeat or a gap', async () => {
  const me = await signIn();
  const folder = await newFolder(me);
  const made: number[] = [];
  for (let number = 0; number < 7; number++)
    made.unshift((await upload(me, `${number}.txt`, 'x', { folder_id: folder.id })).body.id);
  await upload(me, '在根目录.txt', 'x');
  const page = async (offset: number) =>
    (await me.ask<Content[]>(`GET /study/contents?folder_id=${folder.id}&limit=3&offset=${offset}`)).body;
  const read = [...(await page(0)), ...(await page(3)), ...(await page(6))];
  expect(read.map(idOf)).toEqual(made);
  const root = await me.ask<Content[]>('GET /study/contents?root_only=true');
  expect(root.body.map(({ title }) => title)).toEqual(['在根目录']);
});

test('a public folder is tried by its token, claimed whole, and closed again', async () => {
  const [owner, reader] = [await signIn(), await signIn()];
  const folder = await newFolder(owner, '政治');
  const child = await newFolder(owner, '第一章', { parent_id: folder.id });
  await upload(owner, 'deep.md', '深处', { folder_id: child.id });
  for (const name of ['锁住', '第二', '第一'])
    await upload(owner, `${name}.md`, name, { folder_id: folder.id });
  const visibility = `POST /study/folders/${folder.id}/discover-visibility`;
  const { share_token } = (await owner.ask<Folder>(visibility, { is_public: true })).body;
  const shared = `/study/folders/by-share-token/${share_token}`;

  type Preview = { contents: { id: number; title: string; unlocked: boolean }[] };
  const { contents } = (await guest<Preview>(`GET ${shared}`)).body;
  expect(contents.map(({ title, unlocked }) => [title, unlocked])).toEqual([
    ['第一', true],
    ['第二', true],
    ['锁住', false],
  ]);
  const tries = await Promise.all(contents.map(({ id }) => guest(`GET ${shared}/contents/${id}/preview`)));
  expect(tries.map(({ status }) => status)).toEqual([200, 200, 403]);
  expect(tries[2]?.body).toEqual({ detail: '此内容需领取后查看' });

  expect((await guest(`POST ${shared}/fork`)).status).toBe(401);
  const claim = async () => (await reader.ask(`POST ${shared}/fork`)).body;
  expect([await claim(), await claim()]).toEqual([{ is_new: true }, { is_new: false }]);
  expect((await reader.ask<Preview>(`GET ${shared}`)).body.contents.every(({ unlocked }) => unlocked)).toBe(
    true,
  );
  expect((await owner.ask<Folder>(`GET /study/folders/${folder.id}`)).body.fork_count).toBe(1);
  const [claimed, ...others] = (await reader.ask<Folder[]>('GET /study/folders')).body;
  expect(others).toEqual([]);
  expect(claimed).toMatchObject({ title: '政治', contents_count: 3, children_count: 1, is_public: false });

  // From now on neither side changes the other's.
  await owner.ask(`PUT /study/contents/${contents[0]?.id}?text_content=${encodeURIComponent('改了')}`);
  await owner.ask(`DELETE /study/folders/${folder.id}?permanent=true`);
  const copies = (await reader.ask<Content[]>(`GET /study/contents?folder_id=${claimed?.id}`)).body;
  expect(copies.map(({ title }) => title)).toEqual(['第一', '第二', '锁住']);
  expect(await (await fetch(copies[0]?.file_url ?? '')).text()).toBe('第一');
  expect((await guest(`GET ${shared}`)).status).toBe(404);
});

test('while a large folder is claimed others are answered, and nobody sees it half', async () => {
  const [owner, reader] = [await signIn(), await signIn()];
  const folder = await newFolder(owner, '词汇');
  const cards = Array.from({ length: 500 }, (_, number) => ({ front: `${number}`, back: '' }));
  for (let number = 0; number < 40; number++) {
    const place = { user_id: owner.user.id, folder_id: folder.id };
    flashcards.fill(contents.add(place, { title: '卡', content_format: 'flashcard' }), [
      { title: null, cards },
    ]);
  }
  const visibility = `POST /study/folders/${folder.id}/discover-visibility`;
  const { share_token } = (await owner.ask<Folder>(visibility, { is_public: true })).body;
  const claim = () => reader.ask(`POST /study/folders/by-share-token/${share_token}/fork`);

  let isOver = false;
  const claims = Promise.all([claim(), claim()]).finally(() => (isOver = true));
  const seen: (number | undefined)[] = [];
  while (!isOver) {
    const [copy, ...others] = (await reader.ask<Folder[]>('GET /study/folders')).body;
    expect(others).toEqual([]);
    seen.push(copy?.contents_count);
  }
  expect((await claims).map(({ status }) => status)).toEqual([200, 200]);
  expect(seen.filter((count) => count === undefined).length).toBeGreaterThan(2);
  expect(new Set([...seen, 40])).toEqual(new Set([undefined, 40]));
});

test('what was taken from somebody is not published again as one’s own', async () => {
  const [author, taker, reader] = [await signIn(), await signIn(), await signIn()];
  const publish = ({ ask }: Person, { id }: { id: number }) =>
    ask<Folder>(`POST /study/folders/${id}/discover-visibility`, { is_public: true });
  const take = async ({ ask }: Person, token: string | null) => {
    await ask(`POST /study/folders/by-share-token/${token}/fork`);
    return (await ask<Folder[]>('GET /study/folders')).body[0] as Folder;
  };
  const folder = await newFolder(author, '把法条画成图');
  const child = await newFolder(author, '民法', { parent_id: folder.id });
  await upload(author, '诉讼时效.md', '三年', { folder_id: child.id });
  const copy = await take(taker, (await publish(author, folder)).body.share_token);
  expect(await publish(taker, copy)).toMatchObject({
    status: 409,
    body: { detail: expect.stringContaining('诉讼时效') },
  });

  // Handed on by a poster and taken once more, it is still the author's, and theirs to publish.
  const { code } = store.shareLinks.add({
    user_id: taker.user.id,
    kind: 'folder',
    target_id: copy.id,
    code: 'poster',
  });
  expect((await publish(reader, await take(reader, code))).status).toBe(409);
  expect((await publish(author, await take(author, code))).status).toBe(200);
});

test('only ordinary folders become public, and a token ends with that', async () => {
  const me = await signIn();
  const uploads = await newFolder(me, '上传', { sub_type: 'upload_set' });
  expect(await me.ask(`POST /study/folders/${uploads.id}/discover-visibility`, { is_public: true })).toEqual({
    status: 400,
    body: { detail: '该类型文件夹不支持在学习广场公开' },
  });
  const folder = await newFolder(me);
  const visibility = `POST /study/folders/${folder.id}/discover-visibility`;
  const first = (await me.ask<Folder>(visibility, { is_public: true })).body.share_token;
  const offered = async () =>
    (await guest<{ items: Folder[] }>('GET /learning/discover/feed?kind=folder')).body.items.map(idOf);
  expect(await offered(), 'it is empty').not.toContain(folder.id);
  await upload(me, '笔记.txt', '笔记', { folder_id: folder.id });
  expect(await offered()).toContain(folder.id);
  expect((await me.ask<Folder>(visibility, { is_public: false })).body.share_token).toBeNull();
  const second = (await me.ask<Folder>(visibility, { is_public: true })).body.share_token;
  expect((await guest(`GET /study/folders/by-share-token/${first}`)).status).toBe(404);
  expect((await guest(`GET /study/folders/by-share-token/${second}`)).status).toBe(200);
});

test('a sent file keeps its name, type and words', async () => {
  const me = await signIn();
  const { body } = await upload(me, '英语 四级.txt', '词汇');
  expect(body).toMatchObject({
    title: '英语 四级',
    original_filename: '英语 四级.txt',
    content_format: 'txt',
  });
  expect(body.file_url.startsWith(`${url}/uploads/`)).toBe(true);
  const answer = await fetch(body.file_url);
  expect([answer.headers.get('content-type'), await answer.text()]).toEqual([
    'text/plain; charset=utf-8',
    '词汇',
  ]);
});

test('folders that uploads make are told apart by their names', async () => {
  const { ask } = await signIn();
  const add = async (more = {}) =>
    (await ask<StudyFolder>('POST /study/folders', { title: '讲义', ...more })).body.title;
  const upload = { sub_type: 'upload_set' };
  expect([await add(upload), await add(upload), await add(upload)]).toEqual([
    '讲义',
    '讲义（2）',
    '讲义（3）',
  ]);
  expect(await add(), 'as its owner named it').toBe('讲义');
});

test('an address to send a file to works once, and the file becomes a content', async () => {
  const me = await signIn();
  const text = '天行健，君子以自强不息。';
  const file = { filename: '易经.md', content_type: 'text/markdown', file_size: Buffer.byteLength(text) };
  type Presigned = { success: boolean; upload_url: string; download_url: string; cos_key: string };
  const { upload_url, download_url } = (await me.ask<Presigned>('POST /agent/attachments/presign', file))
    .body;
  const put = async (body: string) => {
    const answer = await fetch(upload_url, {
      method: 'PUT',
      body,
      headers: { 'content-type': 'text/markdown' },
    });
    return [answer.status, await answer.text()];
  };
  expect(await put(text)).toEqual([200, String(file.file_size)]);
  expect((await put('别的'))[0]).toBe(403);

  const sent = { ...file, file_url: download_url, title: '易经' };
  const { body } = await me.ask<Content>('POST /study/contents/from-url', sent);
  expect(body).toMatchObject({ title: '易经', content_format: 'markdown', file_size: file.file_size });
  expect(await (await fetch(body.file_url)).text()).toBe(text);
  const elsewhere = { ...sent, file_url: 'http://127.0.0.1/etc/passwd' };
  expect((await me.ask('POST /study/contents/from-url', elsewhere)).status).toBe(400);
  const { ask: askAsOther } = await signIn();
  expect((await askAsOther('POST /study/contents/from-url', sent)).status).toBe(400);

  const tooLarge = { ...file, file_size: 21 * 1024 ** 2 };
  expect(await me.ask('POST /agent/attachments/presign', tooLarge)).toEqual({
    status: 413,
    body: {
      detail: '文件 21 MB 超过上限 20 MB',
      error: '文件 21 MB 超过上限 20 MB',
      error_code: 'UPLOAD_FILE_TOO_LARGE',
      limit_bytes: 20 * 1024 ** 2,
      current_bytes: tooLarge.file_size,
    },
  });
});

test('decks and gap texts are tried, and copied with everything in them', async () => {
  const [owner, reader] = [await signIn(), await signIn()];
  const folder = await newFolder(owner);
  const source = await upload(owner, '讲义.md', '讲义', { folder_id: folder.id });
  const [kept] = store.contents.where({ id: source.body.id });
  const maker = store.users.get(owner.user.id);
  const made = (title: string, content_format: string) =>
    contents.addMade(maker as User, kept as Kept, { title, content_format });
  const drafts = (count: number) =>
    Array.from({ length: count }, (_, place) => ({ front: `${place}`, back: '答' }));
  flashcards.fill(made('卡', 'flashcard'), [
    { title: null, cards: drafts(1) },
    { title: '第一章', cards: drafts(30) },
  ]);
  const gap = {
    cloze_text: '＿＿＿＿决定意识',
    original_text: '物质决定意识',
    answers: ['物质'],
    hint: '',
    explanation: '',
  };
  cloze.fill(made('空', 'cloze'), [gap]);

  const visibility = `POST /study/folders/${folder.id}/discover-visibility`;
  const { share_token } = (await owner.ask<Folder>(visibility, { is_public: true })).body;
  const shared = `/study/folders/by-share-token/${share_token}`;
  const { body: preview } = await guest<{ contents: Content[] }>(`GET ${shared}`);
  const [gaps, deck] = await Promise.all(
    preview.contents
      .slice(0, 2)
      .map(({ id }) => guest<SharedContentPreview>(`GET ${shared}/contents/${id}/preview`)),
  );
  expect(gaps?.body).toMatchObject({ kind: 'cloze', total_count: 1, items: [gap] });
  expect(deck?.body).toMatchObject({
    kind: 'flashcard',
    total_count: 31,
    groups: [{ title: '引言' }, { title: '第一章' }],
  });
  expect(deck?.body.cards).toHaveLength(20);

  await reader.ask(`POST ${shared}/fork`);
  await owner.ask(`DELETE /study/folders/${folder.id}?permanent=true`);
  const [, copy, sourceCopy] = (await reader.ask<Content[]>('GET /study/contents')).body;
  type Deck = { cards: { group_id: number | null }[]; groups: { id: number; card_count: number }[] };
  const { cards, groups } = (await reader.ask<Deck>(`GET /study/contents/${copy?.id}/flashcards`)).body;
  expect([cards.length, groups[1]?.card_count, cards[1]?.group_id]).toEqual([31, 30, groups[1]?.id]);
  const derived = await reader.ask<Content[]>(`GET /study/contents/${sourceCopy?.id}/derived`);
  expect(derived.body.map(({ title }) => title)).toEqual(['空', '卡']);
});

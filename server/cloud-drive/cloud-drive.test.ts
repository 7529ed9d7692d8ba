// @vitest-environment node
import { expect, test } from 'vitest';
import type { BaiduBindingStatus, BaiduFileEntry } from '@/lib/api/cloud-drive';
import { testServer } from '../test';

const drive = '/learning/cloud-drive/baidu';
const { signIn } = await testServer();
type Person = Awaited<ReturnType<typeof signIn>>;

/** Answers the authorisation page as a person would, and gives what it returns with. */
async function authorise({ ask }: Person, answer: string) {
  const { body } = await ask<{ authorize_url: string; redirect_uri: string }>(`GET ${drive}/authorize-url`);
  expect(await (await fetch(body.authorize_url)).text()).toContain('同意授权');
  const page = await fetch(`${body.authorize_url}&answer=${answer}`);
  expect(page.url.startsWith(body.redirect_uri)).toBe(true);
  return Object.fromEntries(new URL(page.url).searchParams);
}
const connect = async (person: Person) =>
  person.ask(`POST ${drive}/exchange-code`, await authorise(person, 'agree'));
const statusOf = async ({ ask }: Person) => (await ask<BaiduBindingStatus>(`GET ${drive}/status`)).body;

test('only who asked for an authorisation can use it, and only once', async () => {
  const [me, other] = [await signIn(), await signIn()];
  expect(await authorise(me, 'refuse')).toMatchObject({ error_description: '你拒绝了授权' });
  const answer = await authorise(me, 'agree');
  expect((await other.ask(`POST ${drive}/exchange-code`, answer)).status).toBe(400);
  expect((await me.ask(`POST ${drive}/exchange-code`, { ...answer, code: 'x' })).status).toBe(400);
  expect((await me.ask(`POST ${drive}/exchange-code`, answer)).status).toBe(200);
  expect((await me.ask(`POST ${drive}/exchange-code`, answer)).status).toBe(400);
  expect(await statusOf(me)).toMatchObject({ authorized: true, needs_reauth: false });
  expect(await statusOf(other)).toMatchObject({ authorized: false });
  expect((await other.ask(`GET ${drive}/list`)).status).toBe(409);
  expect((await me.ask(`DELETE ${drive}/binding`)).body).toMatchObject({ authorized: false });
});

test('files become contents, and a folder leaves out what the library can’t take', async () => {
  const me = await signIn();
  await connect(me);
  const list = async (dir: string) =>
    (await me.ask<{ items: BaiduFileEntry[] }>(`GET ${drive}/list?dir=${encodeURIComponent(dir)}`)).body
      .items;
  const pdf = (await list('/考研资料/政治')).find(({ server_filename }) => server_filename.endsWith('.pdf'));
  const { body: folder } = await me.ask<{ id: number }>('POST /study/folders', { title: '网盘' });
  const into = { folder_id: folder.id };
  type Imported = { success: boolean; content_id: number };
  const { body } = await me.ask<Imported>(`POST ${drive}/import-file`, { fs_id: pdf?.fs_id, ...into });
  expect((await me.ask(`GET /study/contents/${body.content_id}`)).body).toMatchObject({
    title: '马克思主义基本原理讲义',
    content_format: 'pdf',
    folder_id: folder.id,
    pages_images: [expect.any(String), expect.any(String)],
  });

  type Import = { imported: object[]; skipped: { reason: string }[] };
  const whole = await me.ask<Import>(`POST ${drive}/import-folder`, { dir: '/考研资料', ...into });
  expect(whole.body.imported).toHaveLength(1);
  expect(whole.body.skipped.map(({ reason }) => reason)).toEqual([
    '政治：子文件夹需要单独导入',
    '英语：子文件夹需要单独导入',
  ]);
  const few = await me.ask<Import>(`POST ${drive}/import-folder`, { dir: '/公开课素材', max_items: 1 });
  const reasons = few.body.skipped.map(({ reason }) => reason);
  expect(reasons).toContain('字幕文件.zip：格式暂不支持');
  expect(reasons).toContain('课程大纲.md：一次最多导入 1 个');
});

test('a connection ends, and a server may have no netdisk', async () => {
  const shortly = await testServer({ netdiskLife: 0.01 });
  const me = await shortly.signIn();
  await connect(me);
  await expect.poll(() => statusOf(me)).toMatchObject({ authorized: true, needs_reauth: true });
  expect((await me.ask(`GET ${drive}/list`)).status).toBe(409);

  const without = await (await testServer({ netdiskLife: 0 })).signIn();
  expect(await statusOf(without)).toMatchObject({ configured: false, authorized: false });
});

/*
 * Checks the library's folders from adding files to deleting the folder itself, and how a folder
 * is shared with others. Preparation goes straight to the server through `ask` and `upload`, while
 * the behaviour in question goes through the page. Where two people are needed, the visitor has an
 * account and a page of their own and reaches the owner's folder by its share_token. Several tests
 * delay, refuse or lose answers on the way and then compare the screen with what the server holds.
 */
import type { Page } from '@playwright/test';
import { beSignedIn, button, expect, guestTest, loseAnswer, signUp, test } from './test';

type Folder = { id: number; title: string; share_token: string | null };

const press = (page: Page, name: string) => button(page, name).click();
/**
 * Exact and inside the dialog, because the rows beneath have buttons such as 删除「照片.png」 that
 * contain the dialog's 删除.
 */
const answer = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

test('what is added to the library stands there, and deletions lower every count', async ({ page }) => {
  const add = async (name: string, way: string) => {
    // The wait begins before the click that opens the chooser; begun later, it could miss the
    // event.
    const chooser = page.waitForEvent('filechooser');
    await press(page, way);
    await press(page, '+ 添加文件（本地）');
    // 2048 bytes are 2 × 1024, which the rows show as 2.0KB.
    await (await chooser).setFiles({ name, mimeType: '', buffer: Buffer.alloc(2048, 'x') });
    await expect(button(page, name)).toBeVisible();
  };
  await page.goto('/explore');
  await press(page, '创建');
  await press(page, '资料');
  // This file lies beside the folder, not in it, so the folder counts 3 contents later and not 4.
  await add('大纲.pdf', '添加');
  await press(page, '添加');
  await press(page, '+ 新建文件夹');
  await page.getByLabel('标题').fill('期末复习');
  await press(page, '创建');
  await expect(page.getByText('暂无内容')).toBeVisible();
  // Takes the digits after "folder/" from the address, for opening the same folder under /files at
  // the end.
  const [id] = page.url().match(/(?<=folder\/)\d+/) ?? [];
  for (const name of ['讲义.pdf', '作业.docx', '照片.png']) await add(name, '＋ 添加');
  await expect(button(page, '讲义.pdf')).toContainText('PDF · 2.0KB');
  await expect(page.getByText('3 个内容 · 0 个子文件夹')).toBeVisible();

  await button(page, '删除「照片.png」').click();
  await expect(page.getByRole('dialog')).toContainText('将「照片.png」移入回收站？');
  await answer(page, '删除');
  await expect(button(page, '照片.png')).toBeHidden();
  await expect(page.getByText('2 个内容 · 0 个子文件夹')).toBeVisible();
  // One deletion must lower the count everywhere: 3 − 1 = 2 in the folder, in the library's list
  // and under /files.
  await press(page, '返回');
  await page.getByRole('checkbox', { name: '按最近排序' }).click();
  await expect(button(page, '期末复习')).toContainText('2 项');
  await page.goto('/files?tab=folders');
  await expect(button(page, '期末复习')).toContainText('2 项');
  await page.goto(`/files?folderId=${id}`);
  await expect(button(page, '讲义.pdf')).toContainText('2.0KB');
});

test('a public folder is tried and claimed by somebody else, until its owner ends that', async ({
  page,
  account,
  browser,
  request,
}) => {
  const { id } = await account.ask<Folder>('POST /study/folders', { title: '刑法总则' });
  await account.ask('POST /study/folders', { title: '共同犯罪', parent_id: id });
  const locked = await account.upload('锁住的.txt', { folder_id: id });
  for (const name of ['第二篇.txt', '第一篇.md'])
    await account.upload(name, { folder_id: id, body: `${name}的正文` });
  await page.goto(`/folder/${id}`);
  await page.getByRole('switch', { name: '公开到学习广场' }).click();
  await expect(page.getByText('已公开，可被发现页「资料」浏览')).toBeVisible();
  // Asked for after the switch was turned, because a folder's share_token can be null and the row
  // from its creation is older than the sharing.
  const { share_token } = await account.ask<Folder>(`GET /study/folders/${id}`);

  // A page from browser.newPage has its own context, so signing in here leaves the owner's cookies
  // and storage alone.
  const theirs = await browser.newPage();
  await beSignedIn(theirs, await signUp(request));
  // Goes to the file by its address, since a row that can't be pressed would not prove that the
  // content itself is withheld.
  await theirs.goto(`/folder/shared/${share_token}/content/${locked.id}`);
  await expect(theirs.getByRole('alert')).toContainText('此内容需领取后查看');
  await press(theirs, '返回资料库');
  await expect(theirs.getByText('锁住的')).toBeVisible();
  // The title is still shown, but no longer as a button. After claiming, the same file is one.
  await expect(button(theirs, '锁住的')).toBeHidden();
  await press(theirs, '共同犯罪');
  await expect(theirs.getByRole('dialog')).toContainText('子文件夹需在');
  await answer(theirs, '知道了');
  await press(theirs, '第一篇');
  await expect(theirs.getByText('第一篇.md的正文')).toBeVisible();
  await press(theirs, '返回资料库');
  await press(theirs, '领取到我的云端目录');
  await answer(theirs, '去查看');
  await press(theirs, '刑法总则');
  await expect(button(theirs, '锁住的.txt')).toBeVisible();

  // The owner's page was loaded before the claim, so it has to ask again to show the count.
  await page.reload();
  await expect(page.getByText('1 次领取')).toBeVisible();
  await page.getByRole('switch', { name: '公开到学习广场' }).click();
  await expect(page.getByText('未公开，仅你自己可见')).toBeVisible();
  await theirs.goto(`/folder/shared/${share_token}`);
  await expect(theirs.getByText('分享已失效或不存在')).toBeVisible();
  // Asking again can't revive a link that its owner has ended, so no retry is offered.
  await expect(button(theirs, '重试')).toBeHidden();
});

test('quick ways in and out of folders on a slow line never mix their rows up', async ({ page, account }) => {
  const open = (title: string, parent_id?: number) =>
    account.ask<Folder>('POST /study/folders', { title, parent_id });
  const top = await open('外面');
  const slow = await open('慢的', top.id);
  const quick = await open('快的', top.id);
  await account.upload('慢的里面.pdf', { folder_id: slow.id });
  await account.upload('快的里面.pdf', { folder_id: quick.id });
  // Holds back the folder's row and its list of contents for a second. The `$` and the `&` close
  // the id: with id 12, a request for folder 123 is not delayed.
  await page.route(
    new RegExp(`/study/(folders/${slow.id}$|contents\\?folder_id=${slow.id}&)`),
    async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      // The page may have given the request up by now, and continuing it then throws; that must
      // not fail the test.
      await route.continue().catch(() => {});
    },
  );
  await page.goto(`/folder/${top.id}`);
  for (let times = 0; times < 3; times++) {
    await press(page, '慢的');
    // While pages lie on top of one another there can be several 返回 buttons; the last in the
    // document is pressed.
    await button(page, '返回').last().click();
  }
  await press(page, '快的');
  await expect(button(page, '快的里面.pdf')).toBeVisible();
  // Longer than the delay of 1000 ms, so the late answers have been let through before the last
  // two checks. Without the wait, toBeHidden would pass before they could do harm.
  await page.waitForTimeout(1200);
  await expect(page.getByRole('heading', { name: '快的' })).toBeVisible();
  await expect(page.getByText('慢的里面.pdf')).toBeHidden();
});

test('what is pressed again after its answer got lost is done once, and anew after something else', async ({
  page,
  account,
}) => {
  const { id } = await account.ask<Folder>('POST /study/folders', { title: '期末复习' });
  await page.goto(`/folder/${id}`);
  // Sends the same name and the same bytes each time, so the second call is a true repetition of
  // the first.
  async function upload() {
    const chooser = page.waitForEvent('filechooser');
    await press(page, '＋ 添加');
    await press(page, '+ 添加文件（本地）');
    await (await chooser).setFiles({ name: '讲义.txt', mimeType: '', buffer: Buffer.alloc(2048, 'x') });
  }
  // The app reports a failure although the server may have kept the file. Repeating the upload
  // must still leave 1 content and not 2.
  await loseAnswer(page, '**/contents/upload');
  await upload();
  await press(page, '知道了');
  await upload();
  await expect(button(page, '讲义.txt')).toBeVisible();
  await expect(page.getByText('1 个内容 · 0 个子文件夹')).toBeVisible();

  const isPublic = page.getByRole('switch', { name: '公开到学习广场' });
  await isPublic.click();
  await expect(isPublic).toBeChecked();
  await loseAnswer(page, '**/discover-visibility*');
  await isPublic.click();
  await press(page, '知道了');
  // Shows the server's state: the switch was turned off there, although its answer never came.
  await page.reload();
  await expect(isPublic).not.toBeChecked();
  // Turning it on and off again are new wishes, not repetitions. They are checked at the server,
  // because one mistaken for the earlier request would move the switch alone.
  for (const is_public of [true, false]) {
    await isPublic.click();
    await expect(isPublic).toBeChecked({ checked: is_public });
    expect(await account.ask(`GET /study/folders/${id}`)).toMatchObject({ is_public });
  }
});

test('what the server refuses is said, and what was typed stays', async ({ page, account }) => {
  const { id } = await account.ask<Folder>('POST /study/folders', { title: '期末复习' });
  await page.goto(`/folder/${id}`);
  const refused = { status: 500, json: { detail: '服务器忙' } };
  // Refuses a single request. The blank title is stopped in the form and doesn't use it up, so the
  // refusal meets 冲刺.
  await page.route('**/study/folders/*?**', (route) => route.fulfill(refused), { times: 1 });
  await press(page, '编辑');
  await press(page, '编辑文件夹');
  await page.getByLabel('标题').fill('  ');
  await press(page, '保存');
  await expect(page.getByRole('dialog', { name: '提示' })).toContainText('标题不能为空');
  await press(page, '知道了');
  await page.getByLabel('标题').fill('冲刺');
  await press(page, '保存');
  await expect(page.getByRole('dialog', { name: '保存失败' })).toContainText('服务器忙');
  await press(page, '知道了');
  // Changes the description behind the open form's back. Saving the title must not write the old
  // description over it.
  await account.ask(`PUT /study/folders/${id}?description=${encodeURIComponent('别处写的')}`);
  // Nothing is typed again: 冲刺 must have stayed in the field after the refusal.
  await press(page, '保存');
  await expect(page.getByRole('heading', { name: '冲刺' })).toBeVisible();
  await expect(page.getByText('别处写的')).toBeVisible();

  await press(page, '编辑');
  await press(page, '删除文件夹');
  await press(page, '永久删除');
  // Deleting for good asks twice; the second dialog is found by its name, as both have a button
  // 永久删除.
  await page.getByRole('dialog', { name: '再次确认' }).getByRole('button', { name: '永久删除' }).click();
  await expect(page.getByRole('tab', { name: '首页' })).toBeVisible();
  await page.goto(`/folder/${id}`);
  await expect(page.getByText('文件夹不存在或无权访问')).toBeVisible();
  await expect(button(page, '重试')).toBeHidden();
});

guestTest('a guest looks into a shared folder, and signs in to claim it', async ({ page, request }) => {
  const owner = await signUp(request);
  const { id } = await owner.ask<Folder>('POST /study/folders', { title: '刑法总则' });
  await owner.upload('第一篇.md', { folder_id: id });
  const shared = await owner.ask<Folder>(`POST /study/folders/${id}/discover-visibility`, {
    is_public: true,
  });
  await page.goto(`/folder/shared/${shared.share_token}`);
  await press(page, '第一篇');
  await press(page, '立即领取');
  await expect(page.getByRole('dialog')).toContainText('登录后可领取到我的云端目录');
  // Uses the plain id instead of the token. This way in is not open to guests and offers signing
  // in.
  await page.goto(`/folder/${id}`);
  await press(page, '去登录');
  await expect(button(page, '手机号登录')).toBeVisible();
});

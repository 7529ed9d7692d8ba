/*
 * Checks the file list at /files: its counts and filters, deletion, folders, sharing, the picking
 * of a source, and what a guest sees. Files and folders are mostly made through the account before
 * the page opens, so that the list has them when it first loads. Routes stand between page and
 * server where a reply has to be refused or come late. Several checks say that something is not
 * shown; those follow a wait or a visible sign that the page has caught up, because an absent
 * element passes at once.
 */
import type { Page } from '@playwright/test';
import { button, expect, guestTest, test } from './test';

type Folder = { id: number; title: string };

/**
 * Looks inside the dialog, as the page behind it can have a button of the same name, such as 删除.
 */
const answer = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

test('what was uploaded stands there with its kind and size, and a deletion lowers the counts', async ({
  page,
  account,
}) => {
  // 2048 bytes of one-byte letters, and 2048 / 1024 gives the 2.0KB expected below.
  await account.upload('讲义.pdf', { body: 'x'.repeat(2048) });
  await account.upload('作业.docx');
  await account.upload('照片.png');
  await page.goto('/files?tab=all');
  await expect(button(page, '讲义.pdf')).toContainText('PDF');
  await expect(button(page, '讲义.pdf')).toContainText('2.0KB');

  await page.getByRole('radio', { name: 'DOC 1' }).click();
  await expect(button(page, '讲义.pdf')).toBeHidden();
  // This name matches any button that contains 删除, so it works because the filter has left a
  // single row. Two rows would make the click fail.
  await page.getByRole('button', { name: '删除' }).click();
  await expect(page.getByRole('dialog')).toContainText('将「作业.docx」移入回收站？');
  await answer(page, '删除');
  // With its last file gone the DOC filter goes too, and the list must fall back to showing the
  // others instead of staying empty.
  await expect(button(page, '讲义.pdf')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'DOC 1' })).toBeHidden();
  // After a reload the rows come from a fresh load, so a row that was merely hidden in the page
  // would return here.
  await page.reload();
  await expect(button(page, '讲义.pdf')).toBeVisible();
  await expect(button(page, '作业.docx')).toBeHidden();
});

test('the way back finds the list as it was left', async ({ page, account }) => {
  await account.upload('讲义.pdf');
  await account.upload('作业.docx');
  await page.goto('/files?tab=all');
  await page.getByRole('radio', { name: /^PDF/ }).click();
  await button(page, '讲义.pdf').click();
  await expect(page.getByText('学习资料详情')).toBeVisible();
  await page.goBack();
  await expect(button(page, '讲义.pdf')).toBeVisible();
  await expect(button(page, '作业.docx')).toBeHidden();
});

test('a refused deletion says so and keeps the row', async ({ page, account }) => {
  await account.upload('讲义.pdf');
  // The query belongs to the deletion alone, so the list still loads as usual.
  await page.route('**/study/contents/*?permanent=false', (route) =>
    route.fulfill({ status: 500, json: { detail: '服务器忙' } }),
  );
  await page.goto('/files');
  const remove = page.getByRole('button', { name: '删除「讲义.pdf」' });
  // Pressing a key focuses the button first, which gives the focus a place to return to after both
  // dialogs have closed.
  await remove.press('Enter');
  await answer(page, '删除');
  await expect(page.getByRole('dialog')).toContainText('服务器忙');
  await answer(page, '知道了');
  await expect(button(page, '讲义.pdf')).toBeVisible();
  // Where the keyboard was before all the questions.
  await expect(remove).toBeFocused();
});

test('quick ways in and out of folders never mix their rows up', async ({ page, account }) => {
  const open = (title: string) => account.ask<Folder>('POST /study/folders', { title });
  const [slow, quick] = [await open('慢的'), await open('快的')];
  await account.upload('慢的里面.pdf', { folder_id: slow.id });
  await account.upload('快的里面.pdf', { folder_id: quick.id });
  await account.upload('最外面.pdf');
  let answered = 0;
  // Holds the reply for the slow folder back by 1.2 seconds, long enough to leave it and enter the
  // quick one. The page may have dropped the request by then, and continuing it can throw; that is
  // swallowed so that the count still rises.
  await page.route(`**/study/contents?folder_id=${slow.id}*`, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1200));
    await route.continue().catch(() => {});
    answered++;
  });
  await page.goto('/files?selectMode=quiz_source');
  await button(page, '慢的').click();
  // The way up can bear either name. The second locator matches part of a name and so finds 返回上级
  // as well, hence first(), as two matches would make the click fail.
  await button(page, '返回上级')
    .or(page.getByRole('button', { name: '返回' }))
    .first()
    .click();
  await button(page, '快的').click();
  await expect(button(page, '快的里面.pdf')).toBeVisible();
  // Without this the checks below would pass before the late reply had a chance to spoil the list.
  // The pause after it gives the page time to draw that reply, if it were going to.
  await expect.poll(() => answered).toBeGreaterThan(0);
  await page.waitForTimeout(300);
  await expect(page.getByRole('heading')).toHaveText('快的');
  await expect(button(page, '慢的里面.pdf')).toBeHidden();
  await button(page, '返回上级').click();
  await expect(page.getByRole('heading')).toHaveText('选择我的文件');
  await expect(button(page, '最外面.pdf')).toBeVisible();
});

test('a folder is shared only once it is public', async ({ page, account, context }) => {
  // Reading the clipboard from a page is refused without this permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { id } = await account.ask<Folder>('POST /study/folders', { title: '期末复习' });
  await page.goto(`/files?folderId=${id}`);
  await expect(page.getByRole('heading')).toHaveText('期末复习');
  const share = page.getByRole('button', { name: '分享' });
  await share.click();
  await expect(page.getByRole('dialog')).toContainText('请先在下方开启');
  await answer(page, '知道了');
  await page.getByRole('switch', { name: '公开到学习广场' }).click();
  await expect(page.getByRole('switch', { name: '公开到学习广场' })).toBeChecked();
  await share.click();
  const { share_token } = await account.ask<{ share_token: string }>(`GET /study/folders/${id}`);
  // Polled because the clipboard is written asynchronously, some time after the click.
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toContain(`翎学口令：${share_token}`);
});

test('what can’t be loaded is told, and never looks empty', async ({ page, account }) => {
  await account.upload('讲义.pdf');
  await page.route('**/learning/courses*', (route) =>
    route.fulfill({ status: 500, json: { detail: '服务器忙' } }),
  );
  await page.goto('/files?kind=course');
  await expect(page.getByRole('alert')).toContainText('服务器忙');
  // Here the failed courses and the loaded files stand side by side: one refused request must not
  // take the other's rows away.
  await page.getByRole('tab', { name: '全部' }).click();
  await expect(page.getByRole('alert')).toContainText('课程加载失败');
  await expect(button(page, '讲义.pdf')).toBeVisible();
  await page.goto('/files?folderId=99999999');
  await expect(page.getByRole('alert')).toContainText('文件夹不存在或无权访问');
  await expect(page.getByRole('switch')).toBeHidden();
});

test('a picked source goes back to the AI-create tab', async ({ page, account }) => {
  const { id: folder_id } = await account.ask<Folder>('POST /study/folders', { title: '期末复习' });
  await account.upload('讲义.md', { folder_id });
  await account.upload('录音.mp3', { folder_id });
  await page.goto('/files?tab=all&selectMode=course_source');
  await button(page, '期末复习').click();
  await expect(button(page, '讲义.md')).toBeVisible();
  // Going back must keep the picking mode, which the heading tells; a plain list would not offer
  // the file as a source.
  await page.goBack();
  await expect(page.getByRole('heading')).toHaveText('选择我的文件');
  await button(page, '期末复习').click();
  // A sound is no source for a course, so it is left out of the same folder that shows the text
  // file.
  await expect(button(page, '录音.mp3')).toBeHidden();
  await button(page, '讲义.md').click();
  await expect(page.getByRole('dialog')).toContainText('AI 伴学课正在后台生成中，完成后会通知你');
  // A reload begins no second one.
  await expect(page).toHaveURL(/ai-create$/);
});

test('the guide is offered once', async ({ page }) => {
  // Runs before the page's own scripts at each load, the reload included. The mark in
  // sessionStorage outlives the reload, so the pending id is put there once; otherwise the second
  // load would find it again and the test would prove nothing.
  await page.addInitScript(() => {
    if (sessionStorage.guide) return;
    sessionStorage.guide = 'offered';
    localStorage.pending_onboarding_guide_course_id = '7';
  });
  await page.goto('/files');
  await expect(page.getByRole('dialog')).toContainText('Quorvel 快速上手指南');
  await answer(page, '稍后再看');
  await page.reload();
  await expect(page.getByRole('tab', { name: '资料' })).toBeVisible();
  // A dialog that is about to open is hidden too, so it gets some time to appear.
  await page.waitForTimeout(300);
  await expect(page.getByRole('dialog')).toBeHidden();
});

guestTest('a guest is asked to sign in wherever that is needed', async ({ page }) => {
  for (const path of [
    '/text-content?contentId=1',
    '/pdf/pdf-page-preview?sourceId=1',
    '/baidu-netdisk/oauth',
    '/files',
  ]) {
    await page.goto(path);
    await expect(button(page, '去登录')).toBeVisible();
    await expect(button(page, '重试')).toBeHidden();
  }
  // Goes on from /files, the last address of the loop.
  await button(page, '去登录').click();
  await expect(button(page, '手机号登录')).toBeVisible();
  await page.goto('/preview');
  await button(page, '去登录').click();
  await expect(button(page, '手机号登录')).toBeVisible();
});

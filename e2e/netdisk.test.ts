/*
 * Checks the page that connects Baidu Netdisk, walks through its folders and imports files. Most
 * of it begins with authorise, which answers the consent page inside its frame; what follows works
 * on the folders then listed. Timing is the main subject: replies are held back, clicks come in
 * quick succession, and the way back is taken while a request is under way. In those tests the
 * late event is awaited first, and then the page is checked for what must not have changed.
 */
import type { Page } from '@playwright/test';
import { button, expect, settled, test } from './test';

const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).click();

/**
 * Waits for the opening to settle before reaching into the frame. The choice is either refusal or
 * consent, and after a refusal the same steps can be gone through again.
 */
async function authorise(page: Page, choice: string) {
  await button(page, '连接百度网盘').click();
  await settled(page);
  await page.frameLocator('iframe').getByRole('button', { name: choice }).click();
}

// The wish for flashcards comes with the address, and must outlast a refusal, a second try and the
// import.
test('who connects the netdisk for flashcards comes back to flashcards', async ({ page }) => {
  await page.goto('/baidu-netdisk?target_tab=flashcard');
  await authorise(page, '拒绝');
  await expect(page.getByRole('dialog')).toContainText('你拒绝了授权');
  await answer(page, '好');
  await authorise(page, '同意授权');
  await button(page, '学习计划.txt').click();
  await expect(page.getByRole('dialog')).toContainText('「学习计划.txt」已添加到我的文件');
  await answer(page, '生成闪卡');
  await expect(page.getByRole('dialog', { name: '生成记忆卡' })).toBeVisible();
});

test('a folder goes into the library, but for what can’t', async ({ page, account }) => {
  await page.goto('/baidu-netdisk');
  await authorise(page, '同意授权');
  await button(page, '公开课素材').click();
  await expect(button(page, '课件模板.zip')).toBeDisabled();
  await button(page, '导入此目录（最多 20 个）').click();
  // Two and four make the six that were looked at. Three reasons are spelt out, parted by ；, and
  // the rest is cut short by ….
  await expect(page.getByRole('dialog')).toContainText(/成功 2 个，跳过 4 个（.*；.*；.*…）/);
  const contents = await account.ask<{ title: string }[]>('GET /study/contents?root_only=true');
  // Two imports and three titles: one was in the library already. The order is part of the
  // comparison.
  expect(contents.map(({ title }) => title)).toEqual([
    '课程大纲',
    '板书：导数的几何意义',
    '怎样复习才记得牢',
  ]);
});

test('a second press on a folder imports nothing in it, and the browser’s way back leads up', async ({
  page,
}) => {
  await page.goto('/baidu-netdisk');
  await authorise(page, '同意授权');
  const imports: string[] = [];
  page.on('request', (request) => request.url().includes('/import-') && imports.push(request.url()));
  await expect(button(page, '公开课素材')).toBeVisible();
  await page.waitForTimeout(500);
  // The place is measured once and clicked blindly. A click by name would wait for the folder's
  // button, and so never hit the file that takes its place when the folder opens.
  const { x, y } = (await button(page, '公开课素材').boundingBox()) ?? { x: 0, y: 0 };
  await page.mouse.click(x + 60, y + 20);
  // Three more clicks, 60 milliseconds apart, fall while the folder opens or just after it has.
  for (const wait of [60, 60, 60]) {
    await page.waitForTimeout(wait);
    await page.mouse.click(x + 60, y + 20);
  }
  await expect(button(page, '课程大纲.md')).toBeVisible();
  expect(imports).toEqual([]);
  await page.goBack();
  await expect(button(page, '考研资料')).toBeVisible();
});

test('an authorisation that ends after its page was left closes nothing else', async ({ page }) => {
  // Puts another page beneath this one. If the late authorisation went back a second time, it
  // would end up here and the folders would be gone.
  await page.goto('/preview');
  await page.goto('/baidu-netdisk');
  // The second's delay leaves room to go back while the code is still being exchanged.
  await page.route('**/exchange-code', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  // Both waits are set up before the press, so that neither the request nor its reply can slip by.
  const asked = page.waitForRequest('**/exchange-code');
  const exchanged = page.waitForResponse('**/exchange-code');
  await authorise(page, '同意授权');
  await asked;
  await page.goBack();
  await exchanged;
  await expect(button(page, '考研资料')).toBeVisible();
});

test('quick ways through the folders never mix their files', async ({ page }) => {
  await page.goto('/baidu-netdisk');
  await authorise(page, '同意授权');
  let answered = 0;
  // The & after the encoded path limits this to the folder itself; a folder inside it would go on
  // with %2F.
  await page.route(`**/baidu/list?dir=${encodeURIComponent('/考研资料')}&*`, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1200));
    await route.continue().catch(() => {});
    answered++;
  });
  await button(page, '考研资料').click();
  await button(page, '根目录').click();
  await button(page, '公开课素材').click();
  // Waits for the slow list to be let through, as the checks below would otherwise pass before it
  // could mix in.
  await expect.poll(() => answered).toBeGreaterThan(0);
  await page.waitForTimeout(300);
  await expect(button(page, '课程大纲.md')).toBeVisible();
  await expect(button(page, '复习进度表.xlsx')).toBeHidden();
});

test('a lost connection can be tried again, and one that ran out be renewed', async ({ page }) => {
  // Fails once only, so 重试 reaches the server without the route being removed.
  await page.route('**/baidu/status', (route) => route.abort(), { times: 1 });
  await page.goto('/baidu-netdisk');
  await expect(page.getByRole('alert')).toContainText('网络请求失败');
  await button(page, '重试').click();
  await authorise(page, '同意授权');
  await expect(button(page, '考研资料')).toBeVisible();

  await page.route('**/baidu/list?*', (route) =>
    route.fulfill({ status: 409, json: { detail: '百度网盘授权已过期，请重新授权' } }),
  );
  // Takes the server's real reply and changes one field, so the rest of the status stays as the
  // page expects it. The lists are refused from here on as well.
  await page.route('**/baidu/status', async (route) => {
    const reply = await route.fetch();
    return route.fulfill({ json: { ...(await reply.json()), needs_reauth: true } });
  });
  await button(page, '考研资料').click();
  await expect(button(page, '重新授权')).toBeVisible();
});

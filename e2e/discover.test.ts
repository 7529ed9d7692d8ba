import { button, expect, settled, test } from './test';

test('what is public is found by kind, subject and word, and opens', async ({ page }) => {
  await page.goto('/explore');
  await page.getByRole('tab', { name: '法律' }).click();
  await page.getByRole('radio', { name: '刑法' }).click();
  await expect(button(page, '题库')).toBeHidden();
  await page.getByRole('button', { name: /^记忆卡，刑法总则必背条文/ }).click();
  const deck = page.frameLocator('iframe');
  await settled(page);
  await deck.getByText('预备犯怎么处罚？').click();
  await expect(deck.getByText('可以比照既遂犯从轻、减轻或者免除处罚')).toBeVisible();
  await page.goBack();
  await page.getByRole('radio', { name: '题库', exact: true }).click();
  await page.getByRole('tab', { name: '计算机' }).click();
  await button(page, '去练习').click();
  await expect(page.getByRole('heading', { name: '软件设计师 · 考点精练' }).first()).toBeVisible();
});

test('of two quick words only the second one’s hits show', async ({ page }) => {
  await page.goto('/explore/market-search?type=practice');
  await page.route('**/question-banks?*keyword=%E6%B3%95*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await route.continue();
  });
  const asked = page.waitForRequest(/keyword=%E6%B3%95/);
  await page.getByLabel('搜索').fill('法');
  await asked;
  await page.getByLabel('搜索').fill('力学');
  await expect(button(page, '题库，高中物理 · 力学基础')).toBeVisible();
  await page.waitForTimeout(1500);
  await expect(page.getByText('民法典入门')).toBeHidden();
  await expect(button(page, '题库，高中物理 · 力学基础')).toBeVisible();
});

test('another kind that doesn’t come leaves none of the last one standing', async ({ page }) => {
  await page.goto('/explore');
  await page.getByRole('radio', { name: '题库', exact: true }).click();
  await expect(button(page, '去练习').first()).toBeVisible();
  await page.route('**/learning/discover/feed*', (route) => route.abort());
  await page.getByRole('radio', { name: '课程' }).click();
  await expect(page.getByRole('alert')).toContainText('内容加载失败');
  await expect(button(page, '去练习')).toBeHidden();
  await page.unroute('**/learning/discover/feed*');
  await button(page, '重试').click();
  await expect(page.getByRole('button', { name: /^课程，/ }).first()).toBeVisible();
});

test('the code that a friend has sent opens their folder', async ({ page, account }) => {
  const { items } = await account.ask<{ items: { title: string; share_token: string }[] }>(
    'GET /learning/discover/feed?kind=folder',
  );
  const [folder] = items;
  await page.goto('/explore/market-search');
  await page
    .getByLabel('搜索')
    .fill(`分享文件夹「${folder?.title}」 翎学口令：${folder?.share_token} 朋友可在 App 内打开`);
  await button(page, '打开朋友分享的文件夹').click();
  await expect(button(page, '领取到我的云端目录')).toBeVisible();
  await expect(page.getByText(folder?.title ?? '').first()).toBeVisible();
});

import { beSignedIn, button, expect, signUp, test } from './test';

test('what a learner wishes for stands on the board, where others support and discuss it', async ({
  page,
  browser,
  request,
}) => {
  const title = `消防工程师题库 ${Date.now()}`;
  await page.goto('/explore?tab=plaza');
  await page.getByRole('radio', { name: '题库' }).click();
  await button(page, '提需求').click();
  await page.getByLabel('需求标题').fill(title);
  await button(page, '提交需求').click();
  await button(page, '知道了').click();
  await button(page, title).click();
  await expect(page.getByText('找题库', { exact: true }).last()).toBeVisible();

  const other = await browser.newPage();
  await beSignedIn(other, await signUp(request));
  await other.goto(page.url());
  await button(other, '0 支持').click();
  await expect(button(other, '已支持 · 1 支持')).toBeVisible();
  await other.getByLabel('写一条讨论').fill('同求');
  await other.reload();
  await button(other, '发送').click();
  await expect(button(other, '删除评论')).toBeVisible();

  await page.reload();
  await expect(page.getByText('同求')).toBeVisible();
  await expect(button(page, '1 支持')).toBeVisible();
  await expect(button(page, '删除评论')).toBeHidden();
});

test('a vote shows in a list that was opened before it was answered', async ({ page, account }) => {
  const title = `行测题库 ${Date.now()}`;
  await account.ask('POST /plugins/platform-requests', { title, category: 'discover_bank', is_public: true });
  const vote = button(page, title).locator('..').getByRole('button', { name: /支持$/ });
  await page.goto('/explore?tab=plaza');
  await page.getByRole('radio', { name: '新', exact: true }).click();
  await expect(vote).toHaveText('0 支持');
  await page.route('**/vote', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  const answered = page.waitForResponse('**/vote');
  await vote.click();
  await page.getByRole('radio', { name: '题库' }).click();
  await answered;
  await expect(vote).toHaveText('1 支持');
});

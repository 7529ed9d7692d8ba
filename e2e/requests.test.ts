import { beSignedIn, button, expect, operate, signUp, test } from './test';

test('what a learner wishes for is looked at, and then stands where others support and discuss it', async ({
  page,
  browser,
  request,
}) => {
  const wish = `消防工程师题库 ${Date.now()}`;
  await page.goto('/explore?tab=plaza');
  await page.getByRole('radio', { name: '题库' }).click();
  await button(page, '提需求').click();
  await expect(page.getByText('找题库 · 提需求')).toBeVisible();
  await page.getByLabel('需求描述', { exact: true }).fill(wish);
  await page.reload();
  await expect(page.getByLabel('需求描述', { exact: true })).toHaveValue(wish);
  await button(page, '提交需求').click();
  await expect(page.getByText('已提交，审核中')).toBeVisible();
  await button(page, '好的').click();
  await expect(page.getByText('审核中', { exact: true })).toBeVisible();

  const waiting =
    operate('list')
      .split('\n')
      .find((line) => line.includes(wish)) ?? '';
  operate('approve', waiting.split(' ')[1] ?? '');
  await page.goto('/my/notifications');
  await page.getByText('需求已通过审核').click();
  await expect(page.getByText('找题库', { exact: true }).last()).toBeVisible();

  const other = await browser.newPage();
  await beSignedIn(other, await signUp(request));
  await other.goto('/explore?tab=plaza');
  await other.getByRole('radio', { name: '新', exact: true }).click();
  await other.getByText(wish, { exact: true }).click();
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
  const wish = { title, category: 'discover_bank', is_public: true };
  operate(
    'approve',
    (await account.ask<{ request_id: number }>('POST /plugins/platform-requests', wish)).request_id,
  );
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

test('what a learner writes to the makers is kept until it is sent, and their answer leads back to it', async ({
  page,
  account,
}) => {
  const text = '背题模式翻页时会跳回第一题';
  await page.goto('/my/study-help-feedback?source=question_practice&draft=题库练习');
  await page.getByLabel('问题描述').fill(text);
  await page.getByRole('tab', { name: '使用帮助' }).click();
  await page.getByRole('tab', { name: '问题反馈' }).click();
  await button(page, '打开完整反馈页（AI 助手、历史记录）').click();
  await expect(page.getByText('反馈与需求')).toBeVisible();
  await expect(page.getByLabel('问题描述').last()).toHaveValue(text);

  await page.getByRole('tab', { name: 'AI需求助手' }).click();
  await page.getByLabel('问题', { exact: true }).last().fill('翻页以后还在同一题吗？');
  await button(page, '发送').last().click();
  await button(page, '把上述对话一键填入反馈').click();
  await expect(page.getByText('已填入')).toBeVisible();
  await button(page, '知道了').click();
  await expect(page.getByLabel('问题描述').last()).toHaveValue(
    new RegExp(`^${text}\n\n【需求预检对话整理】\n助手：`),
  );
  await page.getByLabel('问题描述').last().fill(text);
  await button(page, '提交反馈').last().click();
  await button(page, '好的').click();
  await expect(page.getByText('处理中')).toBeVisible();
  await button(page, '返回').last().click();
  await expect(page.getByLabel('问题描述')).toHaveValue('');

  const { items } = await account.ask<{ items: { id: number }[] }>('GET /feedback/list');
  operate('answer', items[0]?.id ?? 0, '下个版本修复');
  await page.goto('/my/notifications');
  await page.getByText('你的反馈有了官方回复').click();
  await expect(page.getByText('下个版本修复').last()).toBeVisible();
  await expect(page.getByText('来源：question_practice')).toBeVisible();
});

import { button, expect, test } from './test';

test('two quick presses take out one mini-app, which can be added again', async ({ page }) => {
  await page.goto('/tools/tools-store');
  const removals = button(page, '移除');
  await expect(removals.first()).toBeVisible();
  const all = await removals.count();
  const { x = 0, y = 0 } = (await removals.first().boundingBox()) ?? {};
  // Rows that have only just come take no press yet.
  await page.waitForTimeout(500);
  await page.mouse.click(x + 20, y + 15);
  await page.waitForTimeout(180);
  await page.mouse.click(x + 20, y + 15);
  await expect(removals).toHaveCount(all - 1);
  await button(page, '去发现页应用市场').click();
  const adding = button(page, '学习日历').locator('..').getByRole('button', { name: '添加' });
  await adding.click();
  await expect(adding).toBeHidden();
  await button(page, '管理我的应用').click();
  await expect(removals).toHaveCount(all);
});

test('a learner whose mini-apps don’t come isn’t told that there are none', async ({ page }) => {
  await page.route('**/apps/installed', (route) => route.abort());
  await page.goto('/explore?tab=tool');
  await expect(button(page, '重试')).toBeVisible();
  await expect(page.getByText('还没有添加应用')).toBeHidden();
  await page.unroute('**/apps/installed');
  await button(page, '重试').click();
  await expect(button(page, '管理我的应用')).toBeVisible();
});

import type { Route } from '@playwright/test';
import { button, expect, settled, test } from './test';

test('an entry stands in month and day, can be changed by holding it, and goes', async ({ page }) => {
  await page.goto('/calendar');
  await button(page, '新增').click();
  await page.getByRole('textbox', { name: '任务名称' }).fill('早读');
  await page.getByRole('textbox', { name: '日期' }).fill('2026-02-31');
  await button(page, '保存').click();
  await expect(page.getByRole('dialog', { name: '日期格式错误' })).toBeVisible();
  await button(page, '知道了').click();
  const today = new Date().toLocaleDateString('sv');
  await page.getByRole('textbox', { name: '日期' }).fill(today);
  await page.getByRole('textbox', { name: '时间', exact: true }).fill('07:30');
  await button(page, '保存').click();
  await expect(page.getByText('共 1 项安排')).toBeVisible();
  const day = new Date().toLocaleDateString('zh-CN', { month: 'long', day: 'numeric' });
  await expect(button(page, `${day}，1 项安排`)).toHaveAttribute('aria-pressed', 'true');

  await button(page, '修改「早读」').press('Enter');
  await expect(page.getByRole('textbox', { name: '任务名称' })).toHaveValue('早读');
  await page.goBack();
  await settled(page);
  const box = (await button(page, '早读').boundingBox()) ?? { x: 0, y: 0 };
  await page.mouse.move(box.x + 40, box.y + 20);
  await page.mouse.down();
  await page.waitForTimeout(800);
  await page.mouse.up();
  await button(page, '删除任务').click();
  await page.getByRole('dialog', { name: '删除任务' }).getByRole('button', { name: '删除' }).click();
  await expect(page.getByText('共 0 项安排')).toBeVisible();
});

test('an entry that is saved again after a reload stands there once', async ({ page, account }) => {
  await page.goto('/calendar');
  await button(page, '新增').click();
  await page.getByRole('textbox', { name: '任务名称' }).fill('晚自习');
  let isWritten = false;
  const keepAnswer = async (route: Route) => {
    await route.fetch();
    isWritten = true;
  };
  await page.route('**/schedules/schedules?*', keepAnswer, { times: 1 });
  await button(page, '保存').click();
  await expect.poll(() => isWritten).toBe(true);
  await page.reload();
  await button(page, '保存').click();
  await expect(page.getByText('共 1 项安排')).toBeVisible();
  expect(await account.ask<unknown[]>('GET /schedules/schedules')).toHaveLength(1);
});

test('a page left open over midnight tells what has become late', async ({ page, account }) => {
  const scheduled_date = new Date().toLocaleDateString('sv');
  await account.ask('POST /schedules/schedules', { title: '早读', scheduled_date });
  await page.clock.install();
  await page.goto(`/calendar?date=${scheduled_date}`);
  await expect(page.getByText('已逾期 0')).toBeVisible();
  // As the server answers tomorrow.
  await page.route('**/schedules/month?*', async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace('"scheduled"', '"overdue"');
    await route.fulfill({ response, body });
  });
  await page.clock.fastForward('24:00:00');
  await expect(page.getByText('已逾期 1')).toBeVisible();
});

test('who opened the calendar yesterday plans for today, and not for the day before', async ({ page }) => {
  await page.clock.install();
  await page.goto('/calendar');
  const dayIn = (hours: number) =>
    new Date(Date.now() + hours * 3600_000).toLocaleDateString('zh-CN', { month: 'long', day: 'numeric' });
  await expect(page.getByText(`${dayIn(0)} 星期`)).toBeVisible();
  await page.clock.fastForward('24:00:00');
  await expect(page.getByText(`${dayIn(24)} 星期`)).toBeVisible();
});

test('notes on an entry replace none from elsewhere without a question', async ({ page, account }) => {
  const today = new Date().toLocaleDateString('sv');
  const [course] = await account.ask<{ id: number }[]>('GET /learning/courses');
  const entry = { title: '早读', scheduled_date: today, course_id: course?.id };
  const { id } = await account.ask<{ id: number }>('POST /schedules/schedules', entry);
  const notes = page.getByRole('textbox', { name: '备注' });
  const question = page.getByRole('dialog', { name: '内容在别处改过' });
  await page.goto(`/schedule-editor?date=${today}&scheduleId=${id}`);
  await notes.fill('这边写的');
  await account.ask(`PUT /schedules/schedules/${id}`, { description: '那边写的' });
  await button(page, '保存').click();
  await question.getByRole('button', { name: '先不保存' }).click();
  await expect(notes).toHaveValue('这边写的');
  await button(page, '保存').click();
  await question.getByRole('button', { name: '覆盖' }).click();
  await expect(page.getByText('共 1 项安排')).toBeVisible();
});

test('a plan is written, put into the calendar, and deleted with its entries', async ({ page, account }) => {
  await page.goto('/study-plan-board/create');
  await page.getByRole('textbox', { name: '计划名称' }).fill('电路');
  await page.getByRole('radio', { name: '2 周', exact: true }).click();
  await button(page, '创建计划草稿').click();
  await button(page, '安排到日历').click({ timeout: 20_000 });
  await button(page, '确认安排').click();
  await expect(page.getByRole('dialog', { name: '已写入日历' })).toBeVisible();
  await button(page, '知道了').click();
  expect(await account.ask<unknown[]>('GET /schedules/schedules')).not.toEqual([]);
  await page.goto('/study-plan-board');
  await button(page, '删除「电路」').click();
  await page.getByRole('dialog', { name: '删除计划' }).getByRole('button', { name: '删除' }).click();
  await expect(page.getByText('暂时还没有学习计划')).toBeVisible();
  expect(await account.ask<unknown[]>('GET /schedules/schedules')).toEqual([]);
});

import type { Course } from '@/lib/api/courses';
import { button, expect, test } from './test';

const MARKET = '**/learning/courses?*include_public=true*';

test('what is joined moves from the market to one’s own courses, and many leave room for a few picks', async ({
  page,
  account,
}) => {
  await page.goto('/course-center');
  await expect(button(page, '继续学习')).toContainText('Quorvel 快速上手指南');
  await button(page, '每周一条民法典').click();
  await page.getByRole('button', { name: '加入学习' }).click();
  await expect(page.getByRole('button', { name: '退出学习' })).toBeVisible();
  await page.goBack();
  await expect(button(page, '每周一条民法典')).toContainText('0/31');

  await page.getByRole('radio', { name: '法考 1' }).click();
  await expect(button(page, '继续学习')).toContainText('每周一条民法典');
  await expect(button(page, 'Quorvel 快速上手指南')).toBeHidden();

  const market = await account.ask<Course[]>('GET /learning/courses?include_public=true');
  for (const { id } of market) await account.ask(`POST /learning/courses/${id}/fork`);
  await page.reload();
  await expect(page.getByRole('heading', { name: '为你推荐' })).toBeVisible();
  await button(page, '去发现页浏览更多课程').click();
  await expect(page).toHaveURL(/explore\?tab=content/);
});

test('a market that can’t be loaded says so, and goes on where all was left out', async ({ page }) => {
  await page.route(MARKET, (route) => route.abort());
  await page.goto('/course-center');
  const failure = page.getByText('课程列表加载失败，请检查网络后重试');
  await expect(failure).toBeVisible();
  await expect(button(page, '继续学习')).toBeVisible();

  const decks = Array.from({ length: 20 }, (_, id) => ({
    id: 900 + id,
    title: '卡组',
    course_type: 'vocabulary',
  }));
  await page.unroute(MARKET);
  await page.route(MARKET, (route) => {
    const isFirst = new URL(route.request().url()).searchParams.get('offset') === '0';
    return route.fulfill({
      json: isFirst ? decks : [{ id: 990, title: 'https://www.bilibili.com/video/BV1xx411c7mD' }],
    });
  });
  await button(page, '重试').click();
  await button(page, '加载更多').click();
  await expect(button(page, 'BV1xx411c7mD')).toContainText('B站视频');
  await expect(button(page, '加载更多')).toBeHidden();
});

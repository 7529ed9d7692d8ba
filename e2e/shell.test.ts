import { expect, test } from './test';

test('a new release note shows once over any screen, and never returns', async ({ page, account }) => {
  type Latest = { latest: { title: string }; unread_count: number };
  const latest = () => account.ask<Latest>('GET /changelog/latest');
  const lastSeen = () => page.evaluate(() => localStorage['changelog.last_modal_seen_id']);
  const note = page.getByRole('dialog', { name: (await latest()).latest.title });

  // The very first start only remembers what there is.
  await page.goto('/my');
  await expect.poll(lastSeen).toBeTruthy();
  await expect(note).toBeHidden();

  await page.evaluate(() => {
    localStorage['changelog.last_modal_seen_id'] = '1';
  });
  await page.reload();
  await note.getByRole('button', { name: '知道了' }).click();
  await expect(note).toBeHidden();
  await expect.poll(async () => (await latest()).unread_count).toBe(0);

  await page.reload();
  await expect(page.getByRole('tab', { name: '我的' })).toBeVisible();
  await page.waitForLoadState('networkidle');
  await expect(note).toBeHidden();
});

test('usage events wait while the server refuses, and then arrive together', async ({ page }) => {
  const refused: string[][] = [];
  const arrived: string[][] = [];
  let refusing = true;
  await page.route('**/tracking/events', (route) => {
    const { events } = route.request().postDataJSON();
    const paths = events.map((event: { event_name: string; page_path: string }) =>
      event.event_name === 'page_view' ? event.page_path : event.event_name,
    );
    (refusing ? refused : arrived).push(paths);
    return refusing ? route.fulfill({ status: 503 }) : route.continue();
  });
  await page.clock.install();
  await page.goto('/my');
  await expect(page.getByRole('button', { name: '退出登录' })).toBeVisible();
  await page.clock.fastForward('00:15');
  await expect.poll(() => refused).toEqual([['/my']]);
  await page.getByRole('tab', { name: '首页' }).click();
  refusing = false;
  await page.clock.fastForward('00:15');
  await expect.poll(() => arrived).toEqual([['/my', 'page_leave', '/preview']]);
});

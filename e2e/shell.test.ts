import type { TrackingEvent } from '@/lib/tracking/core';
import { button, expect, test } from './test';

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
    const paths = events.map(({ event_name, page_path, properties }: TrackingEvent) =>
      [event_name === 'page_view' ? page_path : event_name, ...Object.entries(properties ?? {})].join(' '),
    );
    (refusing ? refused : arrived).push(paths);
    return refusing ? route.fulfill({ status: 503 }) : route.continue();
  });
  // The tip for newcomers would lie over the tabs.
  await page.addInitScript(() => {
    localStorage['home.onboardingTour.v1'] = '1';
  });
  await page.clock.install();
  await page.goto('/my');
  await expect(page.getByRole('button', { name: '退出登录' })).toBeVisible();
  await page.clock.fastForward('00:15');
  await expect.poll(() => refused).toEqual([['/my']]);
  await page.getByRole('tab', { name: '首页' }).click();
  await expect(page.getByText('常用功能')).toBeVisible();
  refusing = false;
  await page.clock.fastForward('00:15');
  await expect.poll(() => arrived).toEqual([['/my', 'page_leave', '/(tabs)/preview tab,home', '/preview']]);
  await page.getByRole('tab', { name: '我的' }).click();
  await expect(page.getByRole('button', { name: '退出登录' })).toBeVisible();
  await page.clock.fastForward('00:15');
  await expect.poll(() => arrived[1]).toEqual(['page_leave guest,false', 'page_leave', '/my']);
});

test('a refused report keeps everything filled in, and goes out with its reason', async ({
  page,
  account,
}) => {
  const { items } = await account.ask<{ items: { id: number }[] }>('GET /question-banks');
  await page.goto(`/question-bank/practice?id=${items[0]?.id}`);
  await page.getByRole('button', { name: '帮助与反馈' }).click();
  await page.getByRole('button', { name: '举报此题' }).click();
  const sheet = page.getByRole('dialog', { name: '举报内容' });
  await sheet.getByRole('radio', { name: '内容不准确 / 有错误' }).click();
  await sheet.getByLabel('补充说明').fill('答案应为 B');

  await page.route('**/feedback/submit', (route) => route.abort(), { times: 1 });
  await sheet.getByRole('button', { name: '提交举报' }).click();
  await expect(page.getByText('网络请求失败')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  const report = page.waitForRequest('**/feedback/submit');
  await sheet.getByRole('button', { name: '提交举报' }).click();
  await expect(page.getByText('举报已提交')).toBeVisible();
  await expect(sheet).toBeHidden();

  const content = '【内容不准确 / 有错误】答案应为 B';
  expect((await report).postDataJSON()).toMatchObject({ content, target_type: 'quiz_question' });
  expect(await account.ask('GET /feedback/list')).toMatchObject({ total: 1, items: [{ content }] });
});

test('a second press neither closes a sheet that has just come nor goes through one that leaves', async ({
  page,
  account,
}) => {
  type Content = { id: number; content_format: string };
  const contents = await account.ask<Content[]>('GET /study/contents');
  const document = contents.find(({ content_format }) => content_format === 'pdf');
  await page.goto(`/pdf/pdf-preview?sourceId=${document?.id}`);
  const sheet = page.getByRole('dialog', { name: '记忆卡' });
  await button(page, '记忆卡').press('Enter');
  await expect(sheet).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(sheet).toBeVisible();

  // Beneath the veil lies the page's own way back.
  await page.mouse.click(20, 25, { clickCount: 2, delay: 60 });
  await expect(sheet).toBeHidden();
  await expect(button(page, '记忆卡')).toBeFocused();
  await expect(page).toHaveURL(/pdf-preview/);
});

test('a keyboard finds nothing of the tabs behind the open one', async ({ page }) => {
  await page.goto('/explore');
  const search = page.getByRole('button', { name: /^搜索课程/, includeHidden: true });
  await search.focus();
  await expect(search).toBeFocused();
  await page.getByRole('tab', { name: '我的' }).click();
  await expect(button(page, '退出登录')).toBeVisible();
  await search.focus();
  await expect(search).not.toBeFocused();
});

/** Names what can be pressed, but not 20 px beside its middle. */
function narrowControls() {
  const narrow: string[] = [];
  for (const control of document.querySelectorAll(
    'input, [role=button], [role=tab], [role=radio], [role=checkbox]',
  )) {
    const { x, y, width, height } = control.getBoundingClientRect();
    const isHit = (right: number, down: number) => {
      const [atX, atY] = [x + width / 2 + right, y + height / 2 + down];
      const hit = document.elementFromPoint(atX, atY);
      const isOutside = atX < 0 || atY < 0 || atX >= innerWidth || atY >= innerHeight;
      return isOutside || control.contains(hit) || Boolean(hit?.closest('label')?.contains(control));
    };
    const isShown = width > 0 && y + height / 2 < innerHeight && isHit(0, 0);
    const hasRoom = isHit(0, -20) && isHit(0, 20) && isHit(-20, 0) && isHit(20, 0);
    if (isShown && !hasRoom) narrow.push(control.ariaLabel ?? control.textContent ?? '');
  }
  return narrow;
}

test('a finger finds whatever can be pressed', async ({ page, account }) => {
  const [document] = await account.ask<{ id: number }[]>('GET /study/contents');
  const [folder] = await account.ask<{ id: number }[]>('GET /study/folders');
  const { items } = await account.ask<{ items: { id: number }[] }>('GET /question-banks');
  const [, course] = await account.ask<{ id: number }[]>('GET /learning/courses');
  await account.ask(`POST /learning/courses/${course?.id}/fork`);
  const screens = [
    '/my',
    '/files',
    `/files?folderId=${folder?.id}`,
    `/folder/${folder?.id}`,
    `/pdf/pdf-preview?sourceId=${document?.id}`,
    `/question-bank/practice?id=${items[0]?.id}`,
    `/course/${course?.id}`,
  ];
  for (const path of screens) {
    await page.goto(path);
    await page.waitForLoadState('networkidle');
    expect.soft(await page.evaluate(narrowControls), path).toEqual([]);
  }
});

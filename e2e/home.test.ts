/*
 * Checks what the home page shows: the last known contents when loading fails, a mark on a course
 * that has grown, and suggestions for guests. The feed is steered by intercepting its requests,
 * and flags are put into local storage before the page's scripts run. One test needs no page and
 * reads the scripts that the start page names.
 */
import { beSignedIn, button, expect, guestTest, signUp, test } from './test';

test('home begins with what was at hand last, also without a connection', async ({ page, account }) => {
  await page.addInitScript(() => {
    localStorage['home.onboardingTour.v1'] = '1';
  });
  await page.goto('/preview');
  await expect(button(page, 'Quorvel 快速上手指南')).toBeVisible();
  // Uploaded after the first visit, so the contents kept from then can't include it. It can show
  // up only once loading works again.
  await account.upload('讲义.pdf');
  const home = /learning\/home\/feed|apps\/installed/;
  await page.route(home, (route) => route.abort());
  await page.reload();
  // As it was seen last.
  await expect(button(page, 'Quorvel 快速上手指南')).toBeVisible();
  await expect(page.getByRole('alert')).toContainText('首页数据加载失败');
  await page.unroute(home);
  await button(page, '重试').click();
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(button(page, '课程中心')).toBeVisible();
  await page.getByRole('radio', { name: /^资料/ }).click();
  await expect(button(page, 'Quorvel 快速上手指南')).toBeHidden();
  await button(page, '讲义.pdf').click();
  await expect(page.getByRole('heading', { name: '讲义' })).toBeVisible();
});

test('a browser holds the first scripts in one byte a character', async ({ request }) => {
  const start = await (await request.get('/')).text();
  const scripts = [...start.matchAll(/ src="([^"]+\.js)"/g)].map(([, path = '']) => path);
  // Without this, a start page in which no script is found would pass, as the loop would have
  // nothing to check.
  expect(scripts).not.toEqual([]);
  for (const path of scripts) {
    const script = await (await request.get(path)).text();
    // JavaScript engines can keep a text in one byte per character only up to U+00FF; a single
    // character beyond makes the whole script take two. Up to 40 characters before each find are
    // matched too, so a failure shows the place.
    expect(script.match(/.{0,40}[\u0100-\uffff]+/g) ?? []).toEqual([]);
  }
});

test('what a course got since it was last opened from home is marked', async ({ page, account }) => {
  await page.addInitScript(() => {
    localStorage['home.onboardingTour.v1'] = '1';
  });
  let made = 2;
  await page.route('**/learning/home/feed*', async (route) => {
    const answer = await route.fetch();
    const feed = await answer.json();
    // Reads `made` when the request comes, so setting it to 3 changes the next feed without a new
    // route.
    for (const { kind, data } of feed.items) if (kind === 'course') data.generated_content_count = made;
    await route.fulfill({ json: feed });
  });
  await page.goto('/preview');
  const guide = button(page, 'Quorvel 快速上手指南');
  await expect(guide).not.toContainText('新');
  made = 3;
  await page.reload();
  await expect(guide).toContainText('新');
  await guide.click();
  // Waits until the course is really open; going back sooner might not count as having opened it.
  await page.getByRole('heading', { name: 'Quorvel 快速上手指南' }).waitFor();
  await page.goBack();
  await expect(guide).not.toContainText('新');
  expect(account.user.id).toBeGreaterThan(0);
});

guestTest(
  'a guest sees what others learn with, and finds their own after signing in',
  async ({ page, request }) => {
    await page.addInitScript(() => {
      localStorage.onboardingCompleted = 'true';
    });
    await page.goto('/preview');
    await expect(page.getByText('还没有学习内容，为你推荐这些：')).toBeVisible();
    await button(page, '软件设计师 · 考点精练').click();
    await expect(button(page, '手机号登录')).toBeVisible();
    await beSignedIn(page, await signUp(request));
    // Session storage outlives both signing in and a change of address in the same tab, so what
    // the guest's visit left there is removed by hand.
    await page.evaluate(() => sessionStorage.clear());
    await page.goto('/preview');
    await expect(page.getByText('翎建议')).toBeVisible();
    await expect(page.getByText('登录后可使用完整功能哦')).toBeHidden();
  },
);

/*
 * Takes lessons of a video course through their background work: fetching the audio, writing it
 * down and making exercises of the words. joinVideoCourse forks the public course first, so each
 * test changes lessons of its own and finds their addresses by title. From there the order is
 * fixed, because a lesson can be written down only after its audio is ready. expectNotice reads
 * and closes the notice of each step, so that the next one can be told apart from it.
 */
import type { Page } from '@playwright/test';
import type { Course, CourseNode } from '@/lib/api/courses';
import { button, expect, type signUp, test } from './test';

type Account = Awaited<ReturnType<typeof signUp>>;

/** The lessons of an own copy of the public course that was made from a video. */
async function joinVideoCourse({ ask }: Account) {
  const market = await ask<Course[]>('GET /learning/courses?include_public=true');
  const original = market.find(({ title }) => title === '四节课学会直流电路');
  const { course } = await ask<{ course: Course }>(`POST /learning/courses/${original?.id}/fork`);
  const lessons = await ask<CourseNode[]>(`GET /learning/courses/${course.id}/nodes`);
  // Searches the nodes of the copy, not of the original, so the work is done on the account's own
  // lessons.
  return (title: string) => `/course/node/${lessons.find((lesson) => lesson.title === title)?.id}`;
}

const pill = (page: Page) => page.getByRole('button', { name: '音频转写', exact: true });
/** The app asks after the work every four seconds. */
const SOON = { timeout: 20_000 };
async function expectNotice(page: Page, text: string) {
  await expect(page.getByRole('dialog', { name: '提示' })).toContainText(text, SOON);
  await button(page, '知道了').click();
}

test('a lesson from a video is written down, and a gap text made of its words', async ({ page, account }) => {
  test.slow();
  const addressOf = await joinVideoCourse(account);
  await page.goto(addressOf('串联和并联'));
  await expect(pill(page)).toContainText('未就绪');
  await button(page, '展开 AI 生成助手').click();
  // Asked for too early on purpose: without a transcript the app explains what is lacking instead
  // of opening the form.
  await button(page, '填空').click();
  await expect(page.getByText('音频尚未就绪时')).toBeVisible();
  await button(page, '知道了').click();

  await pill(page).click();
  await button(page, '开始准备音频').click();
  await expectNotice(page, '音频抓取任务已入队');
  await expect(button(page, '生成中…')).toBeDisabled();
  // The button becomes usable when the audio has arrived, so this wait ends the first stage and
  // permits the second.
  await expect(button(page, '生成本节转写')).toBeEnabled(SOON);
  await button(page, '生成本节转写').click();
  await expectNotice(page, '本节转写任务已入队');
  await expectNotice(page, '本节转写已完成');
  await button(page, '关闭').click();
  await button(page, '查看原文').click();
  await expect(page.getByText('串联电路中各处的电流相等')).toBeVisible();
  await button(page, '关闭原文').click();

  await button(page, '填空').click();
  await expect(page.getByText(/来源：节点文本（正文约 \d+ 字）/)).toBeVisible();
  await page.getByLabel('内容名称').fill('两种电路');
  // Lets the first attempt fail. The form is then opened again and confirmed without typing, so
  // 两种电路 in the later notice proves that the name was kept.
  await page.route('**/study/generate/**', (route) => route.abort());
  await button(page, '确认生成').click();
  await expect(page.getByRole('dialog', { name: '生成失败' })).toBeVisible();
  await button(page, '知道了').click();
  await page.unroute('**/study/generate/**');
  await button(page, '填空').click();
  await button(page, '确认生成').click();
  await expect(page.getByText('填空正在后台生成中，完成后会通知你')).toBeVisible();
  await button(page, '知道了').click();
  const news = page.getByRole('dialog', { name: '生成完成' });
  await expect(news).toContainText('「两种电路 - 填空」', SOON);
  await news.getByRole('button', { name: '立即查看' }).click();
  await expect(page.getByText(/第 1 \/ \d+ 题/)).toBeVisible();
  await button(page, '返回').click();
  await expect(page.getByRole('button', { name: /两种电路 - 填空.*0\/\d+题/ })).toBeVisible();
});

test('a whole course is worked on, and only what changes on this lesson is announced', async ({
  page,
  account,
}) => {
  test.slow();
  const addressOf = await joinVideoCourse(account);
  await page.goto(addressOf('电流和电压'));
  await expect(pill(page)).toContainText(/已完成 · \d+ 字/);
  await pill(page).click();
  await button(page, '整门课转写').click();
  // The numbers for writing down cover five lessons: 1 queued, 3 not ready, 1 skipped. The 3
  // fetches match the 3 that have no audio yet.
  await expectNotice(page, '抓取入队 3（重复 0、无效引用 0）；转写入队 1（未就绪 3、跳过 1）');
  // Longer than the four seconds between two queries. This lesson was finished before, so the work
  // on the others must not be announced here.
  await page.waitForTimeout(6000);
  await expect(page.getByRole('dialog', { name: '提示' })).toBeHidden();

  await page.goto(addressOf('实验花絮（只有画面）'));
  await pill(page).click();
  // Shows that the fetch begun above is through for this lesson; before that it would be counted
  // as not ready.
  await expect(button(page, '生成本节转写')).toBeEnabled(SOON);
  await button(page, '整门课转写').click();
  // Five lessons again, 3 + 0 + 2: the three that lacked audio are queued now.
  await expectNotice(page, '转写入队 3（未就绪 0、跳过 2）');
  await expectNotice(page, '解析失败联系客服');
  await expect(page.getByText('⚠ 解析失败联系客服')).toBeVisible();
  // Time for one more query, in which the failure must not be announced a second time; the line on
  // the page stays instead.
  await page.waitForTimeout(5000);
  await expect(page.getByRole('dialog', { name: '提示' })).toBeHidden();
});

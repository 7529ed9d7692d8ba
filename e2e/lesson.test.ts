/*
 * Drives the lesson page in a browser, while the account's own requests prepare the data and
 * sometimes check the result. Four of the tests get their lesson from openLesson, which copies a
 * public course into the account and goes to the node with the wanted title. From there a test
 * presses buttons by name and waits for words to appear, so a step relies on the state that the
 * step before it brought about. Requests are cut off by a route where a failure is wanted, and let
 * through again before the retry.
 */
import type { Page } from '@playwright/test';
import type { Course, CourseNode } from '@/lib/api/courses';
import { button, expect, type signUp, test } from './test';

type Account = Awaited<ReturnType<typeof signUp>>;

/**
 * The exact match keeps 保存 from also finding 保存顺序. Two buttons of the same name at once would make
 * the click fail.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** Joins a public course, and opens one of its lessons. */
async function openLesson(page: Page, { ask }: Account, title: string) {
  // The first hit is taken, so the search must find the public course; with no hit the next
  // request would ask for a course called “undefined”.
  const [original] = await ask<Course[]>('GET /learning/courses?include_public=true&search=刑法总则');
  const { course } = await ask<{ course: Course }>(`POST /learning/courses/${original?.id}/fork`);
  const nodes = await ask<CourseNode[]>(`GET /learning/courses/${course.id}/nodes`);
  // Looked up in the copy, after the fork, and by the whole title.
  const id = nodes.find((node) => node.title === title)?.id;
  await page.goto(`/course/node/${id}?courseId=${course.id}&courseTitle=刑法总则`);
  return id;
}
const ALL = '判断一个行为是否构成犯罪';

test('each step opens where it is studied, and finishing it there marks that step alone', async ({
  page,
  account,
}) => {
  await openLesson(page, account, ALL);
  await expect(page.getByText('学习中', { exact: true })).toBeVisible();
  await expect(page.getByText('7 步')).toBeVisible();

  await button(page, '核心问题引导 · 犯罪构成').click();
  // Finds a name that begins with “1.”, but not one that begins with “10.”.
  await page.getByRole('button', { name: /^1\./ }).click();
  await expect(page.getByText('参考要点')).toBeVisible();
  await button(page, '上一节').click();
  await expect(page.getByText('第一步：客观上做了什么')).toBeVisible();
  await page.reload();
  await press(page, '返回');
  // One of seven, although two steps have been opened: the text reached by 上一节 was looked at and
  // not counted. The reload before shows that the count doesn't live in the page's memory alone.
  await expect(page.getByText('1/7 已完成')).toBeVisible();

  await button(page, '习题 · 犯罪构成').click();
  // The quiz may hold any kind of question, and begin with any.
  await expect(page.getByText('练习中')).toBeVisible();
  const [choice, words] = [page.getByRole('radio'), page.getByRole('textbox', { name: '我的作答' })];
  // Passes over questions that have neither options nor a field to write in. count() answers at
  // once instead of waiting, which is why 练习中 has to be visible first.
  while (!(await choice.or(words).count())) await press(page, '下一题');
  if (await words.count()) {
    await words.fill('为了制止正在进行的不法侵害');
    await press(page, '提交作答');
  } else await choice.first().click();
  await press(page, '答题卡');
  await press(page, '查看练习成绩');
  await press(page, '确认提交');
  await expect(page.getByText('恭喜完成练习')).toBeVisible();
  await press(page, '返回');
  await expect(
    page.getByRole('button', { name: /习题 · 犯罪构成，已完成，测验，(\d+)\/\1题/ }),
  ).toBeVisible();
  await expect(page.getByText('2/7 已完成')).toBeVisible();
});

test('steps are shown by their kind, and moved', async ({ page, account }) => {
  const id = await openLesson(page, account, ALL);
  await page.getByRole('radio', { name: '文本 · 1' }).click();
  await expect(page.getByText('第一步：客观上做了什么')).toBeVisible();
  await page.getByRole('radio', { name: '闪卡 · 1' }).click();
  await expect(page.getByText('第一步：客观上做了什么')).toBeHidden();
  await page.getByRole('radio', { name: '全部 · 7' }).click();

  // A locator is resolved anew at each use, so after the move it names whichever step is then on
  // top.
  const first = page.getByRole('button', { name: /，(未开始|学习中|已完成)，/ }).first();
  await expect(first).toHaveAccessibleName(new RegExp(`^${ALL}`));
  await press(page, '调整顺序');
  await press(page, '上移「记忆卡 · 犯罪构成」');
  // Four moves with the one above, enough to bring the card to the top. The button is found by the
  // card's title, so it follows the card upwards.
  for (const _ of [1, 2, 3]) await press(page, '上移「记忆卡 · 犯罪构成」');
  // The first save fails on its way out. The new order must outlast that, because the second save
  // sends it without any further moves.
  await page.route('**/items/reorder*', (route) => route.abort());
  await press(page, '保存顺序');
  await expect(page.getByRole('dialog', { name: '保存失败' })).toBeVisible();
  await press(page, '知道了');
  await page.unroute('**/items/reorder*');
  await press(page, '保存顺序');
  await expect(first).toHaveAccessibleName(/^记忆卡/);
  // Asks the server, as the page could show an order that was never stored.
  const { items } = await account.ask<CourseNode>(`GET /learning/nodes/${id}`);
  expect(items?.[0]?.title).toBe('记忆卡 · 犯罪构成');
});

test('a single text is read in place, done at its end, and asked about by its passages', async ({
  page,
  account,
}) => {
  await page.setViewportSize({ width: 390, height: 420 });
  await openLesson(page, account, '累犯与自首');
  await expect(page.getByText('学习中', { exact: true })).toBeVisible();
  const passage = page.getByText('自动投案');
  // Half a second between press and release makes this a long press, which brings up 复制 and 提问.
  await passage.click({ delay: 500 });
  await press(page, '复制');
  await expect(page.getByText('已复制')).toBeVisible();
  await page.getByText('自首是“可以”从轻').scrollIntoViewIfNeeded();
  // Reading takes its time.
  await expect(page.getByText('已完成', { exact: true })).toBeVisible({ timeout: 20_000 });
  await passage.click({ delay: 500 });
  await press(page, '提问');
  await expect(page).toHaveURL(/agent-chat/);
});

test('a lesson that its learner added is written, read and changed', async ({ page, account }) => {
  await openLesson(page, account, ALL);
  const course_id = Number(new URL(page.url()).searchParams.get('courseId'));
  const added = { course_id, title: '我的笔记' };
  const { id } = await account.ask<CourseNode>('POST /learning/nodes', added);
  await page.goto(`/course/node/${id}?courseId=${course_id}`);
  await press(page, '写正文');
  await page.getByRole('textbox', { name: '正文' }).fill('累犯从重处罚。'.repeat(10));
  // Nothing has been saved yet, so the draft must survive the reload for 保存 to store it.
  await page.reload();
  await press(page, '保存');
  await expect(page.getByText('这个节点暂时还没有内容')).toBeHidden();
  await press(page, '展开 AI 生成助手');
  await expect(page.getByText('创作来源：节点正文')).toBeVisible();
  await press(page, '编辑正文');
  await page.getByRole('textbox', { name: '正文' }).fill('累犯应当从重处罚。');
  await press(page, '保存');
  await expect(page.getByText('累犯应当从重处罚。', { exact: true })).toBeVisible();
});

test('a lesson that can’t be had says why', async ({ page, account }) => {
  await page.goto('/course/node/999999');
  await expect(page.getByText('节点不存在')).toBeVisible();
  await page.goto('/course/node/abc');
  await expect(page.getByText('节点不存在')).toBeVisible();

  // Catches /learning/nodes/5 but not /learning/courses/3/nodes, since a single star doesn't cross
  // a slash.
  await page.route('**/learning/nodes/*', (route) => route.abort());
  await openLesson(page, account, ALL);
  await expect(page.getByRole('alert')).toContainText('网络请求失败');
  await page.unroute('**/learning/nodes/*');
  await press(page, '重试');
  await expect(page.getByText('学习路径')).toBeVisible();
});

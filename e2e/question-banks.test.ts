import type { Page } from '@playwright/test';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { button, expect, test } from './test';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/** A chapter says on its card or line how many of its questions are answered. */
const chapter = (page: Page, title: string) => page.getByRole('button', { name: new RegExp(`^${title} `) });
const option = (page: Page, label: string) =>
  page
    .getByRole('radio', { name: new RegExp(`^${label} `) })
    .or(page.getByRole('checkbox', { name: new RegExp(`^${label} `) }));

test('a chapter is practised from the bank, which then knows how far it has come', async ({ page }) => {
  await page.goto('/bank-center');
  await expect(page.getByText('开始你的第一次刷题')).toBeVisible();
  await button(page, '软件设计师 · 考点精练').click();
  await expect(page.getByText('共 32 道题')).toBeVisible();
  await chapter(page, '计算机系统').click();
  await chapter(page, '数据表示').click();
  // What is on its way when the learner goes back still counts there.
  await page.route('**/answers', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 600));
    await route.continue();
  });
  await chapter(page, '进制与编码').click();
  await option(page, 'B').click();
  await press(page, '下一题');
  await option(page, 'A').click();
  await press(page, '返回');
  await expect(chapter(page, '进制与编码')).toContainText('2/4 题');
  await expect(chapter(page, '数据表示')).toContainText('2/5 题');
  await expect(chapter(page, '计算机系统')).toContainText('掌握程度（正确数 1 / 做题数 2）');
  await expect(button(page, '错题本')).toContainText('1');
  await expect(page.getByText('上次刷到 2/4')).toBeVisible();

  await press(page, '继续刷题');
  await expect(page.getByRole('heading', { name: '2/4', exact: true })).toBeVisible();
  await expect(option(page, 'A')).toBeChecked();
  await press(page, '返回');
  await press(page, '返回');
  await expect(page.getByText('刚刚 · 32 题')).toBeVisible();
});

test('a sheet brings its good rows into the bank, and names the others', async ({ page, account }) => {
  const { items } = await account.ask<{ items: { id: number; title: string }[] }>('GET /question-banks');
  const id = items.find(({ title }) => title.includes('公考'))?.id;
  await page.goto(`/question-bank/${id}`);
  await press(page, '更多');
  await press(page, '批量导入');
  const rows = [
    '题型,题干,选项A,选项B,选项C,答案',
    '多选题,下列是质数的有（　　）。,2,4,5,AC',
    '单选题,1＋1 等于（　　）。,1,2,3,D',
    '判断题,0 是自然数。,,,,对',
  ];
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  await page.route('**/import-file', (route) => arrival.then(() => route.continue()));
  const picking = page.waitForEvent('filechooser');
  await button(page, '从文件导入').click();
  const file = { name: '题目.CSV', mimeType: 'text/csv', buffer: Buffer.from(rows.join('\n')) };
  await (await picking).setFiles(file);
  // Closed meanwhile, it goes on, and leaves alone what was opened since.
  await press(page, '关闭');
  await press(page, '导出');
  const formats = page.getByRole('dialog', { name: '下载题目' });
  await expect(formats).toBeVisible();
  arrive();
  const report = page.getByRole('dialog', { name: '导入完成' });
  await expect(report).toContainText('成功写入 2 道题');
  await expect(report).toContainText('第3行：答案“D”不在选项中');
  await report.getByRole('button', { name: '知道了' }).click();
  await expect(report).toBeHidden();
  await formats.getByRole('button', { name: '取消' }).click();
  await expect(page.getByText('共 47 道题')).toBeVisible();

  const added = await account.ask<{ items: QuestionBankItem[] }>(`GET /question-banks/${id}/items?offset=45`);
  await page.goto(`/question-bank/practice?id=${id}&itemId=${added.items[0]?.id}`);
  await option(page, 'A').click();
  await option(page, 'C').click();
  await press(page, '确认提交多选');
  await expect(option(page, 'C')).toHaveAccessibleName(/正确选项/);
});

import type { Page } from '@playwright/test';
import type { ContentItem } from '@/lib/api/library';
import type { StudySessionRow } from '@/lib/api/study-records';
import { expect, type signUp, test } from './test';

type Account = Awaited<ReturnType<typeof signUp>>;

/** Everybody begins with a text of six sentences. */
async function openCloze(page: Page, { ask }: Account) {
  const [text] = await ask<ContentItem[]>('GET /study/contents?content_format=cloze');
  await page.goto(`/study_detail/cloze?contentId=${text?.id}`);
  await expect(page.getByText('第 1 / 6 题')).toBeVisible();
}
const sessions = ({ ask }: Account) => ask<StudySessionRow[]>('GET /study/sessions?session_type=cloze');
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function fillIn(page: Page, answers: string[]) {
  for (const [place, answer] of answers.entries()) {
    if (place) await press(page, '下一题');
    await page.getByRole('textbox').fill(answer);
    await press(page, '确认答案');
  }
}

test('a text is filled in sentence by sentence, over a reload, and each round is reported', async ({
  page,
  account,
}) => {
  await openCloze(page, account);
  await press(page, '确认答案');
  await expect(page.getByRole('dialog')).toContainText('请输入答案');
  await press(page, '知道了');
  await press(page, '查看提示');
  await expect(page.getByText('和“快”相对。')).toBeVisible();
  await fillIn(page, [' 慢 ', '不知道']);
  await expect(page.getByText('正确答案：间隔重复')).toBeVisible();
  await page.reload();
  await expect(page.getByText('✓1 ✗1')).toBeVisible();
  await press(page, '下一题');
  await fillIn(page, ['提取', '25, 5', '费曼', '复习,新内容']);

  await page.getByRole('button', { name: '查看结果' }).dblclick({ delay: 30 });
  await expect(page.getByText('填空完成')).toBeVisible();
  await expect(page.getByText('67%')).toBeVisible();
  await expect(page.getByText('答对 4 题，答错 2 题')).toBeVisible();
  await expect(page.getByText(/^正确答案：/)).toHaveCount(2);
  const round = { total_count: 6, correct_count: 4, wrong_count: 2, score: 67, is_completed: true };
  await expect.poll(() => sessions(account)).toMatchObject([round]);

  await press(page, '重新练习');
  await fillIn(page, ['不快']);
  await press(page, '意思一样，算我答对');
  await expect(page.getByText('✓1 ✗0')).toBeVisible();
  await press(page, '返回');
  const left = { total_count: 6, correct_count: 1, skip_count: 5, is_completed: false };
  await expect.poll(() => sessions(account)).toMatchObject([left, round]);
});

test('a text that can’t be had says why', async ({ page }) => {
  await page.route('**/contents/1/cloze', (route) =>
    route.fulfill({ status: 500, json: { detail: '服务器累了' } }),
  );
  for (const [address, reason] of [
    ['/study_detail/cloze', '缺少内容参数'],
    ['/study_detail/cloze?contentId=1', '服务器累了'],
  ] as const) {
    await page.goto(address);
    await expect(page.getByRole('alert')).toContainText(`暂时无法开始练习${reason}`);
  }
});

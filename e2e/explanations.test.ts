import type { Page } from '@playwright/test';
import { button, expect, settled, test } from './test';

const PICTURE = 'server/seed/banks/binary-tree.png';

/** Answers the first question of a bank wrong, and asks the AI about it. */
async function ask(page: Page, { ask }: Parameters<Parameters<typeof test>[2]>[0]['account']) {
  const { items: banks } = await ask<{ items: { id: number; title: string }[] }>('GET /question-banks');
  await page.goto(`/question-bank/practice?id=${banks.find(({ title }) => title.includes('公考常识'))?.id}`);
  await page.getByRole('radio', { name: /^A / }).click();
  await button(page, '还是不懂').click();
  await expect(page.getByText('暂无历史记录')).toBeVisible();
}

async function attach(page: Page) {
  await button(page, '添加题目配图').click();
  const picking = page.waitForEvent('filechooser');
  await button(page, '从相册选择').click();
  await (await picking).setFiles(PICTURE);
}

test('a question is explained with a picture and a follow-up question, and found again under it', async ({
  page,
  account,
}) => {
  await ask(page, account);
  const followUp = page.getByLabel('向 AI 提问');
  await followUp.fill('马里亚纳海沟有多深？');
  await page.reload();
  await expect(followUp).toHaveValue('马里亚纳海沟有多深？');
  for (const place of [1, 2]) {
    await attach(page);
    await expect(page.getByLabel(`配图 ${place}`, { exact: true })).toBeVisible();
  }
  await button(page, '移除配图 1').click();
  const submit = button(page, '生成 AI 讲解');

  // Nothing is lost by a refusal, and nothing is asked without the picture.
  const place = '**/api/v1/agent/attachments/presign';
  await page.route(place, (route) => route.fulfill({ status: 413, json: { detail: '图片太大' } }), {
    times: 1,
  });
  await submit.click();
  await expect(page.getByRole('alert')).toContainText('图片太大');
  await expect(followUp).toHaveValue('马里亚纳海沟有多深？');

  await submit.click();
  await expect(page).toHaveURL(/\/text-content/, { timeout: 15_000 });
  await expect(page.getByText('“马里亚纳海沟有多深？”')).toBeVisible();
  await expect(page.getByText('图里写的是')).toBeVisible();
  await button(page, '返回').click();
  await expect(followUp).toHaveValue('');
  await page.getByRole('button', { name: /^题库答疑 #/ }).click();
  await expect(page.getByText('“马里亚纳海沟有多深？”')).toBeVisible();
});

test('an explanation that is made meanwhile takes nobody away from their questions', async ({
  page,
  account,
}) => {
  await ask(page, account);
  const made = page.waitForResponse(
    async (answer) =>
      answer.url().includes('/generate/tasks/') && (await answer.json()).status === 'completed',
  );
  await button(page, '生成 AI 讲解').click();
  await button(page, '返回').click();
  await made;
  await settled(page);
  await expect(page).toHaveURL(/\/question-bank\/practice/);
  await button(page, '还是不懂').click();
  await expect(page.getByRole('button', { name: /^题库答疑 #/ })).toBeVisible();
});

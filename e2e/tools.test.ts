import { createCanvas } from '@napi-rs/canvas';
import type { WordbookBook } from '@/lib/api/wordbooks';
import { button, expect, test } from './test';

/** Somebody whom the ID photo finds. */
const PORTRAIT = 'server/making/pictures/samples/portrait.jpg';

test('words count however a set ends: by going back, or with the connection lost at the last one', async ({
  page,
  account,
}) => {
  const studied = async () =>
    (await account.ask<{ books: WordbookBook[] }>('GET /study/wordbook/mine')).books[0]?.studied_distinct;
  await page.goto('/tools/word-memo');
  await button(page, 'CET-4 核心词').click();
  await button(page, '卡片背诵').click();
  const rate = async (choice: string) => {
    const before = await page.getByText(/^\d+\/24$/).textContent();
    await page.waitForTimeout(450);
    await button(page, choice).click();
    if (before !== '24/24') await expect(page.getByText(before ?? '', { exact: true })).toBeHidden();
  };
  for (const choice of ['认识', '不熟', '跳过']) await rate(choice);
  await page.goBack();
  await expect(page.getByText('2/64')).toBeVisible();

  await button(page, '听写测验').click();
  const next = page.getByText('跳过本题');
  for (let word = 1; word < 12; word++) {
    await expect(page.getByText(`${word}/12`)).toBeVisible();
    await page.waitForTimeout(450);
    await next.click();
  }
  await page.route('**/wordbook/review/submit', (route) => route.abort());
  await page.getByRole('textbox').fill('xyz');
  await page.waitForTimeout(450);
  await button(page, '提交').click();
  await expect(page.getByText('正确答案')).toBeVisible();
  await button(page, '下一题').click();
  const end = page.getByRole('dialog', { name: '听写完成' });
  await expect(end).toContainText('共 12 词 · 拼对 0');
  await expect(end).toContainText('还没有同步');
  await page.unroute('**/wordbook/review/submit');
  await end.getByRole('button', { name: '重试' }).click();
  await expect(end).not.toContainText('还没有同步');
  await end.getByRole('button', { name: '好的' }).click();
  expect(await studied()).toBeGreaterThan(1);
  expect(await account.ask<unknown[]>('GET /study/sessions')).toHaveLength(2);
});

test('a round at random is reported, deck by deck', async ({ page, account }) => {
  const { books } = await account.ask<{ books: WordbookBook[] }>('GET /study/wordbook/mine');
  const id = books[0]?.content_id;
  const { cards } = await account.ask<{ cards: { id: number }[] }>(`GET /study/wordbook/${id}/words?limit=2`);
  await account.ask('POST /study/wordbook/review/submit', {
    content_id: id,
    session_type: 'flashcard',
    total_count: 2,
    correct_count: 2,
    is_completed: true,
    flashcard_records: cards.map((card) => ({ flashcard_id: card.id, result: 'known' })),
  });
  await page.goto('/tools/random-recite');
  await button(page, '开始复习').click();
  for (const rating of ['记住了', '记不清']) {
    await page.getByText('轻点翻面').waitFor();
    await page.mouse.click(195, 400);
    await page.waitForTimeout(450);
    await button(page, rating).click();
  }
  await expect(page.getByText('学习记录已同步到云端')).toBeVisible();
  await expect(page.getByText('记住了 1 · 一般 0 · 记不清 1')).toBeVisible();
  expect(await account.ask<unknown[]>('GET /study/sessions')).toHaveLength(2);
});

test('a photographed sheet is scanned at once, and an ID photo is made of the picture shown', async ({
  page,
}) => {
  const canvas = createCanvas(600, 800);
  const context = canvas.getContext('2d');
  context.fillStyle = '#443322';
  context.fillRect(0, 0, 600, 800);
  context.fillStyle = '#ffffff';
  context.fillRect(80, 80, 440, 640);
  const sheet = { name: 'photo.png', mimeType: 'image/png', buffer: canvas.toBuffer('image/png') };
  const pick = async (name: string, photo: typeof sheet | string) => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, name).click();
    await (await chooser).setFiles(photo);
  };
  await page.goto('/tools/photo-scan');
  await expect(button(page, '保存相册')).toBeDisabled();
  await pick('相册', sheet);
  await expect(button(page, '保存相册')).toBeEnabled({ timeout: 20_000 });
  const download = page.waitForEvent('download');
  await button(page, '保存相册').click();
  expect((await download).suggestedFilename()).toMatch(/^doc-scan-save-\d+\.png$/);

  await page.goto('/tools/photo-cutout');
  await pick('从相册选', PORTRAIT);
  await button(page, '生成证件照').click();
  await expect(button(page, '按当前底色重新生成')).toBeVisible({ timeout: 20_000 });
  await pick('从相册选', sheet);
  await button(page, '生成证件照').click();
  await expect(page.getByText('照片里没有找到人像')).toBeVisible({ timeout: 20_000 });
  await button(page, '知道了').click();
  await expect(button(page, '生成证件照')).toBeVisible();
  await expect(button(page, '保存到相册')).toBeDisabled();
});

test('a question is answered in a note, which the history finds again', async ({ page }) => {
  await page.goto('/tools/qa-assistant');
  await expect(page.getByText('暂无答疑记录，在上方输入题目或上传图片开始提问。')).toBeVisible();
  const question = page.getByRole('textbox', { name: '题目与解析（可粘贴文字）' });
  await question.fill('为什么物体会有惯性？');
  await button(page, '生成答疑笔记').click();
  await expect(page.getByText(/你的资料里没有能回答这道题的内容/)).toBeVisible({ timeout: 20_000 });
  await question.fill('为什么物体会有惯性？答案：因为物体有质量');
  await button(page, '生成答疑笔记').click();
  await expect(page).toHaveURL(/text-content/, { timeout: 20_000 });
  await page.goBack();
  await page.getByRole('textbox', { name: '搜索' }).fill('惯性');
  await expect(button(page, 'AI 答疑笔记：为什么物体会有惯性？答案：因为物体有质量')).toBeVisible();
  await page.getByRole('radio', { name: '题库' }).click();
  await expect(page.getByText('暂无答疑记录，在上方输入题目或上传图片开始提问。')).toBeVisible();
});

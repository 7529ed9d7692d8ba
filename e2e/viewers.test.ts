import { readFileSync } from 'node:fs';
import PDFDocument from 'pdfkit';
import { button, expect, test } from './test';

async function pdfOf(pages: number) {
  const document = new PDFDocument({ size: 'A4' });
  for (let page = 1; page <= pages; page++) {
    if (page > 1) document.addPage();
    document.fontSize(60).text(`${page}`);
  }
  document.end();
  return Buffer.concat(await document.toArray());
}

test('files open in their viewers from their rows, and lead back', async ({ page, account }) => {
  const { id: folder_id } = await account.ask<{ id: number }>('POST /study/folders', { title: '资料' });
  const files = [
    {
      name: '不等式.md',
      body: '# 均值\n当 $a \\neq b$ 时，**两边不等**。',
      shows: '当 $a \\neq b$ 时，两边不等。',
    },
    { name: '单行.txt', body: '梯度 \\nabla f\\n乘积 \\times', shows: '梯度 \\nabla f\n乘积 \\times' },
    { name: '数据.json', body: '{"b":1}', shows: '{\n  "b": 1\n}' },
    { name: '网页.html', body: '<b>原样</b>', shows: '<b>原样</b>' },
    { name: '成绩.csv', body: '甲,90', shows: '甲,90' },
  ];
  for (const { name, body } of files) await account.upload(name, { folder_id, body });
  await page.goto(`/files?folderId=${folder_id}`);
  for (const { name, shows } of files) {
    await button(page, name).click();
    await expect(page.getByText(shows, { exact: true }).last()).toBeVisible();
    await button(page, '返回').last().click();
  }
});

test('an office file is downloaded whole and under its name, and a refused download is told', async ({
  page,
  account,
}) => {
  await account.upload('讲义.docx', { body: '文件的内容' });
  await page.goto('/files?tab=files');
  await button(page, '讲义.docx').click();
  await page.route('**/uploads/**', (route) => route.fulfill({ status: 500, body: '坏了' }));
  await button(page, '下载文件').click();
  await expect(page.getByRole('dialog')).toContainText('HTTP 500');
  await button(page, '知道了').click();
  await page.unroute('**/uploads/**');
  const download = page.waitForEvent('download');
  await button(page, '下载文件').click();
  expect((await download).suggestedFilename()).toBe('讲义.docx');
  const bytes = await (await download).createReadStream();
  expect(String(Buffer.concat(await bytes.toArray()))).toBe('文件的内容');
  await expect(page.getByRole('dialog')).toContainText('已保存 讲义.docx');
});

test('a Word file is read where nothing draws it, and can still be kept', async ({ page, account }) => {
  const body = readFileSync('server/cloud-drive/files/考研资料/英语/长难句拆解.docx');
  const { id } = await account.upload('长难句.docx', { body });
  const { text_content } = await account.ask<{ text_content: string }>(`GET /study/contents/${id}`);
  await page.goto('/files?tab=files');
  await button(page, '长难句.docx').click();
  await expect(page.getByText(text_content.split('\n').at(-1) ?? '').last()).toBeVisible();
  await expect(button(page, '下载文件')).toBeVisible();
});

test('addresses that are wrong or lead nowhere are told', async ({ page }) => {
  for (const [address, said] of [
    ['/text-content?contentId=abc', '缺少文本内容参数'],
    ['/text-content?contentId=99999999', '内容不存在或无权访问'],
    ['/file-preview?url=javascript:alert(1)', '无可预览文件链接'],
    ['/pdf/pdf-page-preview?sourceId=99999999', '暂无预览内容'],
    ['/pdf/pdf-page-preview?pagesJson=%5B%5D', '暂无预览内容'],
  ] as const) {
    await page.goto(address);
    await expect(page.getByText(said)).toBeVisible();
    await expect(button(page, '返回').first()).toBeVisible();
  }
});

test('a picture that comes as a file is handed to the viewer for pictures', async ({ page }) => {
  await page.goto('/file-preview?url=https%3A%2F%2Fexample.com%2Fa.PNG&title=照片');
  await expect(page).toHaveURL(/image-preview/);
  await expect(page.getByRole('heading', { name: '照片' })).toBeVisible();
});

test('a long document jumps to any page, and draws only what is near', async ({ page, account }) => {
  const { id } = await account.upload('教材.pdf', { body: await pdfOf(400) });
  const drawn = () => page.getByRole('img', { name: /^第 \d+ 页$/ }).count();
  await page.route('**/page-2.jpg', (route) => route.abort(), { times: 1 });
  await page.goto(`/pdf/pdf-preview?sourceId=${id}`);
  await page.getByRole('button', { name: '第 2 页' }).scrollIntoViewIfNeeded();
  await expect(page.getByText('加载失败，正在重试…')).toBeVisible();
  const second = page.locator('img[src$="/page-2.jpg"]');
  await expect
    .poll(() => second.evaluate((shown: HTMLImageElement) => shown.naturalWidth))
    .toBeGreaterThan(0);
  expect(await drawn()).toBeLessThan(8);
  await button(page, '全屏阅读').click();
  await expect(page.getByText('共 400 页', { exact: true })).toBeVisible();
  await expect(button(page, '上一页')).toBeDisabled();
  const jump = async (to: string) => {
    await page.getByRole('button', { name: /跳转$/ }).click();
    await page.getByLabel('页码').fill(to);
    await page.getByLabel('页码').press('Enter');
  };
  const picture = (number: number) => page.getByRole('img', { name: `第 ${number} 页`, exact: true });
  await jump('350');
  await expect(picture(350)).toBeInViewport({ ratio: 0.9 });
  await expect(page.getByText('350 / 400')).toBeVisible();
  await expect.poll(drawn).toBeLessThan(8);
  await jump('401');
  await expect(page.getByText('350 / 400')).toBeVisible();
  await button(page, '下一页').click();
  await expect(picture(351)).toBeInViewport({ ratio: 0.9 });
  await jump('400');
  await expect(picture(400)).toBeInViewport({ ratio: 0.9 });
  await expect(button(page, '下一页')).toBeDisabled();
  await picture(400).hover();
  await expect(async () => {
    await page.mouse.wheel(0, -300);
    await expect(page.getByText('396 / 400')).toBeVisible({ timeout: 300 });
  }).toPass();
});

test('of a long text only what is near is drawn, down to its end', async ({ page, account }) => {
  const section = (number: number) => `## 第 ${number} 节\n\n${'**物质**决定意识。'.repeat(20)}\n\n- 要点\n`;
  const body = Array.from({ length: 1000 }, (_, place) => section(place + 1)).join('\n');
  const { id } = await account.upload('讲义.md', { body });
  await page.goto(`/text-content?contentId=${id}`);
  const heading = (number: number) => page.getByRole('heading', { name: `第 ${number} 节`, exact: true });
  await expect(heading(1)).toBeVisible();
  expect(await page.getByRole('heading').count()).toBeLessThan(50);
  await heading(1).hover();
  await expect(async () => {
    await page.mouse.wheel(0, 50_000);
    await expect(heading(1000)).toBeInViewport({ timeout: 100 });
  }).toPass();
  expect(await page.getByRole('heading').count()).toBeLessThan(50);
});

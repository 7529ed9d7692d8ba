import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, test } from './test';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const asset = (path: string) => readFile(new URL(`../assets/${path}`, import.meta.url));

test('a picture grows under the pointer, is moved as far as it goes, and is kept', async ({
  page,
  account,
}) => {
  const body = await asset('images/default_avatar.jpg');
  await account.upload('照片.jpg', { body });
  await page.goto('/files?tab=files');
  await button(page, '照片.jpg').click();
  const picture = page.getByRole('img', { name: '照片' });
  const place = async () => {
    const { x, y, width, height } = (await picture.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    return [x, y, width, height].map(Math.round);
  };
  const WHOLE = [0, 0, 390, 844];
  await expect(page.getByText('加载中…')).toBeHidden();
  expect(await place()).toEqual(WHOLE);

  await page.mouse.move(0, 300);
  for (let turn = 0; turn < 20; turn++) await page.mouse.wheel(0, -200);
  await expect.poll(place).toEqual([0, -4 * 300, 5 * 390, 5 * 844]);
  await page.mouse.move(200, 400);
  await page.mouse.down();
  await page.mouse.move(350, 400, { steps: 5 });
  expect((await place())[0]).toBe(0);
  await page.mouse.move(250, 430, { steps: 5 });
  expect(await place()).toEqual([-100, -1170, 5 * 390, 5 * 844]);
  await page.mouse.up();
  await page.mouse.dblclick(200, 400);
  await expect.poll(place).toEqual(WHOLE);

  await picture.click();
  await expect(button(page, '保存')).toBeHidden();
  await picture.click();
  const download = page.waitForEvent('download');
  await button(page, '保存').click();
  expect((await download).suggestedFilename()).toMatch(/^知识图解_\d+\.jpg$/);
  expect(await readFile(await (await download).path())).toEqual(body);
  await expect(page.getByRole('dialog', { name: '保存成功' })).toBeVisible();
});

test('a picture that is gone is neither shown nor kept', async ({ page, baseURL }) => {
  await page.goto(`/image/image-preview?url=${baseURL}/uploads/nothing.png`);
  await expect(page.getByText('图片加载失败')).toBeVisible();
  for (const action of ['保存', '分享']) {
    await button(page, action).click();
    await expect(page.getByRole('dialog', { name: `${action}失败` })).toContainText('HTTP 404');
    await button(page, '知道了').click();
  }
  await page.goto('/image/image-preview?url=javascript:alert(1)');
  await expect(page.getByText('无可预览的图片链接')).toBeVisible();
});

/*
 * Checks shared posters by what is in the picture, not by what the page says about it.
 * sharedPicture presses a share button, catches the download and decodes it into pixels; from
 * these a test reads the code, or looks for ink where the title belongs. The address in the code
 * is then opened by somebody else, in a browser context of their own, to see who gets in and for
 * how long. The last two tests watch or block the font files that a poster is drawn with.
 */
import { readFile } from 'node:fs/promises';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Page } from '@playwright/test';
import readQr from 'jsqr';
import { beSignedIn, expect, signUp, test } from './test';

const share = (page: Page, name = '分享') => page.getByRole('button', { name, exact: true }).click();

/**
 * The name is that of the button that sets off the download, which differs from page to page.
 */
async function sharedPicture(page: Page, name?: string) {
  const download = page.waitForEvent('download');
  await share(page, name);
  const file = await download;
  await expect(page.getByText('已保存到下载目录')).toBeVisible();
  expect(file.suggestedFilename()).toMatch(/^share-poster-\d+\.png$/);
  const image = await loadImage(await readFile(await file.path()));
  // Drawn at its own size, so one pixel of the file is one pixel of the data and the code stays
  // sharp.
  const canvas = createCanvas(image.width, image.height).getContext('2d');
  canvas.drawImage(image, 0, 0);
  return canvas.getImageData(0, 0, image.width, image.height);
}

/** The middle of a poster's first line, 750 pixels wide. */
const expectTitle = (data: Uint8ClampedArray) =>
  expect(Math.min(...data.subarray(180 * 3000, 181 * 3000)), 'ink in the title').toBeLessThan(40);

test('a poster carries a code that leads to the folder, until its owner ends that', async ({
  page,
  account,
  baseURL,
  browser,
}) => {
  // As an upload makes it, which can't become public.
  const folder = { title: '考研政治', sub_type: 'upload_set' };
  const { id } = await account.ask<{ id: number }>('POST /study/folders', folder);
  await page.goto(`/folder/${id}`);
  // A code that can't be had is told, and asked for again the next time.
  await page.route('**/qrcode.png', (route) => route.fulfill({ status: 500, body: 'busy' }), { times: 1 });
  await share(page);
  const question = page.getByRole('dialog', { name: '分享文件夹' });
  await expect(question).toContainText('还没有公开');
  await question.getByRole('button', { name: '分享' }).click();
  await expect(page.getByRole('dialog')).toContainText('分享失败');
  await page.getByRole('button', { name: '知道了' }).click();

  await share(page);
  // The second time the button reads 再次分享, although the first attempt gave no poster.
  const { data, width, height } = await sharedPicture(page, '再次分享');
  expect([width, height]).toEqual([750, 1100]);
  // A row is 750 pixels of 4 bytes, 3000 in all, so row 180 takes bytes 540000 to 542999. One
  // value below 40 among them means dark ink; opaque alpha is 255 and can't be mistaken for it.
  // This holds for a width of 750, which is checked just before.
  expectTitle(data);
  await expect(page.getByText('拿到分享海报的人可以打开')).toBeVisible();
  // Without a readable code this is empty, and the check below fails.
  const address = readQr(data, width, height)?.data ?? '';
  expect(address).toContain(`${baseURL}/s/`);
  // A page made from the browser has its own context and shares no sign-in with the owner's.
  const guest = await browser.newPage();
  await guest.goto(address);
  await expect(guest.getByText('考研政治')).toBeVisible();

  // The owner who follows the code is led to the folder itself, not to the guests' view.
  await page.goto(address);
  await expect(page).toHaveURL(`/folder/${id}`);
  await share(page);
  await share(page, '停止分享');
  await expect(page.getByText('未公开，仅你自己可见')).toBeVisible();
  // The guest is turned away on the page already open, and again when following the code anew,
  // each with its own message.
  await guest.reload();
  await expect(guest.getByText('分享已失效或不存在')).toBeVisible();
  await guest.goto(address);
  await expect(guest.getByText('分享不存在或已失效')).toBeVisible();
});

test('whoever has the poster of a document can read it, until it is deleted', async ({
  page,
  account,
  browser,
}) => {
  const [content] = await account.ask<{ id: number; title: string }[]>(
    'GET /study/contents?content_format=pdf',
  );
  await page.goto(`/pdf/pdf-preview?sourceId=${content?.id}`);
  const { data, width, height } = await sharedPicture(page, '转发好友');
  const address = readQr(data, width, height)?.data ?? '';

  const guest = await browser.newPage();
  await guest.goto(address);
  await expect(guest.getByRole('heading', { name: content?.title })).toBeVisible();
  await expect(guest.getByRole('img', { name: '第 1 页' })).toBeVisible();
  // Deleted through the account, so the guest's open page learns of it from the reload.
  await account.ask(`DELETE /study/contents/${content?.id}`);
  await guest.reload();
  await expect(guest.getByText('分享的内容已被删除')).toBeVisible();
});

test('one’s own question bank is shared after a question, and opens for a friend', async ({
  page,
  account,
  request,
  browser,
}) => {
  const { items } = await account.ask<{ items: { id: number }[] }>('GET /question-banks');
  const address = `/question-bank/${items[0]?.id}`;
  await page.goto(address);
  await page.getByRole('button', { name: /更多/ }).click();
  await share(page);
  await expect(page.getByRole('dialog', { name: '分享题库' })).toContainText('拿到海报的人');
  // The menu goes away in its own time.
  await expect(page.getByRole('button', { name: '分享', exact: true })).toHaveCount(1);
  // The menu and the dialog both have a 分享, and the press needs exactly one; that is why the menu
  // had to be gone first.
  const { data, width, height } = await sharedPicture(page);

  const friend = await browser.newPage();
  // A second account, signed in, since this address is the bank's own page and not a guests' view.
  await beSignedIn(friend, await signUp(request));
  await friend.goto(readQr(data, width, height)?.data ?? '');
  await expect(friend).toHaveURL(address);
  await expect(friend.getByRole('button', { name: '开始练习' })).toBeVisible();
});

/** One that is shared without a question. */
async function publicFolder({ ask }: Awaited<ReturnType<typeof signUp>>, title: string) {
  // Made public beforehand, which spares the question that a private folder asks before it is
  // shared.
  const { id } = await ask<{ id: number }>('POST /study/folders', { title });
  await ask(`POST /study/folders/${id}/discover-visibility`, { is_public: true });
  return id;
}

test('characters that few people write are drawn as well', async ({ page, account }) => {
  const id = await publicFolder(account, '國學經典');
  const faces: string[] = [];
  page.on('request', (request) => {
    // Yields 700Bold/ for a file in that folder and NotoSans_700Bold for the extra face. Other
    // requests give no match, and the empty list then leaves face undefined.
    const [, face] = /\/fonts\/(\d+\w+\/|NotoSans_\w+)/.exec(request.url()) ?? [];
    if (face) faces.push(face);
  });
  await page.goto(`/folder/${id}`);
  expectTitle((await sharedPicture(page)).data);
  // One request for the whole face, and none for the extra one: traditional characters are covered
  // by the first.
  expect(faces, 'fetched whole').toEqual(['700Bold/']);

  await page.goto(`/folder/${await publicFolder(account, 'əʊ')}`);
  expectTitle((await sharedPicture(page)).data);
  // Leaves out the first poster's request. What remains shows that the main face isn't asked for
  // again, and that phonetic signs bring in the extra one.
  expect(faces.slice(1), 'fetched with the first sign that needs it').toEqual(['NotoSans_700Bold']);
});

test('without its fonts a poster is the bare code', async ({ page, account, baseURL }) => {
  const id = await publicFolder(account, '考研政治');
  await page.route('**/*.ttf', (route) => route.abort());
  await page.goto(`/folder/${id}`);
  const { data, width, height } = await sharedPicture(page);
  // Square, unlike the 750 by 1100 of a full poster, and still readable as a code.
  expect(width).toBe(height);
  expect(readQr(data, width, height)?.data).toContain(`${baseURL}/s/`);
});

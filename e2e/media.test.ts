/*
 * Checks the pages that show pictures, sounds and videos, with real files uploaded where the
 * content matters and made-up addresses where it has to fail. Geometry is read from bounding boxes
 * in a window of 390 by 844 pixels and compared with worked-out numbers, while playback is read
 * from the media element itself. As loading and playing take time, such values are polled until
 * they are right; plain comparisons are kept for what must hold at that moment.
 */
import { readFile } from 'node:fs/promises';
import { button, expect, test } from './test';

/**
 * Resolved from this module's place, so the directory the tests are started in doesn't matter.
 */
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
  // Rounded, because scaling leaves fractions that would break the comparison. A picture that
  // isn't drawn gives four zeros, which equal none of the expected places.
  const place = async () => {
    const { x, y, width, height } = (await picture.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    return [x, y, width, height].map(Math.round);
  };
  const WHOLE = [0, 0, 390, 844];
  await expect(page.getByText('加载中…')).toBeHidden();
  expect(await place()).toEqual(WHOLE);

  await page.mouse.move(0, 300);
  for (let turn = 0; turn < 20; turn++) await page.mouse.wheel(0, -200);
  // Twenty turns of the wheel end at five times the size, the limit. The point under the pointer
  // stays put: a point 300 below the top is 1500 below it when enlarged, so the top moves to 300 -
  // 1500 = -1200. At x = 0 nothing shifts.
  await expect.poll(place).toEqual([0, -4 * 300, 5 * 390, 5 * 844]);
  await page.mouse.move(200, 400);
  await page.mouse.down();
  await page.mouse.move(350, 400, { steps: 5 });
  // Dragged 150 to the right, but the left edge already touches the window's, so the picture
  // stays.
  expect((await place())[0]).toBe(0);
  await page.mouse.move(250, 430, { steps: 5 });
  // The way back counts from 350, where the pointer turned: 250 - 350 = -100. Had the 150 pixels
  // of useless dragging been remembered, the picture would still be at 0. Vertically it is -1200 +
  // 30 = -1170.
  expect(await place()).toEqual([-100, -1170, 5 * 390, 5 * 844]);
  await page.mouse.up();
  await page.mouse.dblclick(200, 400);
  await expect.poll(place).toEqual(WHOLE);

  // One click puts the buttons away, and the next brings them back.
  await picture.click();
  await expect(button(page, '保存')).toBeHidden();
  await picture.click();
  // Waiting starts before the press, as a download that began earlier than the wait would be
  // missed.
  const download = page.waitForEvent('download');
  await button(page, '保存').click();
  expect((await download).suggestedFilename()).toMatch(/^知识图解_\d+\.jpg$/);
  // The kept file is the uploaded one byte for byte, not a picture encoded again.
  expect(await readFile(await (await download).path())).toEqual(body);
  await expect(page.getByRole('dialog', { name: '保存成功' })).toBeVisible();
});

test('a sound plays, and one that is gone says so', async ({ page, account, baseURL }) => {
  const body = await readFile(
    new URL('../server/cloud-drive/files/考研资料/英语/听力试音.wav', import.meta.url),
  );
  await account.upload('听力.wav', { body });
  await page.goto('/files?tab=files');
  await button(page, '听力.wav').click();
  // Sounds are played by a video element as well, so the same question serves here.
  const time = () => page.locator('video').evaluate((shown: HTMLVideoElement) => shown.currentTime);
  await expect.poll(time).toBeGreaterThan(0);
  await page.goto(`/file-preview?format=audio&url=${baseURL}/uploads/nothing.mp3`);
  await expect(page.getByRole('alert')).toContainText('无法播放');
});

test('a picture that is gone is neither shown nor kept', async ({ page, baseURL }) => {
  await page.goto(`/image/image-preview?url=${baseURL}/uploads/nothing.png`);
  await expect(page.getByText('图片加载失败')).toBeVisible();
  for (const action of ['保存', '分享']) {
    await button(page, action).click();
    await expect(page.getByRole('dialog', { name: `${action}失败` })).toContainText('HTTP 404');
    await button(page, '知道了').click();
  }
  // An address that isn't of the web is treated like having no link, and is not loaded.
  await page.goto('/image/image-preview?url=javascript:alert(1)');
  await expect(page.getByText('无可预览的图片链接')).toBeVisible();
});

test('a video plays on while it fills the window, and can be sought in', async ({
  page,
  account,
  request,
}) => {
  await account.upload('导数.mp4', { body: await asset('videos/introduction.mp4') });
  await page.goto('/files?tab=files');
  await button(page, '导数.mp4').click();
  await expect(page.getByText('类型：video · 文件：导数.mp4')).toBeVisible();
  const video = page.locator('video');
  const time = () => video.evaluate((shown: HTMLVideoElement) => shown.currentTime);
  await expect.poll(time).toBeGreaterThan(0);
  const address = (await video.getAttribute('src')) ?? '';
  // Seeking depends on the server sending parts. These are 1000 bytes from the middle, and the
  // answer must be 206, not 200 with the whole file.
  const part = await request.get(address, { headers: { range: 'bytes=1000-1999' } });
  expect([part.status(), part.headers()['content-type']]).toEqual([206, 'video/mp4']);
  // Paused, so that the time stands still and can be compared exactly at the end. A player built
  // anew on entering or leaving the full window would start from 0 and not from 4.
  await video.evaluate((shown: HTMLVideoElement) => {
    shown.pause();
    shown.currentTime = 4;
  });
  await button(page, '全屏').click();
  await expect(page.getByRole('heading', { name: '导数' })).toBeHidden();
  expect(await video.boundingBox()).toEqual({ x: 0, y: 0, width: 390, height: 844 });
  // Turned before leaving, so that 退出 has to undo both.
  await button(page, '旋转').click();
  await button(page, '退出').click();
  await expect(page.getByRole('heading', { name: '导数' })).toBeVisible();
  expect(await time()).toBe(4);
});

test('the video that comes with the app needs no server', async ({ page }) => {
  const asked: string[] = [];
  // Listens before the page is opened, or the first requests would go unseen.
  page.on('request', (request) => asked.push(request.url()));
  await page.goto('/video/player?localAssetKey=qvlintro1&title=认识翎学&description=一分钟');
  await expect(page.getByRole('heading', { name: '认识翎学' })).toBeVisible();
  await expect(page.getByText('一分钟')).toBeVisible();
  // The width is 0 until the video's metadata has been read, so a positive one means that the file
  // was found and understood.
  const width = () => page.locator('video').evaluate((shown: HTMLVideoElement) => shown.videoWidth);
  await expect.poll(width).toBeGreaterThan(0);
  expect(asked.filter((address) => address.includes('/study/contents'))).toEqual([]);
});

test('only an address of the web is played', async ({ page, baseURL }) => {
  let content: object = {};
  // The handler reads the variable at each request, so setting it anew changes the next reply
  // without another route.
  await page.route('**/study/contents/7', (route) => route.fulfill({ json: { id: 7, ...content } }));
  const player = '/video/player?localAssetKey=gone&contentId=7';
  // None of these is a web address, and all must end in the same message.
  for (const text_content of ['大家好，今天讲极限。', 'javascript:alert(1)', '']) {
    content = { text_content };
    await page.goto(player);
    await expect(page.getByText('当前视频还没有可播放地址')).toBeVisible();
  }
  // A web address that leads to a page and not to a video is shown in a frame, which has no 全屏
  // button.
  content = { title: '公开课', text_content: `${baseURL}/legal/privacy-policy.html` };
  await page.goto(player);
  await expect(page.frameLocator('iframe').getByRole('heading').first()).toBeVisible();
  await expect(button(page, '全屏')).toBeHidden();

  // An id of 0 counts as none given, while a large unknown one is asked for and refused by the
  // server.
  await page.goto('/video/player?contentId=0');
  await expect(page.getByText('缺少视频内容参数')).toBeVisible();
  await page.goto('/video/player?contentId=99999999');
  await expect(page.getByText('内容不存在或无权访问')).toBeVisible();
});

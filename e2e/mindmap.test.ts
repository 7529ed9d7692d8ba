/*
 * Checks the mind map page, whose map is drawn on a canvas and so has no elements to look for. The
 * tests tap at coordinates and compare screenshots, which works once the drawing has come to rest;
 * openMap and still see to that. openMap also replaces the text of the account's map, and hands
 * back a function that reads the stored text from the server. Comparing that text with what the
 * page shows tells saved changes from those that are merely kept as a draft.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import type { ContentItem } from '@/lib/api/library';
import { expect, settled, type signUp, test } from './test';

type Account = Awaited<ReturnType<typeof signUp>>;

/** Everybody begins with a map; here it says something of the test's own. */
async function openMap(page: Page, { ask }: Account, text: string) {
  const [map] = await ask<ContentItem[]>('GET /study/contents?content_format=mindmap');
  // Asks afresh at each call, so it tells what is stored at that moment.
  const told = async () => (await ask<ContentItem>(`GET /study/contents/${map?.id}`)).text_content;
  // The text travels in the query, where a bare # would cut the address off; encoding keeps the
  // headings and line breaks.
  await ask(`PUT /study/contents/${map?.id}?text_content=${encodeURIComponent(text)}`);
  await page.goto(`/mindmap-content?contentId=${map?.id}`);
  // The drawing library takes its time on a busy machine.
  await expect(page.locator('canvas')).toBeVisible({ timeout: 15_000 });
  await still(page);
  return told;
}
/**
 * Compares the last picture of one round with the first of the next, so the pause between polls
 * lies between them. The first round can't succeed, as there is no earlier picture yet.
 */
async function still(page: Page) {
  let before = '';
  await expect
    .poll(async () => {
      const isStill = before === (await look(page));
      before = await look(page);
      return isStill;
    })
    .toBe(true);
}
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const dialog = (page: Page, words: string) => page.getByRole('dialog').filter({ hasText: words });

/** Taps the canvas so far from its left edge, at the height of the root. */
async function tap(page: Page, x: number) {
  const { height } = (await page.locator('canvas').boundingBox()) ?? { height: 0 };
  // Forced, so the click doesn't first check whether something else lies over the canvas.
  await page.locator('canvas').click({ position: { x, y: height / 2 }, force: true });
}
/**
 * As a string, two pictures can be compared for equality directly.
 */
const look = async (page: Page) => (await page.locator('canvas').screenshot()).toString('base64');
/** A map of a root and one child fills the width of the window. */
const [ROOT, CHILD] = [100, 300];

test('a map is changed, outlives a reload, and is saved as headings', async ({ page, account }) => {
  const told = await openMap(page, account, '# 力学\n## 惯性');
  await press(page, '编辑模式');
  await press(page, '加子节点');
  await expect(dialog(page, '请先点击选中节点')).toBeVisible();
  await press(page, '知道了');
  await settled(page);
  await tap(page, CHILD);
  await expect(page.getByRole('textbox')).toHaveValue('惯性');
  // Typed but not confirmed, and still there after the reload, spaces and line break included.
  // Saving later turns this into 牛顿 定律: the ends are trimmed and the break becomes a space,
  // because a heading has to fit on one line.
  await page.getByRole('textbox').fill(' 牛顿\n定律 ');
  await page.reload();
  await expect(page.getByRole('textbox')).toHaveValue(' 牛顿\n定律 ');
  await press(page, '确定');
  await press(page, '编辑模式');
  await tap(page, CHILD);
  await press(page, '取消');
  await press(page, '加同级');
  // The second reload comes with the new node unsaved; that it survives shows in the saved text at
  // the end.
  await page.reload();
  await press(page, '导出PDF');
  await expect(dialog(page, '导出的会是上次保存的脑图')).toBeVisible();
  await press(page, '取消');
  await press(page, '编辑模式');
  // Nothing of the changes may have reached the server before 保存 is pressed.
  expect(await told()).toBe('# 力学\n## 惯性');
  // Two quick presses must still leave a single 已保存 dialog, as the locator below refuses two.
  await page.getByRole('button', { name: '保存' }).dblclick();
  await expect(dialog(page, '已保存')).toBeVisible();
  expect(await told()).toBe('# 力学\n## 牛顿 定律\n## 新节点');
});

test('what a save would lose is told before, and what would be lost by leaving too', async ({
  page,
  account,
}) => {
  // Uses all six heading levels, and ends with a line that isn't a heading and so has no node to
  // live in.
  const text = '# 一\n## 二\n### 三\n#### 四\n##### 五\n###### 六\n原文';
  const told = await openMap(page, account, text);
  await press(page, '编辑模式');
  // With six levels across the window the last one lies near the right edge. The check of its text
  // proves that the tap hit it.
  await tap(page, 360);
  await expect(page.getByRole('textbox')).toHaveValue('六');
  await press(page, '取消');
  // A child of the sixth level would be a seventh, which Markdown has no heading for; a sibling is
  // still allowed.
  await press(page, '加子节点');
  await expect(dialog(page, '最多 6 级')).toBeVisible();
  await press(page, '知道了');
  await press(page, '加同级');

  await press(page, '保存');
  await expect(dialog(page, '标题以外的文字会丢失')).toBeVisible();
  await press(page, '取消');
  await press(page, '返回');
  await press(page, '继续编辑');
  // Neither the cancelled save nor the cancelled leaving may have changed the stored text.
  expect(await told()).toBe(text);

  await press(page, '保存');
  await press(page, '仍要保存');
  await press(page, '知道了');
  // The new sibling follows 六 as the last line, just where the lost text stood, so one replacement
  // describes both changes.
  expect(await told()).toBe(text.replace('原文', '###### 新节点'));
  await press(page, '保存');
  await expect(dialog(page, '已保存')).toBeVisible();
  await press(page, '知道了');
  // All is saved by now, so leaving asks nothing.
  await press(page, '返回');
  await expect(page.getByText('常用功能')).toBeVisible();
});

test('a map is learnt by heart under covers that a right answer lifts', async ({ page, account }) => {
  await openMap(page, account, '# 力学\n## 牛顿第一定律');
  const plain = await look(page);
  await press(page, '全部模糊');
  await expect.poll(() => look(page)).not.toBe(plain);
  await press(page, '开启听写');
  await tap(page, CHILD);
  await page.getByRole('textbox').fill('惯性');
  await press(page, '提交');
  await expect(dialog(page, '参考答案：牛顿第一定律')).toBeVisible();
  await press(page, '知道了');
  // Differs from the map in its digit, its spaces and its full stop, and must still count as
  // right.
  await page.getByRole('textbox').fill('牛顿第 1 定律。');
  await press(page, '提交');
  await expect(page.getByRole('dialog')).toBeHidden();
  // One right answer brings back the very first picture, so the root had no cover of its own.
  await expect.poll(() => look(page)).toBe(plain);
});

test('fingers fold a map and zoom it about themselves; two taps show it whole again', async ({
  page,
  account,
}) => {
  await openMap(page, account, '# 力学\n## 惯性\n## 动量');
  const whole = await look(page);
  await tap(page, 164);
  await expect.poll(() => look(page)).not.toBe(whole);
  // Otherwise the next would be the second of two taps, or meet what is still on its way.
  await page.waitForTimeout(300);
  await still(page);
  // The tap at 164 changed the map and this one restores it: the place to tap moves when the map
  // is drawn anew.
  await tap(page, 276);
  await expect.poll(() => look(page)).toBe(whole);

  // Playwright's own touchscreen taps with one finger, so two are sent through the browser's
  // debugging protocol, which needs Chromium.
  const fingers = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: xs.map((x, id) => ({ x, y: 440, id })) });
  async function pinch() {
    // The fingers land one after the other. They go from 20 pixels apart (90 and 110) to 100 apart
    // (50 and 150), with ROOT in the middle all along.
    await touch('touchStart', ROOT - 10);
    await touch('touchStart', ROOT - 10, ROOT + 10);
    await touch('touchMove', ROOT - 50, ROOT + 50);
    // No positions are given, as no finger is left on the glass.
    await touch('touchEnd');
    await expect.poll(() => look(page)).not.toBe(whole);
  }
  await pinch();
  await tap(page, 5);
  await tap(page, 5);
  await expect.poll(() => look(page)).toBe(whole);

  await pinch();
  await press(page, '编辑模式');
  // The zoom went about the middle of the fingers, so the root is still found where it was before.
  await tap(page, ROOT);
  await expect(page.getByRole('textbox')).toHaveValue('力学');
});

test('a map is taken home whole, however it is shown', async ({ page, account }) => {
  await openMap(page, account, '# 力学\n## 惯性');
  async function take(name: string) {
    const download = page.waitForEvent('download');
    await press(page, name);
    const file = await download;
    await press(page, '知道了');
    return { name: file.suggestedFilename(), bytes: await readFile(await file.path(), 'base64') };
  }
  const whole = await take('导出为PNG');
  await press(page, '放大');
  // The exported picture must be the same to the byte after zooming, so it can't be a copy of what
  // the window shows.
  expect((await take('导出为PNG')).bytes).toBe(whole.bytes);
  for (const format of ['PDF', 'OPML', 'XMind'])
    expect((await take(`导出${format}`)).name).toBe(`学习方法脑图.${format.toLowerCase()}`);
});

test('in an upright window a map lies on its side with all that asks over it, until it is left', async ({
  page,
  account,
}) => {
  await openMap(page, account, '# 力学\n## 惯性');
  await press(page, '横屏查看');
  await settled(page);
  await press(page, '开启听写');
  await press(page, '全部模糊');
  await still(page);
  const { x, y, width, height } = (await page.locator('canvas').boundingBox()) ?? {
    x: 0,
    y: 0,
    width: 0,
    height: 0,
  };
  // On its side, the map runs from top to bottom. The child therefore lies below the middle, and
  // across the width in the centre, where an upright map would have it to the right.
  await page.mouse.click(x + width / 2, y + 0.62 * height);
  /** Its words run from top to bottom. */
  const lies = async (name: string) => {
    const box = await page.getByRole('button', { name, exact: true }).boundingBox();
    return box !== null && box.height > box.width;
  };
  await page.getByRole('textbox').fill('重力');
  expect(await lies('提交')).toBe(true);
  await press(page, '提交');
  await expect(dialog(page, '参考答案：惯性').last()).toBeVisible();
  expect(await lies('知道了')).toBe(true);
  await press(page, '知道了');
  await press(page, '取消');
  await settled(page);
  await press(page, '返回');
  await expect(page.locator('canvas')).toBeHidden();
  // The turn is made on the body, which outlives the map's page; left in place, it would turn
  // whatever is shown next.
  expect(await page.locator('body').evaluate(({ style }) => style.transform)).toBe('');
});

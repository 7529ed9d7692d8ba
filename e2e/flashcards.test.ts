/*
 * Plays flashcard rounds in the browser for a fresh account and then asks the server whether it
 * recorded the same thing. Each test gets the deck's id from ownDeck and opens the deck through
 * /anki, which can show its chapters, or at /anki/flashcard, which goes straight to the cards.
 * Answers are given by pressing buttons under their visible names, and `sessions` reads back the
 * rows that came of it. Where leaving a page sends the report, the rows are polled, because
 * nothing on the screen tells when it has arrived.
 */
import type { Page } from '@playwright/test';
import type { StudySessionRow } from '@/lib/api/study-records';
import { button, expect, type signUp, test } from './test';

type Account = Awaited<ReturnType<typeof signUp>>;

/** Everybody begins with a deck of ten cards in three chapters. */
async function ownDeck({ ask }: Account) {
  // Looks into the first folder only. If no flashcard deck lies there the result is 0, so a
  // missing deck shows itself on the page that is opened with that id, not here.
  const [folder] = await ask<{ id: number }[]>('GET /study/folders');
  const inside = await ask<{ id: number; content_format: string }[]>(
    `GET /study/contents?folder_id=${folder?.id}`,
  );
  return inside.find(({ content_format }) => content_format === 'flashcard')?.id ?? 0;
}
const sessions = ({ ask }: Account) => ask<StudySessionRow[]>('GET /study/sessions');

/**
 * Exact, because names contain one another: 下一张 is also part of 已掌握 下一张, and a loose match would
 * find two buttons, which Playwright refuses to click.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const [KNOWN, UNKNOWN, SKIP] = ['已掌握 下一张', '不熟悉 待复习', '跳过 · 稍后再记 不计入掌握/未掌握'];
const place = (page: Page, text: string) => page.getByText(text, { exact: true });
/**
 * Stays inside the dialog, so a button of the same name on the page beneath can't be hit.
 */
const answerDialog = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).click();

test('a chapter is studied to its end, and every screen agrees on what is known', async ({
  page,
  account,
}) => {
  const id = await ownDeck(account);
  await page.goto(`/anki?contentId=${id}`);
  await expect(page.getByText('共 3 个分组 · 10 张卡片')).toBeVisible();
  await button(page, '记忆').click();
  // Four answers end this chapter: 2 known, 1 unknown, 1 skipped. The skipped card counts in the
  // total but is neither right nor wrong, so the score is 2 of 4, which is 50.
  for (const result of [KNOWN, UNKNOWN, SKIP, KNOWN]) {
    // Here a card is turned before it is judged; the rounds under the 背卡 tab below answer without
    // turning.
    await press(page, '翻面');
    await press(page, result);
  }
  await expect(page.getByText('闪卡学习完成')).toBeVisible();
  await expect(page.getByText('50 分')).toBeVisible();
  // The time depends on when the test runs, so its form alone is compared.
  await expect(page.getByRole('dialog', { name: '下次复习' })).toContainText(
    /本卡建议复习时间：\d+\/\d+ \d\d:\d\d/,
  );
  await answerDialog(page, '知道了');
  // An array in toMatchObject must also agree in length, so this proves that there is exactly one
  // session.
  expect(await sessions(account)).toMatchObject([
    { total_count: 4, correct_count: 2, wrong_count: 1, skip_count: 1, score: 50, is_completed: true },
  ]);
  expect(await account.ask('GET /study/unknown-flashcards/count')).toEqual({ count: 1 });

  await press(page, '只复习未掌握 (1张)');
  await expect(place(page, '1/1')).toBeVisible();
  await press(page, '返回');
  // Skipping is not studying: 2 known and 1 unknown make 3 of the 4 cards.
  await expect(page.getByText('已掌握 2 · 已学习 3 · 共 4 张')).toBeVisible();
});

test('a round outlives a reload, and who leaves it and comes back goes on: it counts once', async ({
  page,
  account,
}) => {
  const id = await ownDeck(account);
  await page.goto(`/anki/flashcard?contentId=${id}`);
  await page.getByRole('tab', { name: '背卡' }).click();
  await press(page, KNOWN);
  await press(page, UNKNOWN);
  // Goes back to the second card and judges it anew. The new answer must replace the old one, so
  // ✓1 ✗1 becomes ✓2 ✗0 and not ✓2 ✗1.
  await press(page, '上一张');
  await press(page, KNOWN);
  await expect(page.getByText('✓2 ✗0')).toBeVisible();
  await press(page, '答题卡');
  // Jumps back to a card that has its answer already, so the reload has to keep the position as
  // well as the answers.
  await page.getByRole('button', { name: '2 已掌握' }).click();
  await expect(place(page, '2/10')).toBeVisible();
  await page.reload();
  await expect(page.getByText('✓2 ✗0')).toBeVisible();
  await expect(place(page, '2/10')).toBeVisible();
  await press(page, '返回');
  await expect
    .poll(() => sessions(account))
    .toMatchObject([{ total_count: 2, correct_count: 2, is_completed: false }]);

  // The address now has a title parameter as well, yet the round of the same deck has to be found
  // again.
  await page.goto(`/anki/flashcard?contentId=${id}&title=`);
  await expect(page.getByText('✓2 ✗0')).toBeVisible();
  await page.getByRole('tab', { name: '背卡' }).click();
  // Leaves the second card, which is answered, so that the next press adds an answer instead of
  // replacing one: 2 right and 1 wrong make 3, still in a single row.
  await press(page, '下一张');
  await press(page, UNKNOWN);
  await press(page, '返回');
  await expect
    .poll(() => sessions(account))
    .toMatchObject([{ total_count: 3, correct_count: 2, wrong_count: 1, is_completed: false }]);
});

test('a round is not lost with its tab, and counts once where it goes on', async ({ page, account }) => {
  const address = `/anki/flashcard?contentId=${await ownDeck(account)}`;
  await page.goto(address);
  await page.getByRole('tab', { name: '背卡' }).click();
  await press(page, KNOWN);
  await press(page, UNKNOWN);
  // Leaves by address, without the page's own 返回, so the report can't depend on that button.
  await page.goto('/preview');
  const told = { correct_count: 1, wrong_count: 1, is_completed: false };
  await expect.poll(() => sessions(account)).toMatchObject([told]);

  await page.goBack();
  await expect(page.getByText('✓1 ✗1')).toBeVisible();
  await page.getByRole('tab', { name: '背卡' }).click();
  await press(page, KNOWN);
  await expect(page.getByText('✓2 ✗1')).toBeVisible();
  // The second tab is opened before the first is closed and shares its storage and cookies. The
  // last answer may therefore reach the server from either of them; what counts is one row with 2
  // right and 1 wrong.
  const next = await page.context().newPage();
  await page.close();
  await next.goto('/preview');
  await expect.poll(() => sessions(account)).toMatchObject([{ ...told, correct_count: 2 }]);
});

test('a deck without chapters leads home, also after a reload', async ({ page, account }) => {
  // Passes on the real answer with its groups emptied: the cards stay and just the chapters are
  // gone. The route stays in force over the reload.
  await page.route('**/flashcards*', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), groups: [] } });
  });
  await page.goto(`/anki?contentId=${await ownDeck(account)}`);
  await expect(place(page, '1/10')).toBeVisible();
  await page.reload();
  await expect(place(page, '1/10')).toBeVisible();
  await press(page, '返回');
  await expect(page.getByRole('tab', { name: '首页' })).toBeVisible();
});

test('a round that ends without a connection is reported once there is one', async ({ page, account }) => {
  await page.goto(`/anki?contentId=${await ownDeck(account)}`);
  await button(page, '做题').click();
  await page.getByRole('tab', { name: '背卡' }).click();
  // Cut off only after the deck has loaded, since opening the page needs the server.
  await page.context().setOffline(true);
  for (const result of [KNOWN, UNKNOWN, KNOWN]) await press(page, result);
  await expect(page.getByText('闪卡学习完成')).toBeVisible();
  await press(page, '返回');
  await expect(page.getByText('3 张的作答待同步')).toBeVisible();
  await page.context().setOffline(false);
  // The page beneath was there before the report.
  await expect(page.getByText('已掌握 2 · 已学习 3 · 共 3 张')).toBeVisible();
  // Waiting until the hint is gone means that the report is through, so one read of the sessions
  // is enough below.
  await expect(page.getByText('待同步')).toBeHidden();
  expect(await sessions(account)).toMatchObject([{ total_count: 3, correct_count: 2, is_completed: true }]);
});

test('cards follow the finger, and are read aloud as they come', async ({ page, account }) => {
  const heard: string[] = [];
  await page.exposeFunction('hear', (text: string) => heard.push(text));
  await page.addInitScript(() => {
    const { hear } = window as unknown as { hear: (text: string) => void };
    const speechSynthesis = { speak: ({ text }: SpeechSynthesisUtterance) => hear(text), cancel() {} };
    Object.defineProperty(window, 'speechSynthesis', { value: speechSynthesis });
  });
  await page.goto(`/anki/flashcard?contentId=${await ownDeck(account)}`);
  await page.getByRole('tab', { name: '听卡' }).click();
  // Compares the whole list: the first card is read once, question and answer together. It polls
  // because calls to an exposed function arrive asynchronously.
  await expect.poll(() => heard).toEqual(['遗忘的速度有什么规律？。答案：先快后慢']);
  const swipe = async (dx: number) => {
    await page.mouse.move(200, 400);
    await page.mouse.down();
    // Ten steps give the page a run of move events, as a finger would, instead of one jump. A
    // negative dx drags to the left and brings the next card.
    await page.mouse.move(200 + dx, 400, { steps: 10 });
    await page.mouse.up();
  };
  await swipe(-150);
  // A ratio of 1 waits until the counter is wholly in view, that is, until the slide has come to
  // rest.
  await expect(place(page, '2/10')).toBeInViewport({ ratio: 1 });
  await expect.poll(() => heard.at(-1)).toMatch(/^什么是间隔重复？/);
  // The finger has turned no card by the way.
  await expect(page.getByText('听卡 · 朗读')).toBeVisible();
  await expect(page.getByText('什么是间隔重复？')).toBeVisible();
  await swipe(150);
  await expect(place(page, '1/10')).toBeInViewport({ ratio: 1 });
});

test('a star turns with the server’s word, and the deck goes home as a card package', async ({
  page,
  account,
}) => {
  await page.goto(`/anki/flashcard?contentId=${await ownDeck(account)}`);
  await page.route('**/study/favorites', (route) => route.fulfill({ status: 500, json: { detail: '不行' } }));
  await press(page, '收藏');
  await answerDialog(page, '知道了');
  // After the refusal the button still bears its old name and can be pressed again; a star set too
  // early would be called 已收藏.
  await expect(page.getByRole('button', { name: '收藏', exact: true })).toBeEnabled();
  await page.unroute('**/study/favorites');
  await press(page, '收藏');
  await expect(page.getByRole('button', { name: '已收藏', exact: true })).toBeVisible();
  // Moves off the first card, so that the jump from the answer sheet back to 1/10 can be seen.
  await press(page, '下一张');
  await press(page, '答题卡');
  await press(page, '1 未翻 已收藏');
  await expect(place(page, '1/10')).toBeVisible();

  // Listens before the click and awaits afterwards, otherwise a quick download could be over
  // before anybody waits for it.
  const download = page.waitForEvent('download');
  await press(page, '导出卡盒');
  await answerDialog(page, 'Anki（.apkg）');
  expect((await download).suggestedFilename()).toBe('学习方法小卡.apkg');
});

test('a deck that can’t be loaded says so, and comes with the next try', async ({ page, account }) => {
  const id = await ownDeck(account);
  // An aborted request looks like a broken connection, not like a refusal by the server, hence the
  // message about the network.
  await page.route('**/flashcards*', (route) => route.abort());
  await page.goto(`/anki/flashcard?contentId=${id}`);
  await expect(page.getByRole('alert')).toContainText('网络请求失败');
  await page.unroute('**/flashcards*');
  await press(page, '重试');
  await expect(place(page, '1/10')).toBeVisible();
  // Without a contentId there is nothing to load, and the page has to name that cause instead.
  await page.goto('/anki/flashcard');
  await expect(page.getByRole('alert')).toContainText('缺少内容参数');
});

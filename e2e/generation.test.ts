/*
 * Exercises the making of study material in the background: a PDF is uploaded, tasks are begun
 * from its page, and a notice tells when they have ended. openDocument and make start the work,
 * expectNews waits for the notice and `closed` puts it away. The tests vary what happens
 * meanwhile: the learner is elsewhere, is answering, cancels, loses the server or signs out. Since
 * a notice may come only once and only at a fitting moment, several tests first make sure that the
 * task has ended, or wait past the next query, before they expect no notice.
 */
import type { Page } from '@playwright/test';
import PDFDocument from 'pdfkit';
import { button, expect, newPhone, settled, type signUp, test } from './test';

/**
 * The standard fonts of PDFKit have no Chinese characters. The path is relative to the directory
 * in which the tests are started.
 */
const FONT = 'node_modules/@expo-google-fonts/noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf';
/**
 * Each page has words of its own, so a result betrays its source: 细胞膜 stands on page 1 alone, 呼吸
 * on page 3 alone.
 */
const PAGES = [
  ['第一章 细胞', '细胞膜控制物质进出细胞。基因是指有遗传效应的DNA片段。除病毒外，生物体都由细胞构成。'],
  ['第二章 光合作用', '光反应发生在类囊体薄膜上。光合作用是指绿色植物利用光能制造有机物的过程。'],
  ['第三章 呼吸作用', '有氧呼吸主要在线粒体中进行。呼吸作用是指细胞分解有机物、释放能量的过程。'],
] as const;

async function pdf() {
  // The loop adds a page for each entry; with the automatic first page there would be 4, the first
  // of them blank, and the range 2–3 would mean other text.
  const paper = new PDFDocument({ size: 'A5', font: FONT, autoFirstPage: false });
  for (const [heading, text] of PAGES) paper.addPage().fontSize(20).text(heading).fontSize(11).text(text);
  // Has to come before toArray, which waits for the end of the stream.
  paper.end();
  return Buffer.concat(await paper.toArray());
}

type Account = Awaited<ReturnType<typeof signUp>>;

/** A task takes some seconds, and the app asks after it every three. */
const expectNews = (page: Page, text: string | RegExp) =>
  expect(news(page)).toContainText(text, { timeout: 15_000 });
/**
 * Declared below its first mention, which works because expectNews is not called before the module
 * has been read.
 */
const news = (page: Page) => page.getByRole('dialog', { name: '生成完成' });
const closed = (page: Page) => news(page).getByRole('button', { name: '稍后查看' }).click();

async function openDocument(page: Page, account: Account) {
  const { id } = await account.upload('生物.pdf', { body: await pdf() });
  await page.goto('/files');
  await button(page, '生物.pdf').click();
  await expect(page.getByText('3页 · ')).toBeVisible();
  return id;
}

/** Begins one of the things that the document page offers. */
async function make(page: Page, what: string, pages?: [start: string, end: string]) {
  await button(page, what).click();
  if (pages) {
    await page.getByLabel('起始页码').fill(pages[0]);
    await page.getByLabel('结束页码').fill(pages[1]);
  }
  // Returns as soon as the task is accepted, not when it is done; whoever needs the result waits
  // with expectNews.
  await button(page, '确认生成').click();
  await button(page, '知道了').click();
}

test('a quiz of some pages is announced wherever the learner is, and lies with its document', async ({
  page,
  account,
}) => {
  const id = await openDocument(page, account);
  await button(page, '习题').click();
  // A range that runs backwards, 3 to 2, must be refused before any task begins. The form is then
  // cancelled, since `make` opens it afresh.
  await page.getByLabel('起始页码').fill('3');
  await page.getByLabel('结束页码').fill('2');
  await button(page, '确认生成').click();
  await expect(page.getByText('起始页码不能大于结束页码')).toBeVisible();
  await button(page, '知道了').click();
  await button(page, '取消').click();
  await make(page, '习题', ['2', '3']);
  await expect(page.getByText('生成任务进行中')).toBeVisible();
  await expect(page.getByText('生物 - 习题（第 2–3 页）')).toBeVisible();

  // Leaves the document, so that the notice has to appear on another page.
  await button(page, '返回').click();
  await expectNews(page, /「生物 - 习题（第 2–3 页）」已生成 \d+ 道练习题/);
  await closed(page);
  await button(page, '生物.pdf').click();
  await expect(page.getByRole('radio', { name: '练习题 1' })).toBeVisible();
  await expect(page.getByText('生成任务进行中')).toBeHidden();
  await expect(news(page)).toBeHidden();

  // Follows the result from the document to the quiz, from there to its question bank and on to
  // the questions. As one string, they can be searched whatever field a word stands in.
  const [quiz] = await account.ask<{ id: number }[]>(`GET /study/contents/${id}/derived`);
  const { bank_id } = await account.ask<{ bank_id: number }>(`GET /study/contents/${quiz?.id}/quiz-routing`);
  const questions = JSON.stringify(await account.ask(`GET /question-banks/${bank_id}/items`));
  expect(questions).toContain('呼吸');
  expect(questions).not.toContain('细胞膜');
});

test('whoever is answering hears of it once they have left', async ({ page, account }) => {
  await openDocument(page, account);
  const [text] = await account.ask<{ id: number }[]>('GET /study/contents?content_format=cloze');
  await make(page, '记忆卡');
  // Set up before the exercise opens, so that no answer is missed. Awaiting it below proves that
  // the task has ended while the learner is still answering; otherwise the hidden notice would
  // mean nothing.
  const hasHeard = page.waitForResponse(
    async (answer) =>
      answer.url().includes('/generate/tasks') && (await answer.text()).includes('"completed"'),
  );
  await page.goto(`/study_detail/cloze?contentId=${text?.id}`);
  await page.getByRole('textbox').fill('慢');
  await hasHeard;
  await button(page, '确认答案').click();
  await expect(page.getByText('回答正确')).toBeVisible();
  await expect(news(page)).toBeHidden();
  await button(page, '返回').click();
  await expectNews(page, '生物 - 记忆卡');
});

test('whoever picks the next source hears of all results at once when they have left', async ({
  page,
  account,
}) => {
  test.slow();
  await openDocument(page, account);
  await make(page, '记忆卡');
  await make(page, '思维导图');
  // Holds addresses, so a finished task that is asked about twice counts once, and two tasks give
  // a size of 2.
  const ended = new Set<string>();
  page.on('response', async (answer) => {
    // The closing slash picks out queries about a single task and leaves out the list of tasks.
    if (!answer.url().includes('/generate/tasks/')) return;
    // A body can no longer be read once the page has moved on; such an answer counts as not
    // finished.
    const told = await answer.text().catch(() => '');
    if (told.includes('"completed"')) ended.add(answer.url());
  });
  await page.goto('/ai-create?activeTab=upload');
  await button(page, '点击上传资料').click();
  await button(page, '从我的文件中选择').click();
  await expect(page.getByRole('heading', { name: '选择我的文件' })).toBeVisible();
  await expect.poll(() => ended.size, { timeout: 20_000 }).toBe(2);
  await settled(page);
  await expect(news(page)).toBeHidden();
  await button(page, '返回').click();
  await expectNews(page, '生物 - 记忆卡');
  await news(page).getByRole('button', { name: '生物 - 思维导图' }).click();
  await expect(page).toHaveURL(/mindmap-content/);
  await expect(news(page)).toBeHidden();
});

test('results open from their notice, from their document and from the history', async ({
  page,
  account,
}) => {
  test.slow();
  await openDocument(page, account);
  // Kept because each round ends on a viewer, and the next has to begin at the document again.
  const document = page.url();
  for (const [what, name, viewer] of [
    ['知识大纲', '生物 - 知识大纲', /\/text-content/],
    ['习题', '生物 - 习题', /\/question-bank\/practice/],
  ] as const) {
    await page.goto(document);
    await make(page, what);
    await expectNews(page, name);
    await news(page).getByRole('button', { name: '立即查看' }).click();
    await expect(page).toHaveURL(viewer);
    const unread = () => account.ask('GET /users/me/notifications/unread-count');
    // Opening the result from its notice must also mark it as read at the server.
    await expect.poll(unread, 'who has seen it').toEqual({ unread_count: 0 });
    // The wording of a result isn't fixed, so any one of these words from the subject will do.
    // `first` is needed because several places may match.
    await expect(page.getByText(/细胞|光合|呼吸|叶绿体|类囊体|能量|遗传|植物/).first()).toBeVisible();
    // The same result must open from two more places: by its name at the document, and by 查看「…」 in
    // the history.
    for (const [place, row] of [
      [document, name],
      ['/task-history', `查看「${name}」`],
    ] as const) {
      await page.goto(place);
      await button(page, row).click();
      await expect(page).toHaveURL(viewer);
    }
  }
});

test('of two tasks one is cancelled, and the other is still announced', async ({ page, account }) => {
  test.slow();
  await openDocument(page, account);
  await make(page, '记忆卡');
  await make(page, '思维导图');
  await page.goto('/ai-create');
  await button(page, '展开后台生成任务列表').click();
  await button(page, '取消「生物 - 思维导图」').click();
  await button(page, '确定取消').click();
  await expect(button(page, '取消「生物 - 思维导图」')).toBeHidden();
  await expectNews(page, '记忆卡');
  await closed(page);
  await expect(page.getByText('后台生成中')).toBeHidden();
  // More than one round of three seconds, so a cancelled task would have been announced by now if
  // it still were to be.
  await page.waitForTimeout(3500);
  await expect(news(page)).toBeHidden();
});

test('while the server is away the panel says so, and afterwards the task ends once', async ({
  page,
  account,
}) => {
  await openDocument(page, account);
  await make(page, '知识大纲');
  await page.goto('/ai-create');
  await button(page, '展开后台生成任务列表').click();
  // Cuts off every call to the API while the page stays open, so the panel has to live with
  // failing queries and recover by itself.
  await page.route('**/api/**', (route) => route.abort());
  await expect(page.getByText('网络不稳定，正在重试')).toBeVisible();
  await page.unroute('**/api/**');
  await expectNews(page, '知识大纲');
  await closed(page);
  // Leaves time for another query after the notice was closed; the same ending must not be told
  // again.
  await page.waitForTimeout(3500);
  await expect(news(page)).toBeHidden();
});

test('the next person sees nothing of the tasks of the last', async ({ page, account }) => {
  await openDocument(page, account);
  // The task is left running on purpose: it may end after its owner has signed out.
  await make(page, '内容摘要');
  await button(page, '返回').click();
  await button(page, '返回').click();
  // Home shows newcomers where to begin.
  await button(page, '跳过').click();
  await page.getByRole('tab', { name: '我的' }).click();
  await button(page, '退出登录').click();
  await button(page, '退出').click();

  await button(page, '手机号登录').click();
  await button(page, '同意').click();
  // A new number makes a new account, which is why a subject has to be chosen before the start.
  await page.getByLabel('手机号', { exact: true }).fill(newPhone());
  await button(page, '下一步').click();
  await page.getByLabel('验证码').fill('123456');
  await page.getByRole('radio', { name: '法考' }).click();
  await button(page, '开始学习之旅').click();
  await expect(page.getByText('常用功能')).toBeVisible();
  // Room for two queries of three seconds each, in which a leftover task of the last person would
  // come up.
  await page.waitForTimeout(6000);
  await expect(news(page)).toBeHidden();
  await page.goto('/task-history');
  await expect(page.getByText('暂无生成任务')).toBeVisible();
});

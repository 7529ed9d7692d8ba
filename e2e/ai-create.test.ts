import type { Page } from '@playwright/test';
import { button, expect, test } from './test';

const TEXT = `# 光合作用
光合作用在叶绿体中进行，叶绿体含有叶绿素和类胡萝卜素。光反应发生在类囊体薄膜上。
暗反应在叶绿体基质中进行。光合作用是指绿色植物利用光能制造有机物的过程。`;

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name });

/** Has a file of the phone picked on the tab that is open. */
async function pick(page: Page, name: string, text = TEXT) {
  await button(page, '点击上传资料').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, '从手机文件中上传').click();
  await (await chooser).setFiles({ name, mimeType: 'application/octet-stream', buffer: Buffer.from(text) });
}

test('a file becomes what the tab makes on which it was picked, is announced once and opens', async ({
  page,
}) => {
  await page.goto('/ai-create?activeTab=flashcard');
  await page.route('**/attachments/*', async (route) => {
    await page.getByRole('tab', { name: '出题' }).click();
    await route.continue();
  });
  await pick(page, '生物.上册.md');
  await expect(dialog(page, '生成记忆卡')).toBeVisible();
  await button(page, '确认生成').click();
  await button(page, '知道了').click();
  await expect(dialog(page, '生成完成')).toContainText('「生物.上册 - 记忆卡」', { timeout: 15_000 });
  await dialog(page, '生成完成').getByRole('button', { name: '立即查看' }).click();
  await expect(page).toHaveURL(/anki\/flashcard/);
  await page.goBack();
  await expect(button(page, '生物.上册 - 记忆卡')).toBeVisible();
  await expect(dialog(page, '生成完成')).toBeHidden();
});

test('what may not be uploaded is refused, and nothing of it stays', async ({ page, account }) => {
  await page.goto('/ai-create?activeTab=upload');
  await pick(page, '录音.mp3');
  await expect(dialog(page, '不支持的格式')).toContainText('当前 Tab 支持：PDF、');
  await button(page, '知道了').click();

  const refusal = {
    error: '文件超过允许的大小',
    error_code: 'UPLOAD_FILE_TOO_LARGE',
    limit_bytes: 1024 ** 2,
  };
  // The limit was lowered since the app asked for it, once before the upload and once right after it.
  for (const call of ['**/attachments/presign', '**/contents/from-url']) {
    await page.route(call, (route) =>
      route.fulfill({ status: 413, json: { ...refusal, detail: refusal.error } }),
    );
    await pick(page, '讲义.md');
    await expect(dialog(page, '文件超出上限')).toContainText('文件超过允许的大小');
    await button(page, '知道了').click();
    await page.unroute(call);
  }
  await expect(button(page, '点击上传资料')).toBeEnabled();
  expect(await account.ask('GET /study/folders?all=true&sub_type=upload_set')).toEqual([]);
});

test('what couldn’t begin is asked about again, with what was chosen for the same file', async ({
  page,
  account,
}) => {
  for (const [tab, call, sheet] of [
    ['flashcard', '**/generate/flashcard/async', '生成记忆卡'],
    ['course', '**/course-workflow/create/async*', '生成课程'],
  ] as const) {
    await page.goto(`/ai-create?activeTab=${tab}`);
    const refusal = { status: 503, json: { detail: '模型暂时不可用' } };
    await page.route(call, (route) => route.fulfill(refusal), { times: 1 });
    await pick(page, `${tab}.md`);
    const name = dialog(page, sheet).getByRole('textbox', { name: /名称/ });
    if (tab === 'flashcard') {
      await name.fill('期中复习');
      await button(page, '确认生成').click();
    }
    await expect(dialog(page, '生成失败')).toContainText('模型暂时不可用');
    await button(page, '知道了').click();
    await expect(name).toHaveValue(tab === 'flashcard' ? '期中复习' : '');
    await button(page, '确认生成').click();
    await expect(dialog(page, '任务已创建')).toBeVisible();
  }
  expect(await account.ask('GET /study/folders?all=true&sub_type=upload_set')).toHaveLength(2);
});

test('a file that is brought again after a failure lies in one folder, with what was chosen', async ({
  page,
  account,
}) => {
  await page.goto('/ai-create?activeTab=flashcard');
  const refusal = { status: 503, json: { detail: '模型暂时不可用' } };
  await page.route('**/generate/flashcard/async', (route) => route.fulfill(refusal), { times: 1 });
  await pick(page, '呼吸.md');
  const name = dialog(page, '生成记忆卡').getByRole('textbox', { name: /名称/ });
  await name.fill('期中复习');
  await button(page, '确认生成').click();
  await button(page, '知道了').click();
  await button(page, '取消').click();
  await pick(page, '呼吸.md');
  await expect(name).toHaveValue('期中复习');
  const [folder, ...others] = await account.ask<{ id: number }[]>(
    'GET /study/folders?all=true&sub_type=upload_set',
  );
  expect(others).toEqual([]);
  expect(await account.ask(`GET /study/contents?folder_id=${folder?.id}`)).toHaveLength(1);
});

test('every link to a tab counts, and none overrides a later choice', async ({ page }) => {
  const open = (name: string) => page.getByRole('tab', { name, selected: true });
  await page.goto('/ai-create?activeTab=upload');
  await expect(open('出题')).toBeVisible();
  await page.getByRole('tab', { name: 'AI 伴学课' }).click();
  await expect(open('AI 伴学课')).toBeVisible();
  await button(page, '点击上传资料').click();
  await button(page, '从百度网盘导入').click();
  await page.goBack();
  await expect(open('AI 伴学课')).toBeVisible();
  await expect(dialog(page, '上传资料，生成结构化课程')).toBeHidden();
});

test('the chosen parts of a video become a course, and a refusal leaves the link as it was', async ({
  page,
}) => {
  await page.goto('/ai-create?activeTab=course');
  await button(page, '点击上传资料').click();
  await button(page, '从 B 站链接导入').click();
  const link = page.getByRole('textbox', { name: '粘贴链接' });
  await link.fill('https://example.com/video/1');
  await button(page, '解析').click();
  await expect(page.getByRole('alert')).toContainText('请输入有效的 B 站视频链接');
  await link.fill('看看 https://www.bilibili.com/video/BV1dZ4y1c7Lt');
  await link.press('Enter');
  await page.getByRole('checkbox', { name: '串联和并联' }).click();
  const refused = { success: false, error: '导入太频繁' };
  await page.route('**/import-course', (route) => route.fulfill({ json: refused }), { times: 1 });
  await button(page, '导入为伴学课程，共 4 个节点').click();
  await expect(page.getByRole('alert')).toContainText(refused.error);
  await button(page, '导入为伴学课程，共 4 个节点').click();
  await button(page, '去看看').click();
  await expect(page.getByText('共 4 个小节')).toBeVisible();
});

test('a podcast becomes questions to read along with; its link stays while the sheet is closed', async ({
  page,
}) => {
  await page.goto('/ai-create?activeTab=video-podcast');
  const open = button(page, '点击粘贴单条 B 站 / 小宇宙链接');
  await open.click();
  const link = page.getByRole('textbox', { name: '粘贴单条链接' });
  await link.fill('https://www.xiaoyuzhoufm.com/episode/6578f0c2a1d94e0b7c3e51aa');
  await button(page, '解析').click();
  await expect(page.getByText('主播：备考慢谈')).toBeVisible();
  await button(page, '关闭').click();
  await page.getByRole('tab', { name: '答疑' }).click();
  await page.getByRole('tab', { name: '音视频快读' }).click();
  await open.click();
  const begin = button(page, '生成问题导览');
  const none = { success: true };
  await page.route('**/import-single-content', (route) => route.fulfill({ json: none }), { times: 1 });
  await begin.click();
  await expect(page.getByRole('alert')).toContainText('导入失败，请稍后重试');
  await begin.click();
  await button(page, '知道了').click();
  const ended = (what: string) => dialog(page, '生成完成').filter({ hasText: what });
  await ended('问题导览').getByRole('button', { name: '立即查看' }).click({ timeout: 20_000 });
  await expect(page).toHaveURL(/question-study/);
  // That its words were written down was a step on the way, of which nobody is told any more.
  await page.waitForTimeout(4000);
  await expect(ended('文字稿')).toBeHidden();
});

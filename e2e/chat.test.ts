import type { Page, WebSocketRoute } from '@playwright/test';
import { button, expect, settled, test } from './test';

const message = '消息';
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name });

test('a reply outlives a lost connection, and the conversation is found again', async ({ page }) => {
  let socket: WebSocketRoute | undefined;
  await page.routeWebSocket(/\/ws\/agent\//, (opened) => {
    const server = opened.connectToServer();
    socket = opened;
    opened.onClose(() => server.close());
  });
  await page.goto('/agent-list');
  await button(page, '学习规划助手').click();
  const box = page.getByRole('textbox', { name: message });
  await box.fill('制定计划，每天 40 分钟');
  await button(page, '发送消息').click();
  await expect(page.getByText(/4 周的安排/)).toBeVisible();
  await socket?.close();
  await box.fill('还没说完');
  await expect(page.getByText(/回答$/)).toBeVisible({ timeout: 10_000 });
  await expect(box).toHaveValue('还没说完');
  await page.reload();
  await expect(page.getByText('制定计划，每天 40 分钟')).toBeVisible();
  await expect(box).toHaveValue('还没说完');
});

test('what an assistant proposes goes into the calendar, or the card says that it didn’t', async ({
  page,
  account,
}) => {
  await page.goto('/calendar');
  await button(page, 'AI 帮我排').click();
  await button(page, '发送消息').click();
  const add = button(page, '加入日历');
  await expect(add).toBeVisible({ timeout: 10_000 });
  await page.route(
    '**/chat/cards/**',
    (route) => route.fulfill({ status: 500, json: { detail: '日历暂时写不进去' } }),
    {
      times: 1,
    },
  );
  await add.click();
  await expect(dialog(page, '操作失败')).toContainText('日历暂时写不进去');
  await button(page, '知道了').click();
  // The second press finds the way to the calendar in the button's place.
  await add.dblclick();
  await expect(page.getByText('✅ 已加入日历')).toBeVisible();
  await expect
    .poll(async () => (await account.ask<unknown[]>('GET /schedules/schedules')).length)
    .toBeGreaterThan(1);
});

test('a file goes along with a question; one that is too large is refused with the reason', async ({
  page,
}) => {
  await page.goto('/agent-chat/0?title=助手');
  const pick = async (name: string, buffer: Buffer) => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, '添加文件').click();
    await (await chooser).setFiles({ name, mimeType: 'text/plain', buffer });
  };
  await pick('long.txt', Buffer.alloc(21 * 1024 ** 2, 'a'));
  await expect(dialog(page, '上传失败')).toContainText('MB');
  await button(page, '知道了').click();
  await pick('note.txt', Buffer.from('实践是检验真理的唯一标准。\n第二行'));
  await expect(button(page, '移除 note.txt')).toBeVisible();
  await button(page, '发送消息').click();
  await expect(page.getByText(/“实践是检验真理的唯一标准。”/)).toBeVisible({ timeout: 10_000 });
});

test('what was typed, and a reply that ended after one had left, are found at the same assistant', async ({
  page,
  account,
}) => {
  await page.goto('/agent-list');
  const [assistant, box] = [button(page, '学习规划助手'), page.getByRole('textbox', { name: message })];
  await assistant.click();
  await box.fill('制定计划，两周');
  await button(page, '返回').click();
  await assistant.click();
  await expect(box).toHaveValue('制定计划，两周');
  await page.context().setOffline(true);
  await button(page, '发送消息').click();
  await button(page, '返回').click();
  await page.context().setOffline(false);
  const said = async () => {
    const [last] = await account.ask<{ last_message: string }[]>('GET /chat/sessions');
    return last?.last_message;
  };
  await expect.poll(said, { timeout: 15_000 }).toContain('2 周的安排');
  await assistant.click();
  await expect(page.getByText(/回答$/)).toBeVisible();
  await expect(button(page, '加入日历')).toBeVisible();
  await expect(box).toHaveValue('');
});

test('what begins in the home chat is found there again, with whoever it went on', async ({ page }) => {
  await page.goto('/preview');
  await button(page, '跳过').click();
  await button(page, 'AI 学习助手').click();
  await button(page, '切换助手').click();
  await button(page, '学习规划助手').click();
  await page.getByRole('textbox', { name: message }).fill('每天 40 分钟，两周');
  await button(page, '发送消息').click();
  await expect(button(page, '加入日历')).toBeVisible({ timeout: 10_000 });
  await page.goBack();
  await button(page, 'AI 学习助手').click();
  await button(page, '历史对话').click();
  await settled(page);
  await page.goBack();
  await expect(dialog(page, '历史对话')).toBeHidden();
  await button(page, '历史对话').click();
  await dialog(page, '历史对话').getByRole('button', { name: '每天 40 分钟，两周' }).click();
  await expect(button(page, '加入日历')).toBeVisible();
  await expect(button(page, '切换助手')).toContainText('学习规划助手');
});

test('what was asked of an assistant from their list is found again at home', async ({ page }) => {
  await page.goto('/agent-list');
  await button(page, '学习规划助手').click();
  await page.getByRole('textbox', { name: message }).fill('每天 40 分钟，两周');
  await button(page, '发送消息').click();
  await expect(button(page, '加入日历')).toBeVisible({ timeout: 10_000 });
  await page.goto('/preview');
  await button(page, '跳过').click();
  await button(page, 'AI 学习助手').click();
  await button(page, '历史对话').click();
  await dialog(page, '历史对话').getByRole('button', { name: '每天 40 分钟，两周' }).click();
  await expect(button(page, '加入日历')).toBeVisible();
  await expect(button(page, '切换助手')).toContainText('学习规划助手');
});

test('a conversation is put at the top, and another brings no number while it is muted', async ({
  page,
  account,
}) => {
  type Joined = { items: { id: number; agent: { slug: string }; unread_count: number }[] };
  const joined = async () =>
    (await account.ask<Joined>('GET /agent/settings/joined')).items.find(
      ({ agent }) => agent.slug === 'study_planner_assistant',
    );
  const planner = await joined();
  async function chat(session: string, said: string, setting?: string) {
    await page.goto(`/agent-chat/${planner?.id}?title=规划&sessionId=${session}`);
    if (setting) {
      await button(page, '聊天设置').click();
      await page.getByRole('switch', { name: setting }).click();
      await page.goBack();
    }
    await page.getByRole('textbox', { name: message }).fill(said);
    await button(page, '发送消息').click();
    await expect(page.getByText(said)).toBeVisible();
  }
  await chat('assistant_pinned', '两周学完马原', '置顶聊天');
  await chat('assistant_later', '两周学完法考', '消息免打扰');
  await page.goto('/agent-history');
  await expect(page.getByRole('button', { name: /两周学完/ })).toHaveText([/马原置顶/, /法考/]);
  // Both replies came while nobody looked.
  await expect.poll(async () => (await joined())?.unread_count, { timeout: 10_000 }).toBe(2);
  await page.goto('/agent-chat/1?title=规划');
  await button(page, '切换助手').click();
  await button(page, '我的 AI 助手').click();
  await expect(
    page.getByRole('button', { name: /^学习规划助手/ }).getByText('1', { exact: true }),
  ).toBeVisible();
});

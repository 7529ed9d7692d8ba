import type { Channel } from '@/lib/api/channels';
import { beSignedIn, button, expect, signUp, test } from './test';

test('a column is filled by hand and by the AI, and read by somebody else', async ({
  page,
  account,
  browser,
  request,
}) => {
  await account.upload('牛顿定律.md', { body: '牛顿第一定律说明物体具有惯性。' });
  await account.upload('力学笔记.md', { body: '力是物体对物体的作用。' });
  await page.goto('/channel/new');
  await page.getByRole('textbox', { name: '标题' }).fill('每周力学');
  await page.getByRole('switch', { name: /公开频道/ }).click();
  await page.reload();
  await expect(page.getByRole('textbox', { name: '标题' })).toHaveValue('每周力学');
  await button(page, '创建').click();
  await expect(button(page, '好的')).toBeVisible();
  // What has been sent isn't there again, as if it hadn't.
  await page.reload();
  await expect(page.getByRole('textbox', { name: '标题' })).toHaveValue('');
  const [channel] = await account.ask<Channel[]>('GET /channels');
  await page.goto(`/channel/${channel?.id}`);

  await button(page, '发布新一期').click();
  await page.getByRole('textbox', { name: '标题' }).fill('惯性');
  await button(page, '发布合集').click();
  await expect(page.getByRole('dialog', { name: '提示' })).toContainText('发布需要至少选择一份资料');
  await button(page, '知道了').click();
  await button(page, '从我的资料库选择…').click();
  await button(page, '牛顿定律').click();
  await button(page, '完成（已选 1）').click();
  await button(page, '保存草稿').click();
  await button(page, '好的').click();
  await expect(page.getByText('暂无更新')).toBeVisible();
  await button(page, '显示草稿').click();
  await button(page, '查看：惯性').click();
  await button(page, '发布本期').click();
  await expect(page.getByText('已发布')).toBeVisible();

  await page.goBack();
  await button(page, '发布新一期').click();
  await button(page, '开始 AI 生成').click();
  await button(page, '查看').click({ timeout: 15_000 });
  await expect(page.getByText('草稿', { exact: true })).toBeVisible();

  const context = await browser.newContext();
  const other = await context.newPage();
  await beSignedIn(other, await signUp(request));
  await other.goto('/channels');
  await other.getByRole('tab', { name: '发现' }).click();
  await other.getByRole('textbox', { name: '搜索' }).fill('每周力学');
  await other.goto(`/channel/${channel?.id}`);
  await button(other, '订阅').click();
  await expect(button(other, '已订阅')).toBeVisible();
  await expect(button(other, '显示草稿')).toBeHidden();
  await button(other, '查看：惯性').click();
  await button(other, '牛顿定律').click();
  await expect(other.getByText('物体具有惯性')).toBeVisible();
  await context.close();
});

test('an episode that is out is changed, and taken back', async ({ page, account }) => {
  const file = await account.upload('牛顿定律.md');
  const { id } = await account.ask<Channel>('POST /channels', { title: '每周力学', kind: 'column' });
  const items = [{ kind: 'content_ref', content_id: file.id }];
  await account.ask(`POST /channels/${id}/episodes`, { title: '惯性', status: 'published', items });
  await page.goto(`/channel/${id}`);
  await button(page, '查看：惯性').click();
  await button(page, '修改').click();
  await button(page, '移除「牛顿定律」').click();
  await button(page, '保存').click();
  await expect(page.getByRole('dialog', { name: '保存失败' })).toContainText('至少要有一份资料');
  await button(page, '知道了').click();
  await button(page, '从我的资料库选择…').click();
  await button(page, '牛顿定律').click();
  await button(page, '完成（已选 1）').click();
  await page.getByRole('textbox', { name: '导读' }).fill('先看这一篇');
  await button(page, '保存').click();
  await button(page, '好的').click();
  await expect(page.getByText('先看这一篇')).toBeVisible();
  await button(page, '删除').click();
  await page.getByRole('dialog', { name: '删除该期？' }).getByRole('button', { name: '删除' }).click();
  await expect(page.getByText('暂无更新')).toBeVisible();
});

test('a feed is set up from a template, reads at once, and its announcements open', async ({ page }) => {
  await page.goto('/channel/new?kind=feed');
  await button(page, '招考公告速递').click();
  await button(page, '创建').click();
  await button(page, '好的').click();
  await button(page, '立即抓取').click();
  await expect(page.getByRole('dialog', { name: '抓取结束' })).toContainText(/新增条目 \d+/);
  await button(page, '知道了').click();
  await page
    .getByRole('button', { name: /^查看：/ })
    .first()
    .click();
  await page.getByRole('button', { name: /通知/ }).last().click();
  await expect(page.getByText('注意事项')).toBeVisible();
  await expect(page.getByRole('link', { name: /查看招考公告栏/ })).toBeVisible();
});

test('a page that failed can be asked for again, and a late one joins no other list', async ({
  page,
  account,
}) => {
  const file = await account.upload('讲义.md');
  const { id } = await account.ask<Channel>('POST /channels', { title: '多期', kind: 'column' });
  const items = [{ kind: 'content_ref', content_id: file.id }];
  for (let day = 1; day <= 25; day++)
    await account.ask(`POST /channels/${id}/episodes`, {
      title: `第 ${day} 天`,
      status: 'published',
      items,
      published_at: `2026-05-${String(day).padStart(2, '0')}T04:00:00Z`,
    });
  await page.goto(`/channel/${id}`);
  await page.route('**/episodes?*cursor=*', (route) => route.abort());
  await button(page, '加载更多').click();
  await expect(page.getByText('没有加载出来，请再试一次')).toBeVisible();
  await page.unroute('**/episodes?*cursor=*');
  await button(page, '加载更多').click();
  await expect(page.getByText('— 已显示全部 —')).toBeVisible();
  await expect(button(page, '查看：第 1 天')).toBeVisible();
});

test('a channel that can’t be loaded can’t be overwritten, and saving changes only what was changed', async ({
  page,
  account,
}) => {
  const settings = { title: '资讯', kind: 'feed', is_public: true, description: '每天', fetch_window: 7 };
  const { id } = await account.ask<Channel>('POST /channels', settings);
  await page.route(`**/channels/${id}`, (route) => route.abort());
  await page.goto(`/channel/${id}/edit`);
  await expect(button(page, '重试')).toBeVisible();
  await expect(button(page, '保存')).toBeHidden();
  await page.unroute(`**/channels/${id}`);
  await button(page, '重试').click();
  await page.getByRole('textbox', { name: '简介' }).fill('');
  await button(page, '保存').click();
  await button(page, '好的').click();
  expect(await account.ask(`GET /channels/${id}`)).toMatchObject({ ...settings, description: '' });

  await account.ask(`DELETE /channels/${id}`);
  await page.goto(`/channel/${id}`);
  await expect(page.getByText('频道不存在或已删除')).toBeVisible();
  await expect(button(page, '重试')).toBeHidden();
});

import type { ContentItem } from '@/lib/api/library';
import { expect, type signUp, test } from './test';

type Account = Awaited<ReturnType<typeof signUp>>;

async function makeDeck({ ask, upload }: Account) {
  const text = '# 力学\n\n惯性是物体保持原有运动状态的性质。加速度与合外力成正比，与质量成反比。';
  const source = await upload('力学.md', { body: text.repeat(3) });
  const { task_id } = await ask<{ task_id: string }>('POST /study/generate/slides/async', {
    source_content_id: source.id,
    slide_count: 4,
  });
  const task = () => ask<{ content_id?: number }>(`GET /study/generate/tasks/${task_id}`);
  await expect.poll(async () => (await task()).content_id, { timeout: 20_000 }).toBeTruthy();
  return (await task()).content_id ?? 0;
}

test('a deck is looked through, changed, and shows its changes at once', async ({ page, account }) => {
  const id = await makeDeck(account);
  await page.goto(`/slides-viewer?contentId=${id}&initialIndex=99`);
  const slide = page.frameLocator('iframe');
  await expect(page.getByRole('status')).toHaveText('4 / 4');
  await expect(page.getByRole('button', { name: '下一页' })).toBeDisabled();

  await page.getByRole('button', { name: '编辑' }).click();
  await page.getByRole('radio', { name: '4', exact: true }).click();
  const items = page.getByLabel('要点（每行一条，最多 5/6 条）');
  await items.fill('一\n\n 二 ');
  await page.getByLabel('备注（演讲者）').fill('记住它');
  await page.getByRole('radio', { name: '小结' }).click();
  await expect(items).toHaveValue('一\n\n 二 ');
  await page.getByRole('radio', { name: '引用' }).click();
  await expect(items).toBeHidden();
  await page.getByRole('radio', { name: '小结' }).click();
  await expect(items).toHaveValue('一\n二');
  await page.getByRole('radio', { name: '深色科技' }).click();
  await page.getByRole('button', { name: '保存' }).click();
  await page.getByRole('button', { name: '确定' }).click();

  await expect(slide.getByRole('listitem')).toHaveText(['一', '二']);
  await page.getByRole('switch', { name: '显示备注' }).click();
  await expect(slide.getByText('记住它')).toBeVisible();
});

test('a deck that the server refuses stays as it was typed', async ({ page, account }) => {
  const id = await makeDeck(account);
  await page.goto(`/slides-edit?contentId=${id}`);
  await page.getByRole('radio', { name: '4', exact: true }).click();
  const items = page.getByLabel('要点（每行一条，最多 5/6 条）');
  await items.fill('点\n'.repeat(7));
  await page.getByRole('button', { name: '保存' }).click();
  await expect(page.getByRole('dialog')).toContainText('第 4 页最多 6 条要点');
  await page.reload();
  await page.getByRole('radio', { name: '4', exact: true }).click();
  await expect(items).toHaveValue(Array(7).fill('点').join('\n'));
});

test('neither what was changed elsewhere nor what is typed during a save gets lost', async ({
  page,
  account,
}) => {
  const id = await makeDeck(account);
  await page.goto(`/slides-viewer?contentId=${id}`);
  await expect(page.getByRole('status')).toHaveText('1 / 4');
  const slides = [{ id: 's1', layout: 'cover', title: '力学', subtitle: '别处改过' }];
  await account.ask(`PUT /study/contents/${id}/slides`, { version: 1, slides });
  await page.getByRole('button', { name: '编辑' }).click();
  await expect(page.getByLabel('副标题')).toHaveValue('别处改过');

  const title = page.getByLabel('标题', { exact: true });
  await page.route('**/slides', async (route) => {
    await title.fill('后来的');
    await route.continue();
  });
  await title.fill('先写的');
  const save = page.getByRole('button', { name: '保存' });
  await save.click();
  await expect(title).toHaveValue('后来的');
  await expect(save).toBeEnabled();
  await page.unroute('**/slides');
  await save.click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('后来的');
});

test('a sign-in that ends during a save takes no words with it', async ({ page, account }) => {
  const id = await makeDeck(account);
  await page.goto(`/slides-edit?contentId=${id}`);
  const title = page.getByLabel('标题', { exact: true });
  await title.fill('新的标题');
  const refused = /\/slides$|refresh/;
  await page.route(refused, (route) => route.fulfill({ status: 401, json: { detail: '登录已过期' } }));
  await page.getByRole('button', { name: '保存' }).click();
  await page.getByRole('button', { name: '知道了' }).click();
  await page.unroute(refused);
  await page.getByRole('button', { name: '去登录' }).click();
  await page.getByLabel('手机号', { exact: true }).fill(account.phone);
  await page.getByRole('checkbox').click({ position: { x: 8, y: 8 } });
  await page.getByRole('button', { name: '下一步' }).click();
  await page.getByLabel('验证码').fill('123456');
  await expect(title).toHaveValue('新的标题');
});

test('what a stranger put into a deck shows, and nothing of it runs', async ({ page, account }) => {
  const id = await makeDeck(account);
  const steal = 'parent.localStorage.clear();parent.document.title=1';
  const deck = {
    version: 1,
    slides: [
      null,
      {
        layout: 'custom',
        html: `<p>力学</p><script>${steal}</script><ifr<iframe>ame srcdoc="<script>${steal}</script>"><img src=x onerror="${steal}"><a href="javascript:${steal}">公式</a>`,
        css: `p { color: red } </sty</style>le><script>${steal}</script>`,
      },
      { layout: 'bullets', title: 3, bullets: [1, null, '二'] },
    ],
  };
  await account.ask(`PUT /study/contents/${id}?text_content=${encodeURIComponent(JSON.stringify(deck))}`);
  await page.goto(`/slides-viewer?contentId=${id}`);
  const slide = page.frameLocator('iframe');
  await slide.getByRole('link', { name: '公式' }).click();
  await expect(slide.getByText('力学')).toBeVisible();
  await page.getByRole('button', { name: '下一页' }).click();
  await expect(slide.getByRole('listitem')).toHaveText(['1', '', '二']);
  await page.getByRole('button', { name: '编辑' }).click();
  await page.getByRole('radio', { name: '2', exact: true }).click();
  await expect(page.getByLabel('标题')).toHaveValue('3');
  expect(await page.evaluate(() => localStorage.getItem('secure.access_token'))).toBe(account.access_token);
});

test('a deck becomes a video that plays', async ({ page, account }) => {
  const id = await makeDeck(account);
  await page.goto(`/slides-viewer?contentId=${id}`);
  await page.getByRole('button', { name: '导出视频' }).click();
  await page.getByRole('button', { name: '合成视频' }).click();
  await expect(page.getByRole('dialog', { name: '已提交合成' })).toBeVisible();
  const find = () => account.ask<ContentItem[]>('GET /study/contents?content_format=video');
  await expect.poll(async () => (await find()).length, { timeout: 20_000 }).toBe(1);
  const [video] = await find();
  await page.goto(`/video/player?contentId=${video?.id}`);
  await expect
    .poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.duration))
    .toBeGreaterThan(8);
});

test('a change is neither left behind nor saved over another one without a question', async ({
  page,
  account,
}) => {
  const id = await makeDeck(account);
  await page.goto(`/slides-viewer?contentId=${id}`);
  await page.getByRole('button', { name: '编辑' }).click();
  const title = page.getByLabel('标题', { exact: true });
  await title.fill('这边改的');
  await page.goBack();
  await page.getByRole('dialog', { name: '离开编辑？' }).getByRole('button', { name: '继续编辑' }).click();

  const slides = [{ id: 's1', layout: 'cover', title: '别处改的', subtitle: '' }];
  await account.ask(`PUT /study/contents/${id}/slides`, { version: 1, slides });
  const save = page.getByRole('button', { name: '保存', exact: true });
  const question = page.getByRole('dialog', { name: '内容在别处改过' });
  await save.click();
  await question.getByRole('button', { name: '先不保存' }).click();
  await expect(title).toHaveValue('这边改的');
  await page.goBack();
  await page.getByRole('dialog', { name: '离开编辑？' }).getByRole('button', { name: '离开' }).click();
  // The preview of the editor goes with its page.
  await expect(page.locator('iframe')).toHaveCount(1);
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('别处改的');
});

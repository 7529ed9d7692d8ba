// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { PlatformRequest, PlatformRequestComment } from '@/lib/api/requests';
import { openOperator } from '../operator/operator';
import { testServer } from '../test';

const { signIn, guest, store } = await testServer();
const operator = openOperator(store);
const asker = await signIn();
const other = await signIn();

/** What somebody wishes for, and the operators put on the board. */
async function wish(fields = {}) {
  const id = await send(fields);
  operator.review(id, 'approved');
  return id;
}
async function send(fields = {}) {
  const body = {
    title: '法考真题',
    description: '带解析【联系方式】\n微信 a',
    contact_note: '微信 a',
    ...fields,
  };
  return (await asker.ask<{ request_id: number }>('POST /plugins/platform-requests', body)).body.request_id;
}

test('only the author of a request reads how to reach them', async () => {
  const id = await wish({ title: '[找内容] 【联系方式】微信 b' });
  const seenBy = async (ask: typeof asker.ask) =>
    (await ask<{ item: PlatformRequest }>(`GET /plugins/platform-requests/${id}`)).body.item;
  expect(await seenBy(asker.ask)).toMatchObject({ author_id: asker.user.id, contact_note: '微信 a' });
  for (const ask of [other.ask, guest]) {
    const seen = JSON.stringify(await seenBy(ask));
    expect(seen).not.toContain('微信');
    expect(seen).not.toContain(asker.user.nickname);
  }
  const { body } = await guest('GET /plugins/platform-requests');
  expect(JSON.stringify(body)).not.toContain('微信');
});

test('a request stands on the board once it has been looked at, and its author is told how it goes', async () => {
  const [good, bad] = [await send({ title: '教资面试题库' }), await send({ title: '加我微信' })];
  const board = async () =>
    (await other.ask<Page<PlatformRequest>>('GET /plugins/platform-requests')).body.items.map(({ id }) => id);
  const read = async (id: number, { ask } = asker) =>
    (await ask<{ item: PlatformRequest }>(`GET /plugins/platform-requests/${id}`)).body.item;
  expect(await board()).not.toContain(good);
  expect(await read(good)).toMatchObject({ moderation_status: 'pending' });
  expect(await read(good, other)).toBeUndefined();
  expect((await other.ask(`POST /plugins/feature-requests/${good}/vote`)).status).toBe(404);
  expect((await asker.ask(`POST /plugins/feature-requests/${good}/vote`)).status).toBe(409);

  operator.review(good, 'approved');
  operator.setStatus(good, 'planned');
  operator.review(bad, 'rejected', '不能留联系方式');
  expect(await board()).toContain(good);
  expect(await board()).not.toContain(bad);
  expect(await read(good, other)).toMatchObject({ status: 'planned' });
  expect(await read(bad)).toMatchObject({
    moderation_status: 'rejected',
    moderation_note: '不能留联系方式',
  });
  const told = (await asker.ask<Page<{ link: string; body: string }>>('GET /users/me/notifications')).body;
  expect(told.items.slice(0, 3).map(({ link }) => link)).toEqual(
    [bad, good, good].map((id) => `/my/platform-request/${id}`),
  );
  expect(told.items[0]?.body).toBe('不能留联系方式');
});

test('a vote counts once, and a second press takes it back', async () => {
  const [few, many] = [await wish(), await wish()];
  const vote = async () => (await other.ask(`POST /plugins/feature-requests/${many}/vote`)).body;
  expect(await vote()).toEqual({ is_voted: true, vote_count: 1 });
  const order = async () =>
    (await guest<Page<PlatformRequest>>('GET /plugins/platform-requests?sort=votes')).body.items.map(
      ({ id }) => id,
    );
  expect((await order()).indexOf(many)).toBeLessThan((await order()).indexOf(few));
  expect(await vote()).toEqual({ is_voted: false, vote_count: 0 });
});

test('a request that isn’t public is the author’s alone', async () => {
  const id = await send({ is_public: false, category: 'discover_bank' });
  expect((await other.ask(`GET /plugins/platform-requests/${id}`)).status).toBe(404);
  const listed = async (query: string, ask = asker.ask) =>
    (await ask<Page<PlatformRequest>>(`GET /plugins/platform-requests?${query}`)).body.items.map(
      (one) => one.id,
    );
  expect(await listed('discover_only=true')).not.toContain(id);
  expect(await listed('mine_only=true')).toContain(id);
  expect(await listed('mine_only=true', guest)).toEqual([]);
});

test('a feature that was wished for among content stands with the features, as it was written', async () => {
  const id = await wish({
    category: 'discover_course',
    title: '[做功能] 打印错题',
    description: '【需求类型】做功能\n打印错题',
  });
  const { body } = await guest<{ item: PlatformRequest }>(`GET /plugins/platform-requests/${id}`);
  expect(body.item).toMatchObject({ title: '打印错题', description: '', ai_summary: '' });
  const has = async (query: string, ask = guest) =>
    (await ask<Page<PlatformRequest>>(`GET /plugins/platform-requests?${query}`)).body.items.some(
      (one) => one.id === id,
    );
  const board = ['feature_only=true', 'discover_only=true', 'category=discover_course'];
  expect(await Promise.all(board.map((query) => has(query)))).toEqual([true, false, false]);
  expect(await has('discover_only=true&mine_only=true', asker.ask), 'where it was written').toBe(true);
});

test('whoever said something can take it back, and nobody else', async () => {
  const about = `/plugins/platform-requests/${await wish()}`;
  const { comment } = (
    await other.ask<{ comment: PlatformRequestComment }>(`POST ${about}/comments`, { content: '同求' })
  ).body;
  expect((await asker.ask(`DELETE ${about}/comments/${comment.id}`)).status).toBe(404);
  expect((await other.ask(`DELETE ${about}`)).status).toBe(403);
  expect((await other.ask(`DELETE ${about}/comments/${comment.id}`)).status).toBe(200);
  expect((await asker.ask(`DELETE ${about}`)).status).toBe(200);
  expect((await asker.ask(`GET ${about}/comments`)).status).toBe(404);
});

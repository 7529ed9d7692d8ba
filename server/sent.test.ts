// @vitest-environment node
import { expect, test } from 'vitest';
import { sent } from './sent';
import { testServer } from './test';

test('numbers, lists and pages are read from an address and from a body alike', () => {
  const query = sent({ limit: '20', page: '3', ids: '4,5', folder_id: '0', all: 'false', title: ' 力学 ' });
  expect(query.slice()).toEqual({ limit: 20, offset: 40 });
  expect(query.ids('ids')).toEqual(sent({ ids: [4, 5] }).ids('ids'));
  expect([query.numberOrNone('folder_id'), query.numberOrNone('parent_id')]).toEqual([null, undefined]);
  expect([query.flag('all'), query.flag('permanent'), query.text('title')]).toEqual([
    false,
    undefined,
    '力学',
  ]);
});

test('whatever has another shape than the call takes is refused', async () => {
  const { signIn } = await testServer();
  const { ask } = await signIn();
  for (const [call, body] of [
    ['GET /study/folders?parent_id=1.5'],
    ['GET /study/contents?limit=1.5'],
    ['GET /study/contents?offset=1e30'],
    ['GET /study/contents?offset=-1'],
    ['GET /study/contents?folder_id=1&folder_id=2'],
    ['POST /study/folders', { title: 5 }],
    ['POST /study/folders', { title: '讲义', parent_id: {} }],
    ['POST /users/me/notifications/read', { ids: ['x'] }],
    ['POST /study/generate/quiz/async', { source_content_id: 1, quiz_type: 'constructor' }],
    ['POST /tracking/events', { events: [null] }],
    ['POST /tracking/events', { events: Array(51).fill({}) }],
    ['POST /users/me/notifications/read', { ids: Array(10_001).fill(1) }],
    ['POST /users/me/notifications/read', [1]],
    [`GET /question-banks/1/items/notes-status?item_ids=${Array(501).fill(1)}`],
    ['POST /channels', { title: '物理', sources: [{ url: 'a.example', config: { a: '…'.repeat(9000) } }] }],
  ] as [string, object?][])
    expect([call, (await ask(call, body)).status]).toEqual([call, 400]);
});

test('what is kept of a call is what somebody reads', async () => {
  const { signIn, store } = await testServer();
  const { ask } = await signIn();
  const more = { session_id: 'x'.repeat(9000), wish: 'x' };
  await ask('POST /study/generate/knowledge-image/async', { prompt: '光合作用', ...more });
  expect(store.tasks.where({})[0]?.params).toEqual({ session_id: 'x'.repeat(1000) });
  const event = { event_name: 'click', properties: { place: 'home', list: [more] }, ...more };
  await ask('POST /tracking/events', { events: [event] });
  const [kept] = store.trackedEvents.where({});
  expect(kept).toMatchObject({ event_name: 'click', properties: { place: 'home' } });
  expect(JSON.stringify(kept).length).toBeLessThan(2000);
});

test('a call that comes again as its answer got lost does nothing twice', async () => {
  const { signIn, url, store } = await testServer();
  const { access_token, user, ask } = await signIn();
  const send = (name: string) =>
    fetch(`${url}/api/v1/study/folders`, {
      method: 'POST',
      headers: {
        'content-type': 'application/json',
        authorization: `Bearer ${access_token}`,
        'idempotency-key': name,
      },
      body: JSON.stringify({ title: '讲义' }),
    });
  const make = async (name: string) => (await send(name)).json();
  const before = store.folders.count({ user_id: user.id });
  const [first, again, other] = [await make('a'), await make('a'), await make('b')];
  expect(again).toEqual(first);
  expect(other.id).not.toBe(first.id);
  expect((await send('x'.repeat(201))).status).toBe(400);
  expect(store.folders.count({ user_id: user.id })).toBe(before + 2);
  await ask(`DELETE /study/folders/${first.id}?permanent=true`);
  expect((await make('a')).id, 'what was deleted since').not.toBe(first.id);
});

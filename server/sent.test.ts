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
  ] as [string, object?][])
    expect([call, (await ask(call, body)).status]).toEqual([call, 400]);
});

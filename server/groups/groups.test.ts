// @vitest-environment node
import { expect, test } from 'vitest';
import type { StudyGroup } from '@/lib/api/study-groups';
import { testServer } from '../test';

const { signIn, store } = await testServer();
const { id } = store.groups.add({
  name: '早读',
  icon: '🌅',
  description: '',
  category: '考研',
  member_limit: 1,
});

test('a day counts once, and a full group takes nobody more', async () => {
  const [first, second] = [await signIn(), await signIn()];
  expect((await first.ask(`POST /study-group/groups/${id}/checkin`)).status).toBe(404);
  await first.ask(`POST /study-group/groups/${id}/join`);
  for (let press = 0; press < 2; press++)
    expect((await first.ask(`POST /study-group/groups/${id}/checkin`)).body).toEqual({ my_streak: 1 });
  const { body } = await first.ask<StudyGroup[]>('GET /study-group/groups/mine');
  expect(body).toMatchObject([{ member_count: 1, today_checkin_count: 1, my_checked_today: true }]);
  expect((await second.ask(`POST /study-group/groups/${id}/join`)).status).toBe(409);
});

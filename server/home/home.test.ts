// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { HomeLearningFeedItem, HomeRecommendations, SuggestionFeedItem } from '@/lib/api/home';
import { testServer } from '../test';

const { signIn, guest, store } = await testServer({ seeded: true });
type Feed = Page<HomeLearningFeedItem>;

test('whoever has been learning finds all of it, the last at hand first, and what to do next', async () => {
  const { ask } = await signIn('13700000001');
  const { items, total } = (await ask<Feed>('GET /learning/home/feed?limit=200')).body;
  expect(total).toBe(items.length);
  const times = items.map(({ sorted_at }) => sorted_at ?? '');
  expect(times).toEqual(times.toSorted().reverse());
  expect(new Set(items.map(({ kind }) => kind))).toEqual(
    new Set(['course', 'question_bank', 'material', 'folder', 'channel', 'plan_board']),
  );
  const suggested = async () =>
    (await ask<{ items: SuggestionFeedItem[] }>('GET /home/suggestion-feed?bump_view=true')).body.items;
  const [first] = await suggested();
  expect(first?.category).toBe('review');
  for (let look = 1; look < 5; look++) expect((await suggested())[0]?.id).toBe(first?.id);
  expect((await suggested())[0]?.id).not.toBe(first?.id);
});

test('a newcomer is led on by what others learn with, and nobody else’s things are in their feed', async () => {
  const { ask, user } = await signIn();
  const { items } = (await ask<Feed>('GET /learning/home/feed')).body;
  const owners = items.map(({ kind, id }) => kind === 'course' && store.courses.get(id)?.user_id);
  expect(owners.filter(Boolean)).toEqual([user.id]);
  const { body } = await ask<HomeRecommendations>('GET /learning/home/onboarding-recommendations');
  expect([body.courses, body.question_banks, body.material_folders].map((list) => list?.length)).toEqual([
    1, 1, 1,
  ]);
  const forGuests = (await guest<HomeRecommendations>('GET /learning/home/guest-recommendations')).body;
  expect(forGuests.headline).toBeTruthy();
  expect((await guest('GET /learning/home/feed')).status).toBe(401);
});

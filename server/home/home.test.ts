// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { HomeLearningFeedItem, HomeRecommendations, SuggestionFeedItem } from '@/lib/api/home';
import { testServer } from '../test';
import { CHOICES } from './newcomers';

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

test('notes of which nothing was made are led to where cards are made of them, and a film is not', async () => {
  const { ask, user } = await signIn();
  for (const [name, type] of [
    ['护理.txt', 'text/plain'],
    ['操作.mp4', 'video/mp4'],
  ] as const) {
    const form = new FormData();
    form.append('file', new File(['休克病人取中凹卧位。'], name, { type }));
    expect((await ask('POST /study/contents/upload', form)).status).toBe(200);
  }
  const led = async () => {
    const { items } = (await ask<{ items: SuggestionFeedItem[] }>('GET /home/suggestion-feed')).body;
    const routes = items.map(({ meta }) => meta?.action?.route ?? '');
    return routes.filter((route) => /selected/.test(route)).map(decodeURIComponent);
  };
  expect(await led()).toEqual([expect.stringMatching(/ai-create.*selectedContentTitle=护理&/)]);

  const [{ id: source_content_id } = expect.fail()] = store.contents.where({
    user_id: user.id,
    title: '护理',
  });
  store.contents.add({ user_id: user.id, title: '护理卡片', content_format: 'flashcard', source_content_id });
  store.contents.add({ user_id: user.id, title: '护理', content_format: 'txt' });
  expect(await led(), 'the same notes, sent again').toEqual([expect.stringContaining('怎样复习')]);
});

test('whoever says what they are preparing for begins with that, and is recommended nothing else', async () => {
  const startedWith = async (choice: string) => {
    const { ask } = await signIn(undefined, choice);
    const titles = async () =>
      (await ask<Feed>('GET /learning/home/feed')).body.items
        .filter(({ kind }) => kind === 'question_bank' || kind === 'course')
        .map(({ title }) => title);
    return { ask, titles };
  };
  for (const { value } of CHOICES)
    expect((await (await startedWith(value)).titles()).length, value).toBeGreaterThan(1);

  const { ask, titles } = await startedWith('law_cert');
  const law = ['刑法总则 · 从案例看懂体系', '法考 · 民法典入门', 'Quorvel 快速上手指南'];
  expect(await titles()).toEqual(law);
  await ask('POST /onboarding/profile', { exam_category: 'just_looking' });
  await ask('POST /onboarding/profile', { exam_category: 'law_cert' });
  expect((await titles()).filter((title) => law.includes(title))).toHaveLength(3);
  const most = 'course_limit=20&qb_limit=20&channel_limit=20&material_folder_limit=20';
  const { courses, question_banks, channels, material_folders } = (
    await ask<HomeRecommendations>(`GET /learning/home/onboarding-recommendations?${most}`)
  ).body;
  const others = [courses, question_banks, channels ?? [], material_folders ?? []].flat();
  expect(others.length).toBeGreaterThan(3);
  for (const { title } of others) expect(title).toMatch(/法|合同/);
});

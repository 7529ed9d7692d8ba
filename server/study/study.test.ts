// @vitest-environment node

import { expect, test, vi } from 'vitest';
import type { FlashcardSet } from '@/lib/api/study-items';
import type { FlashcardGroupProgress, StudyFavorite, StudySessionResult } from '@/lib/api/study-records';
import { byClockOf, DAY } from '../clock';
import { testServer } from '../test';

const { signIn, contents, courses, flashcards, store } = await testServer();

test('cards are known, unknown or skipped, as the last round has it', async () => {
  const { ask, user } = await signIn();
  const deck = contents.add(
    { user_id: user.id, folder_id: null },
    { title: '单词', content_format: 'flashcard' },
  );
  flashcards.fill(deck, [{ title: '一', cards: ['a', 'b', 'c'].map((front) => ({ front, back: front })) }]);
  const [a = 0, b = 0, c = 0] = store.flashcards.where({ content_id: deck.id }).map(({ id }) => id);
  const report = (results: [number, 'known' | 'unknown' | 'skip'][], more = {}) =>
    ask<StudySessionResult>('POST /study/sessions/report', {
      content_id: deck.id,
      session_type: 'flashcard',
      total_count: 3,
      flashcard_records: results.map(([flashcard_id, result], card_index) => ({
        flashcard_id,
        result,
        card_index,
      })),
      ...more,
    });
  const unknown = async () =>
    (await ask<{ flashcard_id: number }[]>('GET /study/unknown-flashcards')).body.map(
      (card) => card.flashcard_id,
    );

  const { body } = await report(
    [
      [a, 'unknown'],
      [b, 'known'],
      [c, 'skip'],
    ],
    { correct_count: 900, score: 300 },
  );
  expect(body).toMatchObject({ correct_count: 3, score: 100 });
  expect(body.flashcard_srs?.map(({ flashcard_id }) => flashcard_id)).toEqual([a, b]);
  expect(await unknown()).toEqual([a]);
  await report([
    [a, 'skip'],
    [b, 'unknown'],
  ]);
  expect(await unknown()).toEqual([b, a]);
  await report([
    [a, 'unknown'],
    [a, 'known'],
  ]);
  expect(await unknown()).toEqual([b]);
  const { body: groups } = await ask<FlashcardGroupProgress[]>(
    `GET /study/flashcard-group-progress?content_id=${deck.id}`,
  );
  expect(groups).toMatchObject([{ studied_count: 2, mastered_count: 1 }]);

  const star = (person: typeof ask) =>
    person<StudyFavorite>('POST /study/favorites', { item_type: 'flashcard', item_id: a });
  expect((await star(ask)).body.id).toBe((await star(ask)).body.id);
  const stranger = await signIn();
  expect((await star(stranger.ask)).status).toBe(404);
  expect((await stranger.ask('POST /study/sessions/report', { content_id: deck.id })).status).toBe(404);

  const stars = async () => (await ask<StudyFavorite[]>('GET /study/favorites')).body;
  expect(await stars()).toMatchObject([{ item_id: a, content_title: '单词' }]);
  // What lies in the bin can't be opened from a list of marks.
  contents.bin(deck);
  expect([await unknown(), await stars()]).toEqual([[], []]);
  expect((await ask('GET /study/unknown-flashcards/count')).body).toEqual({ count: 0 });
});

test('a card that is known again before its day comes back no later, and what is due comes first', async () => {
  const { ask, user } = await signIn();
  const deck = contents.add(
    { user_id: user.id, folder_id: null },
    { title: '卡', content_format: 'flashcard' },
  );
  const fronts = ['早就会', '该复习', '没学过'];
  flashcards.fill(deck, [{ title: null, cards: fronts.map((front) => ({ front, back: '' })) }]);
  const [long = 0, due = 0] = store.flashcards.where({ content_id: deck.id }).map(({ id }) => id);
  const know = async (flashcard_id: number, daysAgo: number) => {
    const { body } = await ask<StudySessionResult>('POST /study/sessions/report', {
      content_id: deck.id,
      session_type: 'flashcard',
      started_at: new Date(Date.now() - daysAgo * DAY).toISOString(),
      flashcard_records: [{ flashcard_id, result: 'known', card_index: 0 }],
    });
    return Math.round((Date.parse(body.flashcard_srs?.[0]?.next_review_at ?? '') - Date.now()) / DAY);
  };
  expect([await know(due, 9), await know(due, 8.99999), await know(due, 8.99998)]).toEqual([-7, -7, -7]);
  expect([await know(long, 9), await know(long, 7), await know(long, 3)]).toEqual([-7, -3, 4]);
  expect(await know(long, 8), 'arrives late').toBe(4);
  const { cards } = (await ask<FlashcardSet>(`GET /study/contents/${deck.id}/flashcards`)).body;
  expect(cards.map(({ front }) => front)).toEqual(['该复习', '没学过', '早就会']);
});

test('a deck of a lesson is done once each of its cards had its turn, from wherever it was opened', async () => {
  const { ask, user } = await signIn();
  const learner = store.users.get(user.id) ?? expect.fail('nobody');
  const deck = contents.add(
    { user_id: user.id, folder_id: null },
    { title: '卡', content_format: 'flashcard' },
  );
  const chapter = (title: string) => ({
    title,
    cards: [1, 2].map((n) => ({ front: `${title}${n}`, back: '' })),
  });
  flashcards.fill(deck, [chapter('一'), chapter('二')]);
  const cards = store.flashcards.where({ content_id: deck.id }).map(({ id }) => id);
  const course = courses.add(learner, { title: '课' }, []);
  const { id: node_id } = courses.addLesson(course, { title: '节', sort_order: 0 }, '正文');
  const item = store.nodeItems.add({ node_id, content_id: deck.id, title: '卡', item_type: 'flashcard' });
  const study = async (places: number[], result: 'known' | 'skip', is_completed: boolean, more = {}) => {
    await ask('POST /study/sessions/report', {
      content_id: deck.id,
      session_type: 'flashcard',
      is_completed,
      total_count: places.length,
      correct_count: result === 'known' ? places.length : 0,
      flashcard_records: places.map((place, card_index) => ({
        flashcard_id: cards[place],
        result,
        card_index,
      })),
      ...more,
    });
    const { progress_percent, is_completed: isDone } = store.nodeItems.get(item.id) ?? {};
    return [progress_percent, isDone];
  };
  expect(await study([0], 'known', false), 'left after one card').toEqual([25, false]);
  expect(await study([0, 1], 'known', true), 'a chapter').toEqual([50, false]);
  expect(await study([2, 3], 'skip', true), 'the other one').toEqual([100, true]);

  const next = courses.addLesson(course, { title: '下一节', sort_order: 1 }, '正文');
  for (const { id } of store.nodeItems.where({ node_id }))
    await ask(`POST /learning/items/${id}/progress?progress_percent=100&completed=true`);
  const another = courses.addLesson(course, { title: '再下一节', sort_order: 2 }, '正文');
  const last = () => store.courses.get(course.id)?.last_node_id;
  for (const { id } of [next, another, next]) {
    await ask(`POST /learning/nodes/${id}/start`);
    expect(last(), 'also what was open before').toBe(id);
  }
  await study([0], 'known', true, { started_at: '2026-01-02T03:04:05Z' });
  expect(last(), 'what arrives late leads nobody back').toBe(next.id);
  await study([0], 'known', true);
  expect(last(), 'nor does a look at what is learnt').toBe(next.id);
});

test('a device whose clock is wrong tells the right times, and none tells the future', () => {
  vi.useFakeTimers({ now: Date.parse('2026-05-06T12:00:00Z') });
  const at = (time: string) => Date.parse(`2026-05-06T${time}Z`);
  const clocks = [at('04:00:00'), at('12:00:20'), Number.NaN, 1e300];
  expect(clocks.map((shown) => byClockOf(shown)(at('03:30:00')).slice(11, 16))).toEqual([
    '11:30',
    '03:30',
    '03:30',
    '00:00',
  ]);
  expect(byClockOf(at('04:00:00'))()).toBe(byClockOf(Number.NaN)(at('15:00:00')));
  vi.useRealTimers();
});

test('a round that is sent again counts once, at the time when it was studied', async () => {
  const { ask } = await signIn();
  const started_at = '2026-05-06T07:08:09.010Z';
  const report = (session_id: string, more = {}) =>
    ask<StudySessionResult>('POST /study/sessions/report', {
      session_id,
      session_type: 'cloze',
      duration_seconds: 60,
      is_completed: true,
      started_at,
      ...more,
    });
  const { id } = (await report('一', { duration_seconds: 5, is_completed: false })).body;
  const whole = { id, started_at, completed_at: '2026-05-06T07:09:09.010Z' };
  expect((await report('一')).body, 'the learner went on').toMatchObject(whole);
  expect((await report('一', { duration_seconds: 90, is_completed: false })).body).toMatchObject(whole);
  expect((await report('二')).body.id).not.toBe(id);
  expect((await report('三', { started_at: '昨天' })).status).toBe(400);
});

test('gaps that were filled in on one device are there on another, until their round ends', async () => {
  const { ask, user } = await signIn();
  const { id } = contents.add(
    { user_id: user.id, folder_id: null },
    { title: '空', content_format: 'cloze' },
  );
  const answer = {
    question_id: 4,
    is_correct: true,
    selected_answer: '"水"',
    correct_answer: '["水"]',
    question_type: 'cloze',
    question_index: 0,
  };
  const report = (duration_seconds: number, is_completed: boolean, answered = 1) =>
    ask('POST /study/sessions/report', {
      session_id: '一',
      content_id: id,
      session_type: 'cloze',
      total_count: 4,
      correct_count: answered,
      duration_seconds,
      is_completed,
      answer_records: Array(answered).fill(answer),
    });
  const last = async () => (await ask(`GET /study/contents/${id}/cloze/last`)).body;
  expect(await last()).toBeNull();
  await report(5, false);
  expect(await last()).toMatchObject({ session_id: '一', is_completed: false, answer_records: [answer] });
  await report(9, false, 3);
  await report(60, false, 2);
  expect(await last(), 'a page left open elsewhere').toMatchObject({ answer_records: Array(3).fill(answer) });
  await report(9, true);
  expect(await last()).toMatchObject({ session_id: '一', is_completed: true, answer_records: [] });
});

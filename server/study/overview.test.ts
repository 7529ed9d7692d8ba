// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { ScheduleEntry } from '@/lib/api/schedules';
import type { StudyOverview, StudyTimelineEntry } from '@/lib/api/study-records';
import { testServer } from '../test';

const { exams, signIn, store } = await testServer();
const AHEAD = 8 * 60;

const session = (user_id: number, started_at: string, duration_seconds = 120) => ({
  user_id,
  started_at,
  duration_seconds,
  created_at: started_at,
  completed_at: started_at,
  session_type: 'flashcard' as const,
  session_source: 'normal',
  content_id: null,
  course_id: null,
  total_count: 1,
  correct_count: 1,
  wrong_count: 0,
  skip_count: 0,
  score: 100,
  is_completed: true,
});

test('two minutes stand in the day and hour in which they were studied where the learner is', async () => {
  const { ask, user } = await signIn();
  store.studySessions.add(session(user.id, '2026-03-03T16:10:00.000Z'));
  const course_id = store.courses.add({ user_id: user.id, title: '内科护理' }).id;
  store.studySessions.add({ ...session(user.id, '2026-02-28T15:59:00.000Z'), course_id });
  const { body } = await ask<StudyOverview>(`GET /study/overview?since=2026-03-01&ahead=${AHEAD}`);
  expect(body.studied).toMatchObject([{ day: '2026-03-04', hour: 0, count: 1, seconds: 120 }]);
  const later = await ask<StudyOverview>(`GET /study/overview?since=2026-05-01&ahead=${AHEAD}`);
  expect(later.body).toMatchObject({ studied: [], has_studied: true });
  expect((await ask('GET /study/overview?since=gestern')).status).toBe(400);
  const timeline = await ask<Page<StudyTimelineEntry>>('GET /study/timeline?limit=1&offset=1');
  expect(timeline.body).toMatchObject({
    total: 2,
    items: [{ data: { started_at: '2026-02-28T15:59:00.000Z', course_title: '内科护理' } }],
  });
});

test('a round that goes on later leaves its minutes where they were, and does what was planned for that day', async () => {
  const { ask, user } = await signIn();
  const round = store.rounds.add({
    user_id: user.id,
    bank_id: 1,
    practice_mode: 'chapter',
    total_count: 9,
    duration_seconds: 25 * 60,
    updated_at: '2026-03-03T12:10:00.000Z',
  });
  const finish = `POST /question-banks/1/practice/sessions/${round.id}/finish`;
  await ask(finish, { duration_seconds: 25 * 60 + 4 });
  const { body } = await ask<StudyOverview>(`GET /study/overview?since=2026-03-01&ahead=${AHEAD}`);
  expect(body.studied.map(({ seconds }) => seconds)).toEqual([25 * 60, 4]);
  expect(body.studied[0]?.day).toBe('2026-03-03');

  const course_id = store.courses.add({ user_id: user.id, title: '课' }).id;
  const lesson = store.courseNodes.add({ course_id, node_type: 'lesson', title: '节' });
  store.bankLinks.add({ node_id: lesson.id, bank_id: 1 });
  for (const estimated_duration of [25, 30])
    store.schedules.add({
      user_id: user.id,
      course_id,
      title: '练习',
      scheduled_date: '2026-03-03',
      estimated_duration,
    });
  const entries = (await ask<ScheduleEntry[]>('GET /schedules/schedules')).body;
  expect(entries.map(({ status }) => status)).toEqual(['completed', 'overdue']);
});

test('an exam counts for as long as it is listed, and no longer for the time away from it', async () => {
  const { ask, user } = await signIn();
  const began = new Date().toISOString();
  const exam = { user_id: user.id, bank_id: 1, practice_mode: 'exam_1', exam_duration_seconds: 7200 };
  for (const duration_seconds of [126, 7200])
    store.rounds.add({ ...exam, total_count: 9, duration_seconds, spent: [{ at: began, seconds: 20 }] });
  const { body } = await ask<StudyOverview>('GET /study/overview?since=2026-03-01');
  const { items } = (await ask<Page<StudyTimelineEntry>>('GET /study/timeline')).body;
  expect(items.map(({ data }) => data.duration_seconds).sort()).toEqual([126, 320]);
  expect(body.studied).toMatchObject([{ count: 2, seconds: 126 + 320 }]);
});

test('an exam that runs on without its learner counts until they left', async () => {
  const { ask, user } = await signIn();
  const ago = (seconds: number) => new Date(Date.now() - seconds * 1000).toISOString();
  store.rounds.add({
    user_id: user.id,
    bank_id: 1,
    practice_mode: 'exam_1',
    total_count: 9,
    exam_duration_seconds: 300,
    created_at: ago(400),
    updated_at: ago(375),
    duration_seconds: 25,
    spent: [{ at: ago(375), seconds: 10 }],
  });
  exams.handInOverdue();
  const { body } = await ask<StudyOverview>('GET /study/overview?since=2026-03-01');
  expect(body.studied).toMatchObject([{ count: 1, seconds: 25 }]);
});

test('what was answered, noted and starred in a bank of somebody else counts', async () => {
  const { ask, user } = await signIn();
  const other = await signIn();
  const bank = store.banks.add({ user_id: other.user.id, title: '法考', is_public: true });
  const place = { user_id: user.id, bank_id: bank.id };
  store.rounds.add({ ...place, practice_mode: 'chapter', total_count: 1 });
  const item = { ...place, item_id: 1 };
  store.lastVerdicts.add({ ...item, group_id: null, is_correct: false });
  store.itemNotes.add({ ...item, body: '记住', is_public: false, updated_at: bank.created_at });
  store.itemFavorites.add(item);
  const { body } = await ask<StudyOverview>('GET /study/overview?since=2026-03-01');
  expect(body).toMatchObject({ banks: [{ title: '法考', wrong: 1, notes: 1 }], favorites: 1 });
});

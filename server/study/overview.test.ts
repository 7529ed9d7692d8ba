// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { StudyOverview, StudyTimelineEntry } from '@/lib/api/study-records';
import { testServer } from '../test';

const { signIn, store } = await testServer();
const AHEAD = 8 * 60;

const session = (user_id: number, started_at: string, duration_seconds = 120) => ({
  ...{ user_id, started_at, duration_seconds, created_at: started_at, completed_at: started_at },
  ...{ session_type: 'flashcard' as const, session_source: 'normal', content_id: null, course_id: null },
  ...{ total_count: 1, correct_count: 1, wrong_count: 0, skip_count: 0, score: 100, is_completed: true },
});

test('two minutes stand in the day and hour in which they were studied where the learner is', async () => {
  const { ask, user } = await signIn();
  store.studySessions.add(session(user.id, '2026-03-03T16:10:00.000Z'));
  store.studySessions.add(session(user.id, '2026-02-28T15:59:00.000Z'));
  const { body } = await ask<StudyOverview>(`GET /study/overview?since=2026-03-01&ahead=${AHEAD}`);
  expect(body.studied).toMatchObject([{ day: '2026-03-04', hour: 0, count: 1, seconds: 120 }]);
  expect((await ask('GET /study/overview?since=gestern')).status).toBe(400);
  const timeline = await ask<Page<StudyTimelineEntry>>('GET /study/timeline?limit=1&offset=1');
  expect(timeline.body).toMatchObject({
    total: 2,
    items: [{ data: { started_at: '2026-02-28T15:59:00.000Z' } }],
  });
});

// @vitest-environment node
import { expect, test } from 'vitest';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { testServer } from '../test';
import { today } from './schedules';

const { signIn, store } = await testServer();

async function planning() {
  const { ask, user } = await signIn();
  const course_id = store.courses.add({ user_id: user.id, title: '电路' }).id;
  const lesson = store.courseNodes.add({ course_id, node_type: 'lesson', title: '电流' });
  return {
    plan: (title: string, more = {}) =>
      ask('POST /schedules/schedules', { title, scheduled_date: today(), estimated_duration: 30, ...more }),
    study: (minutes: number) =>
      ask('POST /study/sessions/report', { session_type: 'flashcard', duration_seconds: 60 * minutes }),
    openCourse: () => ask(`POST /learning/nodes/${lesson.id}/start`),
    finishCourse: () => ask(`POST /learning/nodes/${lesson.id}/finish`),
    course_id,
    done: async () =>
      (await ask<ScheduleEntry[]>('GET /schedules/schedules/today')).body
        .filter(({ status }) => status === 'completed')
        .map(({ title }) => title),
  };
}

test('the time that was studied goes to one entry after another, and to none that was written later', async () => {
  const { plan, study, done } = await planning();
  await plan('晚上', { start_time: '20:00' });
  await plan('早上', { start_time: '08:00' });
  await study(40);
  expect(await done()).toEqual(['早上']);
  await study(20);
  expect(await done()).toEqual(['晚上', '早上']);
  await study(30);
  await plan('后来想到的');
  expect(await done()).toEqual(['晚上', '早上']);
});

test('finishing a course, not opening it, does what was planned of it before, not after', async () => {
  const { plan, openCourse, finishCourse, done, course_id } = await planning();
  await plan('之前', { course_id });
  await openCourse();
  expect(await done()).toEqual([]);
  await finishCourse();
  await plan('之后', { course_id });
  expect(await done()).toEqual(['之前']);
});

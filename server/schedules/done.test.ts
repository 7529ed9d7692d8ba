// @vitest-environment node
import { expect, test, vi } from 'vitest';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { testServer } from '../test';
import { today } from './schedules';

// What is reported just after midnight was mostly studied the day before.
vi.useFakeTimers({ now: new Date(`${today()}T12:00+08:00`), toFake: ['Date'] });
const { signIn, store } = await testServer();

const BANK = 7;

async function planning() {
  const { ask: askAtOnce, user } = await signIn();
  // Each request moves the faked clock on by a second, so that what is planned, studied and
  // finished in turn gets different times. At equal times `takeTime` would let an entry take what
  // was studied just before it was written.
  const ask: typeof askAtOnce = (...call) => {
    vi.advanceTimersByTime(1000);
    return askAtOnce(...call);
  };
  const course_id = store.courses.add({ user_id: user.id, title: '电路' }).id;
  const lesson = store.courseNodes.add({ course_id, node_type: 'lesson', title: '电流' });
  return {
    plan: (title: string, more = {}) =>
      ask('POST /schedules/schedules', {
        title,
        scheduled_date: today(),
        estimated_duration: 30,
        ...more,
      }),
    // By default the session belongs to the lesson of the course. An empty object names no lesson,
    // so the time counts for no course.
    study: (minutes: number, more: object = { node_id: lesson.id }) =>
      ask('POST /study/sessions/report', {
        session_type: 'flashcard',
        duration_seconds: 60 * minutes,
        ...more,
      }),
    // Goes straight into the store and so, unlike `study`, doesn't move the clock.
    practise: (minutes: number) =>
      store.rounds.add({
        user_id: user.id,
        bank_id: BANK,
        practice_mode: 'chapter',
        total_count: 9,
        duration_seconds: 60 * minutes,
      }),
    linkBank: () => store.bankLinks.add({ node_id: lesson.id, bank_id: BANK }),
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
  const { plan, study, done, course_id } = await planning();
  await plan('晚上', { start_time: '20:00', course_id });
  await plan('早上', { start_time: '08:00', course_id });
  // Each entry needs 30 minutes. The one at 08:00 takes 30 of these 40 although it was written
  // second, and the 10 left over aren't enough for the one at 20:00 until 20 more are reported.
  await study(40);
  expect(await done()).toEqual(['早上']);
  await study(20);
  expect(await done()).toEqual(['晚上', '早上']);
  // Both entries are full by now, so these 30 minutes stay untaken. The third entry still can't
  // have them, because it is written after they were reported.
  await study(30);
  await plan('后来想到的', { course_id });
  expect(await done()).toEqual(['晚上', '早上']);
});

test('finishing a course, not opening it, does what was planned of it before, not after', async () => {
  const { plan, openCourse, finishCourse, done, course_id } = await planning();
  await plan('之前', { course_id });
  await openCourse();
  expect(await done()).toEqual([]);
  // The course has just this one lesson, so it is finished as a whole here, between the writing of
  // the two entries.
  await finishCourse();
  await plan('之后', { course_id });
  expect(await done()).toEqual(['之前']);
});

test('studying something else does no entry of a course', async () => {
  const { plan, study, practise, linkBank, done, course_id } = await planning();
  await plan('电路', { course_id });
  await study(60, {});
  practise(30);
  expect(await done()).toEqual([]);
  await plan('自由安排');
  // Links are looked up when the entries are read, so the 30 minutes practised before now count
  // for the course as well.
  linkBank();
  expect(await done()).toEqual(['电路']);
  await study(30, {});
  expect(await done()).toEqual(['电路', '自由安排']);
});

// @vitest-environment node
import { expect, test, vi } from 'vitest';
import type { ScheduleEntry } from '@/lib/api/schedules';
import type { StudyPlanCommitResult, StudyPlanDetail, StudyPlanSummary } from '@/lib/api/study-plans';
import { testServer } from '../test';

const { signIn, store } = await testServer({ stepSeconds: 0.01, seeded: true });

async function planned(fields = {}) {
  const learner = await signIn();
  const plan = { title: '电路', total_weeks: 3, ...fields };
  const { id } = (await learner.ask<StudyPlanSummary>('POST /study-plans', plan)).body;
  expect(
    (await learner.ask(`POST /study-plans/${id}/commit-to-schedule`, { start_date: '2026-03-02' })).status,
  ).toBe(409);
  await learner.ask(`POST /study-plans/${id}/ai-generate?mastery_pct=80`);
  const detail = async () => (await learner.ask<StudyPlanDetail>(`GET /study-plans/${id}`)).body;
  await vi.waitFor(async () => expect((await detail()).weeks).toHaveLength(3), 10_000);
  const commit = async (start_date: string) =>
    learner.ask<StudyPlanCommitResult>(`POST /study-plans/${id}/commit-to-schedule`, { start_date });
  const entries = async () => (await learner.ask<ScheduleEntry[]>('GET /schedules/schedules')).body;
  return { learner, id, detail, commit, entries };
}

test('a plan stands in the calendar once, however often it is put there, and goes with its entries', async () => {
  const { learner, id, detail, commit, entries } = await planned();
  const { schedules_created } = (await commit('2026-03-02')).body;
  const [first] = await entries();
  store.schedules.change(first?.id ?? 0, { completed_at: '2026-03-02T12:00:00.000Z' });
  expect((await commit('2026-03-09')).body.schedules_created).toBe(schedules_created - 1);
  const after = await entries();
  expect(after).toHaveLength(schedules_created);
  expect(after.filter(({ scheduled_date }) => scheduled_date < '2026-03-09').map((one) => one.id)).toEqual([
    first?.id,
  ]);
  const { plan, weeks } = await detail();
  expect([plan.status, weeks?.[0]?.week_start, weeks?.[2]?.week_end]).toEqual([
    'active',
    '2026-03-09',
    '2026-03-29',
  ]);
  expect(weeks?.flatMap(({ tasks = [] }) => tasks).filter(({ status }) => status === 'done')).toHaveLength(1);
  await learner.ask(`DELETE /study-plans/${id}`);
  expect(await entries()).toEqual([]);
});

test('the tasks of a course’s plan open its lessons, which count as done once they are', async () => {
  const [course] = store.courses.where({ is_public: true });
  const { commit, entries } = await planned({ course_id: course?.id });
  await commit('2026-03-02');
  const [entry] = (await entries()).filter(({ node_id }) => node_id);
  expect(entry).toMatchObject({ course_id: course?.id, status: 'overdue' });
  store.courseNodes.change(entry?.node_id ?? 0, { is_completed: true });
  expect((await entries()).find(({ id }) => id === entry?.id)?.status).toBe('completed');
});

test.each([
  [{ scheduled_date: '2026-02-31' }, 422],
  [{ start_time: '25:99' }, 422],
  [{ estimated_duration: 0 }, 422],
  [{ title: ' ' }, 422],
  [{}, 200],
])('an entry with %j is answered with %i', async (fields, status) => {
  const { ask } = await signIn();
  const entry = { title: '早读', scheduled_date: '2026-03-02', start_time: '07:30', ...fields };
  expect((await ask('POST /schedules/schedules', entry)).status).toBe(status);
});

test('a template becomes a draft of the learner’s own', async () => {
  const { ask } = await signIn();
  const [template] = store.templates.where({});
  const { plan_id } = (await ask<{ plan_id: number }>(`POST /templates/${template?.id}/join-as-plan`)).body;
  const { plan, weeks } = (await ask<StudyPlanDetail>(`GET /study-plans/${plan_id}`)).body;
  expect([plan.status, weeks?.length]).toEqual(['draft', 4]);
  expect(store.templates.get(template?.id ?? 0)?.clone_count).toBe((template?.clone_count ?? 0) + 1);
});

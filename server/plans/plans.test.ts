// @vitest-environment node
import { expect, test, vi } from 'vitest';
import type { Course, CourseNode } from '@/lib/api/courses';
import type { ScheduleEntry } from '@/lib/api/schedules';
import type { StudyPlanCommitResult, StudyPlanDetail, StudyPlanSummary } from '@/lib/api/study-plans';
import { isLesson } from '@/lib/courses/outline';
import { dayAfter, today } from '../schedules/schedules';
import { mendLengths } from '../seed/plans';
import { testServer } from '../test';

const { signIn, store } = await testServer({ stepSeconds: 0.01, seeded: true });

async function planned(fields = {}, person = signIn()) {
  const learner = await person;
  const plan = { title: '电路', total_weeks: 3, ...fields };
  const { id } = (await learner.ask<StudyPlanSummary>('POST /study-plans', plan)).body;
  expect(
    (await learner.ask(`POST /study-plans/${id}/commit-to-schedule`, { start_date: '2099-03-02' })).status,
  ).toBe(409);
  await learner.ask(`POST /study-plans/${id}/ai-generate?mastery_pct=80`);
  const detail = async () => (await learner.ask<StudyPlanDetail>(`GET /study-plans/${id}`)).body;
  await vi.waitFor(async () => expect((await detail()).weeks).toHaveLength(plan.total_weeks), 50_000);
  const commit = async (start_date: string) =>
    learner.ask<StudyPlanCommitResult>(`POST /study-plans/${id}/commit-to-schedule`, { start_date });
  const entries = async () => (await learner.ask<ScheduleEntry[]>('GET /schedules/schedules')).body;
  return { learner, id, detail, commit, entries };
}

test('a plan stands in the calendar once, however often it is put there, and goes with its entries', async () => {
  const { learner, id, detail, commit, entries } = await planned();
  // A Saturday: the first tasks come on Monday.
  expect((await commit('2099-03-07')).body.start_date).toBe('2099-03-09');
  const { schedules_created } = (await commit('2099-03-02')).body;
  const [first] = await entries();
  store.schedules.change(first?.id ?? 0, { completed_at: '2099-03-02T12:00:00.000Z' });
  expect((await commit('2099-03-09')).body.schedules_created).toBe(schedules_created - 1);
  const after = await entries();
  expect(after).toHaveLength(schedules_created);
  expect(after.filter(({ scheduled_date }) => scheduled_date < '2099-03-09').map((one) => one.id)).toEqual([
    first?.id,
  ]);
  const { plan, weeks } = await detail();
  expect([plan.status, weeks?.[0]?.week_start, weeks?.[2]?.week_end]).toEqual([
    'active',
    '2099-03-09',
    '2099-03-29',
  ]);
  expect(weeks?.flatMap(({ tasks = [] }) => tasks).filter(({ status }) => status === 'done')).toHaveLength(1);
  // Without its entries it can be put there again.
  store.schedules.removeWhere({ plan_id: id });
  expect((await detail()).plan.status).toBe('draft');
  await commit('2099-03-09');
  await learner.ask(`DELETE /study-plans/${id}`);
  expect(await entries()).toEqual([]);
});

test('a course’s plan holds what is still to be learnt of it, and nothing of that is done yet', async () => {
  const learner = await signIn();
  const [guide] = (await learner.ask<Course[]>('GET /learning/courses?include_public=false')).body;
  const nodes = async () =>
    (await learner.ask<CourseNode[]>(`GET /learning/courses/${guide?.id}/nodes`)).body.filter(isLesson);
  async function finish(node: CourseNode | undefined) {
    const { items = [] } = (await learner.ask<CourseNode>(`GET /learning/nodes/${node?.id}`)).body;
    for (const { id } of items) await learner.ask(`POST /learning/items/${id}/progress?completed=true`);
  }
  const [first, second, ...others] = await nodes();
  await finish(first);

  const { detail, commit, entries } = await planned(
    { course_id: guide?.id, total_weeks: 12 },
    Promise.resolve(learner),
  );
  const { weeks = [] } = await detail();
  const studied = weeks.flatMap(({ tasks = [] }) => tasks).filter(({ title }) => title.startsWith('学习'));
  expect(studied.map(({ resources }) => resources?.node_id)).toEqual(
    [second, ...others].map((node) => node?.id),
  );
  for (const { tasks } of weeks) expect(tasks?.some(({ resources }) => resources?.node_id)).toBe(true);

  await commit('2099-03-02');
  const done = async () => (await entries()).filter(({ status }) => status === 'completed');
  expect(await done()).toEqual([]);
  await finish(second);
  // The reviews of it are still to be done.
  expect((await done()).map(({ title }) => title)).toEqual([`学习「${second?.title}」`]);
});

test('a plan without a course goes through the learner’s own notes on it, and each entry tells of what', async () => {
  const learner = await signIn();
  const section = '在恒定电压下，导体中的电流与电阻成反比，这就是欧姆定律的内容。'.repeat(4);
  const notes = ['欧姆定律', '串联与并联', '电功率'].map((title) => `# ${title}\n\n${section}\n`).join('\n');
  for (const [name, text] of [
    ['电路笔记.md', notes],
    ['会计笔记.md', notes],
  ] as const) {
    const form = new FormData();
    form.append('file', new File([text], name));
    await learner.ask('POST /study/contents/upload', form);
  }
  const title = '电路期末复习';
  const { detail, commit, entries } = await planned({ title }, Promise.resolve(learner));
  const tasks = (await detail()).weeks?.flatMap(({ tasks = [] }) => tasks) ?? [];
  const studied = tasks.filter((task) => task.title.startsWith('学习')).map((task) => task.title);
  expect(studied.join()).toMatch(/电路笔记：.*欧姆定律.*电路笔记：.*电功率/);
  expect(tasks.map((task) => task.title).join()).not.toContain('会计');
  await commit('2099-03-02');
  for (const entry of await entries()) expect(entry.title).toContain('电路');
});

test('a plan begins today at the earliest', async () => {
  const { commit } = await planned();
  expect((await commit(dayAfter(today(), -1))).status).toBe(422);
  expect((await commit(today())).status).toBe(200);
});

test.each([
  [{ scheduled_date: '2026-02-31' }, 422],
  [{ start_time: '25:99' }, 422],
  [{ estimated_duration: 0 }, 422],
  [{ title: ' ' }, 422],
  [{}, 200],
])('an entry with %j is answered with %i', async (fields, status) => {
  const { ask } = await signIn();
  const entry = { title: '早读', scheduled_date: '2099-03-02', start_time: '07:30', ...fields };
  expect((await ask('POST /schedules/schedules', entry)).status).toBe(status);
});

test('an entry lasts as long as its times tell, also one from before', async () => {
  const { ask } = await signIn();
  const written = { title: '模考', scheduled_date: '2099-03-02', start_time: '09:00', end_time: '11:00' };
  const path = '/schedules/schedules';
  const { body } = await ask<ScheduleEntry>(`POST ${path}`, { ...written, estimated_duration: 30 });
  expect(body.estimated_duration).toBe(120);
  const change = async (fields: object) => (await ask<ScheduleEntry>(`PUT ${path}/${body.id}`, fields)).body;
  expect(await change({ start_time: '14:00' })).toMatchObject({ end_time: '16:00', estimated_duration: 120 });
  expect(await change({ title: '真题' })).toMatchObject({ end_time: '16:00', estimated_duration: 120 });
  expect(await change({ end_time: null })).toMatchObject({ end_time: null, estimated_duration: 120 });
  store.schedules.change(body.id, { end_time: '15:00', estimated_duration: 30 });
  mendLengths({ store });
  expect(store.schedules.get(body.id)).toMatchObject({ end_time: '15:00', estimated_duration: 60 });
});

test.each([
  ['a Saturday', '2099-03-07'],
  ['a Wednesday', '2099-03-04'],
])('a plan for every day begins on the chosen day, %s, and keeps its order', async (_, start_date) => {
  const { ask } = await signIn();
  const daily = store.templates.first({ title: '四级单词三周冲刺' });
  const { plan_id } = (await ask<{ plan_id: number }>(`POST /templates/${daily?.id}/join-as-plan`)).body;
  await ask(`POST /study-plans/${plan_id}/commit-to-schedule`, { start_date });
  const { body } = await ask<ScheduleEntry[]>('GET /schedules/schedules');
  const words = [1, 41, 81, 121, 161, 201, 241];
  expect(body.map(({ title, scheduled_date }) => [scheduled_date, Number(title?.match(/\d+/))])).toEqual(
    [...words, ...words, ...words].map((word, place) => [dayAfter(start_date, place), word]),
  );
});

test('a template becomes a draft of the learner’s own', async () => {
  const { ask } = await signIn();
  const [template] = store.templates.where({});
  const { plan_id } = (await ask<{ plan_id: number }>(`POST /templates/${template?.id}/join-as-plan`)).body;
  const { plan, weeks } = (await ask<StudyPlanDetail>(`GET /study-plans/${plan_id}`)).body;
  expect([plan.status, weeks?.length]).toEqual(['draft', 4]);
  expect(store.templates.get(template?.id ?? 0)?.clone_count).toBe((template?.clone_count ?? 0) + 1);
});

/*
 * Checks the pure helpers that turn plans and templates into weeks, days, steps and short texts.
 * Small builders make just the fields a case needs, and dates are passed in, so no result hangs on
 * the day of the run.
 */
import { expect, test } from 'vitest';
import type { ScheduleTemplateItem } from '@/lib/api/plan-templates';
import type { StudyPlanSummary, StudyPlanTask } from '@/lib/api/study-plans';
import { readTemplate, splitDescription, stripStepPrefix } from './template';
import { formatDurationDays, minutesText, planCourses, planPeriodText, studyMinutes } from './texts';
import { findCurrentPlanWeek, groupTasksByWeekDay } from './weeks';

const week = (week_no: number, week_start: string, week_end: string) => ({
  week_no,
  week_start,
  week_end,
  phases: [],
  tasks: [],
});
const weeks = [week(1, '2026-03-02', '2026-03-08'), week(2, '2026-03-09', '2026-03-15')];

// Both ends of a week belong to it. The day after the last week gives the number of weeks, here 2,
// not -1.
test.each([
  ['2026-03-01', -1],
  ['2026-03-02', 0],
  ['2026-03-15', 1],
  ['2026-03-16', 2],
])('on %s the week at %i is the one', (day, place) => {
  // A time without a zone is read as local, so the day stays the same wherever the test runs.
  expect(findCurrentPlanWeek(weeks, new Date(`${day}T12:00`))).toBe(place);
});

const task = (id: number, day_no?: number | string, more = {}): StudyPlanTask => ({
  id,
  title: '',
  resources: { day_no },
  ...more,
});
test('tasks stand on their days, or evenly where one has none', () => {
  const daysOf = (tasks: StudyPlanTask[]) =>
    groupTasksByWeekDay(tasks).map(({ day, tasks }) => [day, tasks.length]);
  // A day may come as text: '3' and 3 fall together.
  expect(daysOf([task(1, '3'), task(2, 1), task(3, 3)])).toEqual([
    [1, 1],
    [3, 2],
  ]);
  // Id 0 gets day 8, which is no weekday, and so do 8 and 9 by their ids. One such task is enough
  // to drop all the stated days: ten tasks over seven days make ceil(10 / 7) = 2 a day, filling
  // days 1 to 5.
  expect(daysOf(Array.from({ length: 10 }, (_, id) => task(id, id || 8)))).toEqual(
    [1, 2, 3, 4, 5].map((day) => [day, 2]),
  );
  expect(daysOf([])).toEqual([]);
  // A count of 0 is taken as 1 and negative minutes as 0: 25 × 1 + 0 × 1 = 25.
  expect(
    studyMinutes([task(1, 1, { est_minutes: 25, suggested_count: 0 }), task(2, 1, { est_minutes: -5 })]),
  ).toBe(25);
});

test('a template is read by its phases, and what marks a course becomes a way to it', () => {
  const item = (id: number, more: Partial<ScheduleTemplateItem>): ScheduleTemplateItem => ({
    id,
    title: `${id}`,
    ...more,
  });
  const { steps, courses, summary } = readTemplate({
    template: { title: '', duration_days: 14, status: '已发布' },
    items: [
      item(1, { kind: 'phase', day_offset: 7 }),
      item(2, { kind: 'phase', description: '**先听**\n站内课程 ID：12\n再做题' }),
      item(3, { parent_id: 1, estimated_duration: 90, description: '站内课程ID 12' }),
    ],
  });
  // Phase 2 has no offset, counts as day 0 and so precedes phase 1 on day 7. Phase 1 has no
  // `courseId`, though its task names course 12: a step looks only at its own description.
  expect(
    steps.map(({ id, tasks, subtitle, body, courseId }) => [id, tasks.length, subtitle, body, courseId]),
  ).toEqual([
    [2, 0, '先听', '再做题', 12],
    [1, 1, '', '', undefined],
  ]);
  // Course 12 is named twice but listed once, under the title met first. The three tasks include
  // the phases.
  expect([courses, summary]).toEqual([
    [{ id: 12, title: '2' }],
    ['2 周 · 已发布', '共 3 项任务', '预计 1 小时 30 分钟'],
  ]);
  // A prefix with nothing after it stays, or the title would be empty.
  expect(['第 3 步：刷题', 'STEP 2: 复盘', '第3步：'].map(stripStepPrefix)).toEqual([
    '刷题',
    '复盘',
    '第3步：',
  ]);
  expect(splitDescription('\n')).toEqual({ subtitle: '', body: '' });
  // 45 days are 1.5 months, rounded to 2. Zero minutes are still written out, while zero days give
  // no text.
  expect([[10, 14, 45, 0].map(formatDurationDays), [0, 45, 120].map(minutesText)]).toEqual([
    ['10 天', '2 周', '2 个月', ''],
    ['0 分钟', '45 分钟', '2 小时'],
  ]);
});

const [from, to] = ['2026-03-01', '2026-12-14'];
// The first row shows that a full timeline outranks `start_date`; the last, that an end without a
// start is not shown.
test.each<[string, Partial<StudyPlanSummary>]>([
  [
    '4 周 · 3/1 → 12/14',
    { total_weeks: 4, timeline_start: from, timeline_end: to, start_date: '2025-01-01' },
  ],
  ['3/1 → 12/14', { start_date: from, end_date: to }],
  ['8 周 · 从 3/1 开始', { total_weeks: 8, start_date: from }],
  ['4 周（起始日待定）', { total_weeks: 4 }],
  ['起始日待定，与助手敲定后写入', { status: 'draft' }],
  ['未排入日历', { status: 'active', end_date: to }],
])('a plan lies “%s”', (text, plan) => expect(planPeriodText(plan as StudyPlanSummary)).toBe(text));

test('a plan counts its courses where there are several, also one without a name', () => {
  const told = (...titles: string[]) => {
    const { titles: names, count } = planCourses({
      reference_courses: titles.map((title, id) => ({ id, title })),
    } as StudyPlanSummary);
    return names + count;
  };
  // A blank title is left out of the names but still counted.
  expect([told('力学'), told('力学', ' '), told()]).toEqual(['力学', '力学  · 共 2 门', '']);
});

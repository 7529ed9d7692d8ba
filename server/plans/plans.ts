import { setTimeout as pause } from 'node:timers/promises';
import type { StudyPlanDetail, StudyPlanSummary, StudyPlanWeek } from '@/lib/api/study-plans';
import { courseIdsIn } from '@/lib/calendar/templates';
import { grouped } from '@/lib/grouped';
import { splitDescription, stripStepPrefix } from '@/lib/plans/template';
import { now } from '../clock';
import { outlineOf } from '../courses/outline';
import type { Course } from '../courses/records';
import type { Helpers } from '../helpers/helpers';
import type { Contents } from '../library/contents';
import { lessonsAhead, makePlan, REVIEW, WORKDAYS } from '../making/courses/plan';
import { untilKept } from '../patience';
import { gone, refuse } from '../refusal';
import { dayAfter, isWeekend, type Schedules } from '../schedules/schedules';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import { ownLessons } from './own-lessons';
import type { Plan, PlanTask } from './records';

export type Plans = ReturnType<typeof openPlans>;

/** What learners want to get through in how many weeks. */
export function openPlans(
  store: Store,
  { schedules, ...material }: { schedules: Schedules; contents: Contents; helpers: Helpers },
  stepSeconds: number,
) {
  const { plans, planPhases, planTasks, courses, courseNodes, templates, templateItems, together } = store;
  let closed = false;

  const own = (user: User, id: number) => plans.first({ id, user_id: user.id }) ?? gone('计划不存在');
  const change = (id: number, fields: Partial<Plan>) => plans.change(id, { ...fields, updated_at: now() });

  function listed(list: Plan[]): Shown<StudyPlanSummary>[] {
    const plan_id = list.map(({ id }) => id);
    const phases = planPhases.countBy('plan_id', { plan_id });
    const tasks = planTasks.countBy('plan_id', { plan_id });
    const written = store.schedules.countBy('plan_id', { plan_id });
    const named = courses.where({ id: list.flatMap(({ course_id }) => course_id ?? []) });
    return list.map(({ user_id: _, course_id, generating_for, created_at: __, ...plan }) => ({
      ...plan,
      // Its learner may have taken all of it out of the calendar again.
      status: plan.status === 'active' && !written.get(plan.id) ? 'draft' : plan.status,
      is_generating: generating_for !== null,
      start_date: plan.timeline_start,
      end_date: plan.timeline_end,
      phase_count: phases.get(plan.id) ?? 0,
      task_count: tasks.get(plan.id) ?? 0,
      reference_courses: named.filter(({ id }) => id === course_id).map(({ id, title }) => ({ id, title })),
    }));
  }

  /** How far each task is, by what was done of it in the calendar. */
  function progressOf(plan_id: number) {
    const entries = store.schedules.where({ plan_id });
    const done = new Set(
      schedules
        .shown(entries)
        .filter(({ status }) => status === 'completed')
        .map(({ id }) => id),
    );
    const byTask = grouped(entries, ({ plan_task_id }) => plan_task_id);
    return (task: PlanTask) => {
      const all = byTask.get(task.id) ?? [];
      const finished = all.filter(({ id }) => done.has(id)).length;
      if (!finished) return 'todo' as const;
      return finished === all.length ? ('done' as const) : ('in_progress' as const);
    };
  }

  function weeksOf({ id: plan_id, timeline_start }: Plan): Shown<StudyPlanWeek>[] {
    const statusOf = progressOf(plan_id);
    const phases = grouped(planPhases.where({ plan_id }), ({ week_no }) => week_no);
    const all = planTasks.where({ plan_id });
    const tasks = grouped(all, ({ week_no }) => week_no);
    // Courses and lessons that were deleted meanwhile get no link.
    const idsOf = (found: { id: number }[]) => new Set(found.map(({ id }) => id));
    const nodes = idsOf(courseNodes.where({ id: all.flatMap(({ node_id }) => node_id ?? []) }));
    const known = idsOf(courses.where({ id: all.flatMap(({ course_id }) => course_id ?? []) }));
    const numbers = [...new Set([...phases.keys(), ...tasks.keys()])].sort((one, other) => one - other);
    return numbers.map((week_no) => {
      const inWeek = (tasks.get(week_no) ?? []).map((task) => {
        const { id, title, description, est_minutes, suggested_count, order_no } = task;
        const resources = {
          node_id: nodes.has(task.node_id ?? 0) ? task.node_id : null,
          course_id: known.has(task.course_id ?? 0) ? task.course_id : null,
          day_no: task.day_no,
        };
        const status = statusOf(task);
        return { id, title, description, est_minutes, suggested_count, order_no, resources, status };
      });
      const done = inWeek.filter(({ status }) => status === 'done').length;
      const status = !done ? 'todo' : done === inWeek.length ? 'done' : 'in_progress';
      return {
        week_no,
        week_start: timeline_start && dayAfter(timeline_start, 7 * (week_no - 1)),
        week_end: timeline_start && dayAfter(timeline_start, 7 * week_no - 1),
        phases: (phases.get(week_no) ?? []).map(({ id, title, description }) => ({
          id,
          title,
          description,
          status,
        })),
        tasks: inWeek,
      };
    });
  }

  /** Writes the weeks of a plan, after a while. */
  async function write(id: number) {
    await pause(stepSeconds * 3000);
    const begun = plans.get(id);
    const own = begun && !begun.course_id ? await ownLessons({ store, ...material }, begun) : [];
    await untilKept(() =>
      together(() => {
        const plan = plans.get(id);
        if (closed || !plan || plan.generating_for === null) return;
        const { user_id, course_id, title, total_weeks: weeks, generating_for: mastery } = plan;
        const course = course_id ? courses.get(course_id) : undefined;
        const nodesOf = ({ id: course_id, layout, user_id: owner }: Course) =>
          outlineOf(courseNodes.where({ course_id }), layout, owner === user_id);
        const lessons = course ? lessonsAhead(nodesOf(course)) : own;
        for (const [place, { phases, tasks }] of makePlan({ title, weeks, mastery, lessons }).entries()) {
          const week = { plan_id: id, week_no: place + 1 };
          for (const phase of phases) planPhases.add({ ...week, ...phase });
          for (const task of tasks) planTasks.add({ ...week, ...task });
        }
        const target_audience = course ? `正在学习「${course.title}」的学员` : '希望按周推进的自学者';
        change(id, { generating_for: null, target_audience });
      }),
    );
  }
  // Whatever was being written when the server went down begins anew.
  for (const { id, generating_for } of plans.where({}))
    if (generating_for !== null) write(id).catch(console.error);

  return {
    own,
    listed,
    detail: (plan: Plan): Shown<StudyPlanDetail> => ({
      plan: listed([plan])[0] ?? gone('计划不存在'),
      weeks: weeksOf(plan),
    }),
    generate(plan: Plan, mastery: number) {
      if (planTasks.count({ plan_id: plan.id })) refuse(409, '计划已经生成');
      const isNew = plan.generating_for === null;
      change(plan.id, { generating_for: mastery });
      if (isNew) write(plan.id).catch(console.error);
    },

    /** Puts the tasks into the calendar. What was done already stays; the rest is written anew, however often. */
    commit: (user: User, plan: Plan, start: string) =>
      together(() => {
        const tasks = planTasks.where({ plan_id: plan.id });
        if (!tasks.length) refuse(409, '计划尚未生成');
        const entries = store.schedules.where({ plan_id: plan.id });
        const done = schedules.shown(entries).flatMap(({ id, status }) => (status === 'completed' ? id : []));
        const kept = entries.filter(({ id }) => done.includes(id));
        for (const { id } of entries) if (!done.includes(id)) store.schedules.remove(id);
        const weeks = Math.max(...tasks.map(({ week_no }) => week_no));
        const end = dayAfter(start, 7 * weeks - 1);
        if (end < start) refuse(422, '日期太远了，请换一个起始日');
        const written: string[] = [];
        for (const [week_no, inWeek] of grouped(tasks, (task) => task.week_no)) {
          const week = Array.from({ length: 7 }, (_, place) => dayAfter(start, 7 * (week_no - 1) + place));
          // Its tasks fall on workdays, unless there are too few for them.
          const isFull = inWeek.some((task) => task.day_no + task.suggested_count - 1 > WORKDAYS);
          const days = isFull ? week : week.filter((day) => !isWeekend(day));
          for (const { id: plan_task_id, day_no, suggested_count, order_no, ...task } of inWeek) {
            const finished = kept.filter((entry) => entry.plan_task_id === plan_task_id).length;
            for (let time = finished; time < suggested_count; time++) {
              const scheduled_date = days[(day_no + time - 1) % days.length] ?? start;
              store.schedules.add({
                user_id: user.id,
                plan_id: plan.id,
                plan_task_id,
                // There it stands among those of other plans.
                title: task.title === REVIEW ? `${plan.title}：${REVIEW}` : task.title,
                description: task.description || null,
                node_id: task.node_id,
                course_id: task.course_id ?? plan.course_id,
                estimated_duration: task.est_minutes,
                scheduled_date,
                sort_order: order_no,
              });
              written.push(scheduled_date);
            }
          }
        }
        change(plan.id, {
          status: 'active',
          timeline_start: start,
          timeline_end: end,
        });
        // A week that begins on its end has its first task days later.
        return { schedules_created: written.length, start_date: written.sort()[0] ?? start };
      }),

    remove: ({ id: plan_id }: Plan) =>
      together(() => {
        store.schedules.removeWhere({ plan_id });
        planPhases.removeWhere({ plan_id });
        planTasks.removeWhere({ plan_id });
        plans.remove(plan_id);
      }),

    /** Makes a template the learner's own: a draft with its weeks. */
    join: (user: User, template_id: number) =>
      together(() => {
        const template = templates.get(template_id) ?? gone('计划模板不存在');
        const items = templateItems.where({ template_id });
        const weekOf = (offset: number) => Math.floor(offset / 7) + 1;
        const [course_id = null] = courseIdsIn(
          [template, ...items].map(({ description }) => description).join('\n'),
        );
        const plan = plans.add({
          user_id: user.id,
          title: template.title,
          goal: template.description.split('\n')[0] ?? '',
          description: template.description,
          total_weeks: Math.ceil(Number(template.duration_days) / 7),
          course_id: course_id && courses.get(course_id) ? course_id : null,
          target_audience: template.target_audience ?? '',
        });
        for (const { kind, title, description, day_offset, estimated_duration } of items) {
          const day = day_offset ?? 0;
          const { subtitle, body } = splitDescription(description);
          const week = {
            plan_id: plan.id,
            week_no: weekOf(day),
            title: stripStepPrefix(title),
            description: [subtitle, body].filter(Boolean).join('\n'),
          };
          if (kind === 'phase') planPhases.add(week);
          else
            planTasks.add({
              ...week,
              est_minutes: estimated_duration ?? 30,
              order_no: day,
              day_no: (day % 7) + 1,
              course_id: courseIdsIn(description)[0] ?? null,
            });
        }
        templates.change(template_id, { clone_count: template.clone_count + 1 });
        return { plan_id: plan.id };
      }),
    close() {
      closed = true;
    },
  };
}

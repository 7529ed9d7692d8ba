/*
 * Answers requests about a learner's study plans and about the schedule templates a plan can start
 * from. Handlers check and fill in the input, then leave the work to `plans`. Where a route names
 * one plan, the id first goes through `plans.own` together with the user, and only its result is
 * passed on to be shown, generated, committed or removed. Templates are read straight from the
 * store through open routes, while joining one needs a user and answers with a plan id.
 */
import type { ScheduleTemplate, ScheduleTemplateDetail } from '@/lib/api/plan-templates';
import type { StudyPlanCommitResult, StudyPlanDetail, StudyPlanSummary } from '@/lib/api/study-plans';
import type { Context } from '../context';
import { gone, refuse } from '../refusal';
import { dayIn, today } from '../schedules/schedules';
import { without } from '../shown';

const MOST_WEEKS = 104;
const STATUSES = ['draft', 'active', 'completed', 'archived'] as const;

export function studyPlanRoutes({ route, store, plans, courses }: Context) {
  route('GET /study-plans')<StudyPlanSummary[]>(({ user, query }) => {
    const status = query.choice('status', STATUSES);
    return plans.listed(
      store.plans.where({ user_id: user.id, status }, { newest: true, ...query.slice(50) }),
    );
  });
  route('POST /study-plans')<StudyPlanSummary>(({ user, body }) => {
    const course_id = body.id('course_id');
    // A missing length becomes 8 weeks. A 0 that was sent survives the `??` and is raised to 1
    // further down, while 105 is refused rather than cut to 104.
    const weeks = body.count('total_weeks') ?? 8;
    if (weeks > MOST_WEEKS) refuse(422, `计划最长 ${MOST_WEEKS} 周`);
    // The course is optional: without an id the `&&` passes the empty value on, otherwise
    // `courses.seen` has to accept this user before the id is stored.
    const plan = store.plans.add({
      user_id: user.id,
      title: body.text('title') || refuse(422, '请填写计划名称'),
      goal: body.text('goal'),
      total_weeks: Math.max(1, weeks),
      course_id: course_id && courses.seen(user, course_id).id,
    });
    return plans.listed([plan])[0] ?? gone('计划不存在');
  });
  route('GET /study-plans/{plan_id}')<StudyPlanDetail>(({ user, params }) =>
    plans.detail(plans.own(user, params.plan_id)),
  );
  route('POST /study-plans/{plan_id}/ai-generate')(({ user, params, query }) => {
    plans.generate(plans.own(user, params.plan_id), query.count('mastery_pct', 100) ?? 60);
    return { success: true };
  });
  route('POST /study-plans/{plan_id}/commit-to-schedule')<StudyPlanCommitResult>(({ user, params, body }) => {
    const start = dayIn(body.text('start_date'));
    // The comparison is strict, so a plan may still start today.
    if (start < today()) refuse(422, '起始日已经过去了，请选今天或以后的日期');
    return plans.commit(user, plans.own(user, params.plan_id), start);
  });
  route('DELETE /study-plans/{plan_id}')(({ user, params }) => {
    plans.remove(plans.own(user, params.plan_id));
    return { success: true };
  });

  route.open('GET /templates/market')<ScheduleTemplate[]>(({ query }) =>
    store.templates.where({ category: query.text('category') || undefined }, query.slice(50)),
  );
  route.open('GET /templates/{template_id}')<ScheduleTemplateDetail>(({ params }) => {
    const { id, title, description, duration_days } =
      store.templates.get(params.template_id) ?? gone('计划模板不存在');
    return {
      template: { title, description, duration_days, status: '已发布' },
      items: store.templateItems.where({ template_id: id }).map((item) => without(item, 'template_id')),
    };
  });
  route('POST /templates/{template_id}/join-as-plan')<{ plan_id: number }>(({ user, params }) =>
    plans.join(user, params.template_id),
  );
}

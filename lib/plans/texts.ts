import type { Course } from '@/lib/api/courses';
import type { ScheduleTemplate } from '@/lib/api/plan-templates';
import type { StudyPlanSummary, StudyPlanTask } from '@/lib/api/study-plans';
import { lastActivityTimestampMs } from '@/lib/courses/progress';
import { parseIsoLocal } from '@/lib/days';
import { monthDay, shortMonthDay } from '@/lib/time';

type Look = { label: string; color: string; fill: string };
const GREY = { color: '#64748b', fill: 'rgba(100,116,139,0.14)' };
const BLUE = { color: '#3D5AD4', fill: 'rgba(111,141,255,0.16)' };
const STATUSES: Record<StudyPlanSummary['status'], Look> = {
  draft: { label: '草稿', ...BLUE },
  active: { label: '执行中', color: '#15803d', fill: 'rgba(34,197,94,0.14)' },
  completed: { label: '已完成', ...GREY },
  archived: { label: '已归档', ...GREY },
};
export const planStatusVisual = ({ status, is_generating }: StudyPlanSummary): Look =>
  is_generating
    ? { label: '生成中', color: '#b45309', fill: 'rgba(245,158,11,0.2)' }
    : (STATUSES[status] ?? { label: '未执行', ...BLUE });

/** In its own view a plan says what has happened to it. */
export const planViewVisual = (plan: StudyPlanSummary): Look =>
  plan.status === 'active' ? { ...planStatusVisual(plan), label: '已写入日历' } : planStatusVisual(plan);

/** How well its learner wants to know it, which its goal says. */
export const masteryOf = ({ goal }: StudyPlanSummary) => Number(/(\d+)%/.exec(goal ?? '')?.[1] ?? 60);

const RANKS: StudyPlanSummary['status'][] = ['draft', 'active', 'completed', 'archived'];
/** What is still to be put into the calendar first, then what is under way; the last changed first. */
export const inPlanOrder = (plans: StudyPlanSummary[]) =>
  plans.toSorted(
    (one, other) =>
      RANKS.indexOf(one.status) - RANKS.indexOf(other.status) ||
      (other.updated_at ?? '').localeCompare(one.updated_at ?? ''),
  );

export const dayText = (day: string) => {
  const date = parseIsoLocal(day.slice(0, 10));
  return date ? monthDay(date) : day;
};

/** "3/5" */
const fmtIsoShort = (day: string) => {
  const date = parseIsoLocal(day.slice(0, 10));
  return date ? shortMonthDay(date) : day;
};

/** How long a plan is and when it lies, as a list of plans puts it. */
export function planPeriodText(plan: StudyPlanSummary) {
  const { status, total_weeks, start_date, end_date, timeline_start, timeline_end } = plan;
  const weeks = total_weeks ? `${total_weeks} 周` : '';
  const [start, end] =
    timeline_start && timeline_end ? [timeline_start, timeline_end] : [start_date, end_date];
  if (!start) {
    if (weeks) return `${weeks}（起始日待定）`;
    return status === 'draft' ? '起始日待定，与助手敲定后写入' : '未排入日历';
  }
  const period = end ? `${fmtIsoShort(start)} → ${fmtIsoShort(end)}` : `从 ${fmtIsoShort(start)} 开始`;
  return weeks ? `${weeks} · ${period}` : period;
}

/** The titles of what a plan is made from; then how many courses that are, where there are several. */
export function planCourses({ reference_courses: courses }: StudyPlanSummary) {
  const titles = courses.flatMap(({ title }) => title?.trim() || []).join('、');
  return { titles, count: titles && courses.length > 1 ? `  · 共 ${courses.length} 门` : '' };
}

/** What the learner has last been busy with first. */
export const sortCoursesForHub = (courses: Course[]) =>
  courses.toSorted(
    (one, other) =>
      lastActivityTimestampMs(other) - lastActivityTimestampMs(one) ||
      (other.updated_at ?? '').localeCompare(one.updated_at ?? ''),
  );

/** From when to when, as a plan's own view puts it. */
export function planSpanText({ timeline_start, timeline_end, start_date }: StudyPlanSummary) {
  if (timeline_start && timeline_end) return `${dayText(timeline_start)} 至 ${dayText(timeline_end)}`;
  return start_date
    ? `起始锚定：${dayText(start_date)} · 条目按「周次」对齐，确认起始周后日期会铺满`
    : '尚未写入「计划起始日期」——与助手确认写入后即可显示完整日历跨度';
}

/** "2 周", "3 个月" */
export function formatDurationDays(duration: ScheduleTemplate['duration_days']) {
  const days = Number(duration);
  if (!(days > 0)) return '';
  if (days >= 30) return `${Math.round(days / 30)} 个月`;
  return days % 7 ? `${days} 天` : `${days / 7} 周`;
}

/** "1 小时 30 分钟" */
export function minutesText(minutes: number) {
  const [hours, rest] = [Math.floor(minutes / 60), Math.round(minutes % 60)];
  return [hours && `${hours} 小时`, (rest || !hours) && `${rest} 分钟`].filter(Boolean).join(' ');
}

export const studyMinutes = (tasks: StudyPlanTask[]) =>
  tasks.reduce(
    (sum, { est_minutes, suggested_count }) =>
      sum + Math.max(0, est_minutes ?? 0) * Math.max(1, suggested_count ?? 1),
    0,
  );
export const doneOf = (tasks: StudyPlanTask[]) => tasks.filter(({ status }) => status === 'done').length;

const TASK_STATUSES: Record<string, string> = { done: '完成', skipped: '跳过', in_progress: '进行中' };
export const itemStatusZh = (status: string | undefined) => TASK_STATUSES[status ?? ''] ?? '待做';

import type { ScheduleTemplate, ScheduleTemplateItem } from '@/lib/api/plan-templates';
import type { StudyPlanSummary } from '@/lib/api/study-plans';
import { now } from '../clock';
import type { Records, Stored } from '../records';

export type Plan = Stored & {
  user_id: number;
  title: string;
  goal: string;
  description: string;
  status: StudyPlanSummary['status'];
  total_weeks: number;
  /** From when to when it stands in the calendar. */
  timeline_start: string | null;
  timeline_end: string | null;
  course_id: number | null;
  target_audience: string;
  /** How much of it the learner wants to master, while its weeks are being written. */
  generating_for: number | null;
  created_at: string;
  updated_at: string;
};
export type PlanPhase = Stored & { plan_id: number; week_no: number; title: string; description: string };
export type PlanTask = Stored & {
  plan_id: number;
  week_no: number;
  title: string;
  description: string;
  est_minutes: number;
  suggested_count: number;
  order_no: number;
  day_no: number;
  node_id: number | null;
  course_id: number | null;
};

export type Template = Stored &
  Required<Omit<ScheduleTemplate, 'id' | 'clone_count'>> & { description: string; clone_count: number };
export type TemplateItem = Stored &
  Required<Omit<ScheduleTemplateItem, 'id'>> & { template_id: number; description: string };

export const planCollections = ({ collection }: Records) => ({
  plans: collection<Plan>('study_plans', 'user_id').with({
    goal: '',
    description: '',
    status: 'draft',
    total_weeks: 8,
    timeline_start: null,
    timeline_end: null,
    course_id: null,
    target_audience: '',
    generating_for: null,
    created_at: now,
    updated_at: now,
  }),
  planPhases: collection<PlanPhase>('plan_phases', 'plan_id').with({ description: '' }),
  planTasks: collection<PlanTask>('plan_tasks', 'plan_id').with({
    description: '',
    suggested_count: 1,
    node_id: null,
    course_id: null,
  }),
  templates: collection<Template>('plan_templates').with({ clone_count: 0 }),
  templateItems: collection<TemplateItem>('plan_template_items', 'template_id').with({
    parent_id: null,
    start_time: null,
  }),
});

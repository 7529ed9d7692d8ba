import { call } from './call';
import { list, record } from './complete';

/** A public study plan that learners take over. */
export type ScheduleTemplate = {
  id: number;
  title: string;
  /** Names courses of the app as "站内课程 ID 12", and videos by their id. */
  description?: string | null;
  duration_days?: number | string | null;
  clone_count: number;
  /** Else it is a picked one. */
  is_official?: boolean;
  category?: string | null;
  tags?: string[] | null;
  target_audience?: string | null;
};
export type ScheduleTemplateItem = {
  id: number;
  kind?: 'phase' | 'task';
  /** The phase of a task. */
  parent_id?: number | null;
  title: string;
  description?: string | null;
  /** The day of the plan, from 0. */
  day_offset?: number | null;
  start_time?: string | null;
  estimated_duration?: number | null;
};
export type ScheduleTemplateDetail = {
  template: Pick<ScheduleTemplate, 'title' | 'description' | 'duration_days'> & { status?: string };
  items: ScheduleTemplateItem[];
};

const template = record<ScheduleTemplate>({ clone_count: 0 });
const detail = record<ScheduleTemplateDetail>({ template: record({}), items: list() });
const asLearner = { user: 'body', refusal: '需要登录' } as const;

export const planTemplateApi = {
  listScheduleTemplatesMarket: call('GET /templates/market', {
    answer: list(template),
    defaults: { limit: 50 },
  })<ScheduleTemplate[], { limit?: number; offset?: number; category?: string }>,
  getScheduleTemplateDetail: call('GET /templates/{template_id}', {
    answer: detail,
    user: 'address',
  })<ScheduleTemplateDetail>,
  applyScheduleTemplate: call('POST /templates/{template_id}/apply', asLearner)<
    { count: number },
    { start_date: string }
  >,
  joinTemplateAsPlan: call('POST /templates/{template_id}/join-as-plan', asLearner)<{ plan_id: number }>,
};

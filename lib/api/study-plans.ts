/*
 * Binds the endpoints of study plans, from a new plan to its tasks in the calendar. `create`
 * answers a plan whose id the later calls need in their path: `aiGenerate` has the weeks written,
 * `detail` reads them, and `commitToSchedule` answers how many calendar entries came of it.
 * Reading has a value for guests, while writing carries a refusal text. The list and the detail
 * share one reader for the plan, so its defaults are the same in both.
 */
import { call, guestsGet, orElse } from './call';
import { list, record } from './complete';

export type StudyPlanSummary = {
  id: number;
  title: string;
  goal?: string | null;
  description?: string | null;
  /** Its weeks are being written. */
  is_generating?: boolean;
  /** "active" once its tasks stand in the calendar. */
  status: 'draft' | 'active' | 'completed' | 'archived';
  phase_count: number;
  task_count: number;
  total_weeks?: number | null;
  start_date?: string | null;
  end_date?: string | null;
  /** What it takes up in the calendar. */
  timeline_start?: string | null;
  timeline_end?: string | null;
  reference_courses: { id: number; title: string }[];
  target_audience?: string | null;
  updated_at?: string | null;
};
/**
 * Of tasks and phases. A plan's own `status` has other words: a finished task is 'done', a
 * finished plan 'completed'.
 */
type Progress = 'todo' | 'in_progress' | 'done' | 'skipped';
/**
 * A week's load is `est_minutes` times `suggested_count`: 30 minutes, 3 times a week, make 90.
 * Either may be null or missing, so check both before multiplying.
 */
export type StudyPlanTask = {
  id: number;
  title: string;
  description?: string | null;
  status?: Progress;
  /** Of one time. */
  est_minutes?: number | null;
  /** How many times a week. */
  suggested_count?: number | null;
  order_no?: number | null;
  /** Numbers may come as texts. */
  resources?: {
    /**
     * Convert these before comparing, as '12' === 12 is false. Check for null first, since
     * `Number(null)` is 0 and would pass for a real number.
     */
    node_id?: number | string | null;
    course_id?: number | string | null;
    /** From 1 to 7. */
    day_no?: number | string | null;
    day_index?: number | string | null;
  } | null;
};
export type StudyPlanPhase = { id: number; title: string; description?: string | null; status?: Progress };
/**
 * Phases and tasks stand side by side: a task has no field that names its phase.
 */
export type StudyPlanWeek = {
  week_no: number;
  week_start?: string | null;
  week_end?: string | null;
  phases: StudyPlanPhase[];
  tasks: StudyPlanTask[];
};
/** It has no weeks until they have been written. */
export type StudyPlanDetail = { plan: StudyPlanSummary; weeks: StudyPlanWeek[] };
export type StudyPlanCommitResult = { schedules_created: number; start_date?: string | null };

type PlanFilter = { status?: string; include_archived?: boolean; limit?: number; offset?: number };
/**
 * Only the title is required.
 */
type NewPlan = {
  title: string;
  goal?: string | null;
  total_weeks?: number | null;
  start_date?: string | null;
  course_id?: number | null;
};

const plan = record<StudyPlanSummary>({ phase_count: 0, task_count: 0, reference_courses: list() });
const week = record<StudyPlanWeek>({ phases: list(), tasks: list() });
/**
 * Built from the two readers above, which must be declared first. Its `weeks` are read as a list,
 * which suits a plan that has none yet.
 */
const detail = record<StudyPlanDetail>({ plan, weeks: list(week) });

const named = { user: 'address' } as const;
/**
 * For writing calls that name the user in the address. `create` can't share it, because it names
 * the user in the body.
 */
const learnersOnly = { ...named, refusal: '未登录' };

/**
 * `detail` has a fallback of null through `orElse`, but `list` has none: its `[]` is the value for
 * guests, so a failed list isn't turned into an empty one here.
 */
export const studyPlanBoardApi = {
  list: guestsGet(
    [],
    call('GET /study-plans', { ...named, answer: list(plan) })<StudyPlanSummary[], PlanFilter>,
  ),
  detail: orElse(
    'studyPlanBoardApi.detail',
    null,
    guestsGet(null, call('GET /study-plans/{plan_id}', { ...named, answer: detail })<StudyPlanDetail>),
  ),
  create: call('POST /study-plans', { user: 'body', refusal: '未登录' })<StudyPlanSummary, NewPlan>,
  /** Writes the weeks, until the learner masters so many percent. */
  aiGenerate: call('POST /study-plans/{plan_id}/ai-generate', { ...learnersOnly, inQuery: true })<
    unknown,
    { mastery_pct: number }
  >,
  commitToSchedule: call('POST /study-plans/{plan_id}/commit-to-schedule', learnersOnly)<
    StudyPlanCommitResult,
    { start_date: string }
  >,
  delete: call('DELETE /study-plans/{plan_id}', learnersOnly)<unknown>,
};

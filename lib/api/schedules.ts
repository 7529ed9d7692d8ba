/*
 * Binds the calendar endpoints under `/schedules/schedules` to typed functions that are built
 * once, when the module loads. The reads and most writes are composed from the inside out: `call`
 * fixes method, path and types, `guestsGet` adds a value for guests, and `orElse` adds a label and
 * a fallback. Lists carry `[]` in both places and single entries `null`, so the result alone
 * doesn't tell which of the two supplied it. Deleting goes through `worked` instead and carries a
 * refusal text.
 */
import { call, guestsGet, orElse, worked } from './call';

export type ScheduleEntry = {
  id: number;
  user_id?: number;
  course_id?: number | null;
  node_id?: number | null;
  title?: string | null;
  node_title?: string | null;
  course_title?: string | null;
  description?: string | null;
  /** "2026-03-01" */
  scheduled_date: string;
  /** "08:30", or with seconds; without it the entry takes the whole day. */
  start_time?: string | null;
  end_time?: string | null;
  /** In minutes. */
  estimated_duration?: number | null;
  /**
   * Not among `ScheduleFields`, so creating and updating can't set it by type; completing has an
   * endpoint of its own.
   */
  status: 'scheduled' | 'completed' | 'overdue';
  repeat_type?: string | null;
  color?: string | null;
  sort_order?: number;
  completed_at?: string | null;
};
/**
 * `Pick` keeps what is optional, so only `scheduled_date` must be given for a new entry. An update
 * takes a `Partial` of this, so `{ start_time: '09:00' }` alone will do.
 */
export type ScheduleFields = Pick<
  ScheduleEntry,
  | 'course_id'
  | 'title'
  | 'description'
  | 'scheduled_date'
  | 'start_time'
  | 'end_time'
  | 'estimated_duration'
  | 'color'
>;
type ScheduleFilter = {
  start_date?: string;
  end_date?: string;
  course_id?: number;
  status?: string;
  /** Joined by commas. */
  partner_user_ids?: string;
};

/**
 * `as const` keeps the type at the literal 'address' instead of widening it to `string`, also
 * where it is spread into other options.
 */
const named = { user: 'address' } as const;

export const scheduleApi = {
  getSchedules: orElse(
    'scheduleApi.getSchedules',
    [],
    guestsGet([], call('GET /schedules/schedules', named)<ScheduleEntry[], ScheduleFilter>),
  ),
  getTodaySchedules: orElse(
    'scheduleApi.getTodaySchedules',
    [],
    guestsGet([], call('GET /schedules/schedules/today', named)<ScheduleEntry[]>),
  ),
  /** Months count from 1. */
  getMonthSchedules: orElse(
    'scheduleApi.getMonthSchedules',
    [],
    guestsGet(
      [],
      call('GET /schedules/schedules/month', named)<ScheduleEntry[], { year: number; month: number }>,
    ),
  ),
  getSchedule: orElse(
    'scheduleApi.getSchedule',
    null,
    guestsGet(null, call('GET /schedules/schedules/{schedule_id}', named)<ScheduleEntry>),
  ),
  createSchedule: orElse(
    'scheduleApi.createSchedule',
    null,
    guestsGet(null, call('POST /schedules/schedules', named)<ScheduleEntry, ScheduleFields>),
  ),
  updateSchedule: orElse(
    'scheduleApi.updateSchedule',
    null,
    guestsGet(
      null,
      call('PUT /schedules/schedules/{schedule_id}', named)<ScheduleEntry, Partial<ScheduleFields>>,
    ),
  ),
  completeSchedule: orElse(
    'scheduleApi.completeSchedule',
    null,
    guestsGet(null, call('POST /schedules/schedules/{schedule_id}/complete', named)<unknown>),
  ),
  deleteSchedule: worked(
    'scheduleApi.deleteSchedule',
    call('DELETE /schedules/schedules/{schedule_id}', { ...named, refusal: '未登录' }),
  ),
};

/*
 * Describes a planned entry as it is stored, and the collection that keeps such entries. What is
 * shared with the API is picked from `ScheduleEntry`; the status isn't among it, because it is
 * worked out anew on reading.
 */
import type { ScheduleEntry } from '@/lib/api/schedules';
import { now } from '../clock';
import type { Records, Stored } from '../records';

/** Something to do on a day. */
export type Schedule = Stored &
  Pick<ScheduleEntry, 'scheduled_date'> &
  Required<
    Pick<
      ScheduleEntry,
      | 'course_id'
      | 'node_id'
      | 'description'
      | 'start_time'
      | 'end_time'
      | 'color'
      | 'sort_order'
      | 'completed_at'
    >
  > & {
    user_id: number;
    title: string;
    /**
     * In minutes; `takeTime` multiplies it by 60 to set it against seconds of study.
     */
    estimated_duration: number;
    /** What of a plan it carries out. */
    plan_id: number | null;
    plan_task_id: number | null;
    /**
     * Compared as text with times of study and finishing, so it has to keep their format.
     */
    created_at: string;
  };

export const scheduleCollections = ({ collection }: Records) => ({
  schedules: collection<Schedule>(
    'schedules',
    ['user_id', 'scheduled_date'],
    ['user_id', 'node_id'],
    'plan_id',
  ).with({
    course_id: null,
    node_id: null,
    title: '',
    description: null,
    start_time: null,
    end_time: null,
    estimated_duration: 30,
    color: null,
    sort_order: 0,
    completed_at: null,
    plan_id: null,
    plan_task_id: null,
    created_at: now,
  }),
});

import type { ScheduleEntry } from '@/lib/api/schedules';
import type { Records, Stored } from '../records';

/** Something to do on a day. */
export type Schedule = Stored &
  Pick<ScheduleEntry, 'scheduled_date'> & {
    user_id: number;
    title: string;
    is_completed: boolean;
  };

export const scheduleCollections = ({ collection }: Records) => ({
  schedules: collection<Schedule>('schedules', ['user_id', 'scheduled_date']).with({ is_completed: false }),
});

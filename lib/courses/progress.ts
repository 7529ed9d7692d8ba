import type { Course } from '@/lib/api/courses';
import { parseBackendTime } from '@/lib/time';

/** How many lessons a course has, and how many of them are done. */
export const progressOf = ({ user_progress, node_count = 0 }: Course) => ({
  total: user_progress?.total_nodes ?? node_count,
  done: user_progress?.completed_nodes ?? 0,
});

/** From 0 to 1, and beyond where lessons were taken out since. */
export function courseProgressRatio(course: Course) {
  const { total, done } = progressOf(course);
  return total > 0 ? done / total : 0;
}

/** 0 for a course in which nothing has happened yet. */
export const lastActivityTimestampMs = ({ last_activity_at }: Course) =>
  parseBackendTime(last_activity_at).getTime() || 0;

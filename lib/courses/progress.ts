import type { Course } from '@/lib/api/courses';
import { percent } from '@/lib/percent';
import { parseBackendTime } from '@/lib/time';

/** How many lessons a course has, how many of them are done, and how many in a hundred that is. */
export function progressOf({ user_progress, node_count }: Course) {
  const total = user_progress?.total_nodes ?? node_count ?? 0;
  const done = user_progress?.completed_nodes ?? 0;
  return { total, done, percent: Math.min(100, percent(done, total)) };
}

/** From 0 to 1, and beyond where lessons were taken out since. */
export function courseProgressRatio(course: Course) {
  const { total, done } = progressOf(course);
  return total > 0 ? done / total : 0;
}

/** 0 for a course in which nothing has happened yet. */
export const lastActivityTimestampMs = ({ last_activity_at }: Course) =>
  parseBackendTime(last_activity_at).getTime() || 0;

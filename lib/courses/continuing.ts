import type { CourseNode } from '@/lib/api/courses';
import { isLesson } from './outline';

/** The lesson to go on with. */
export type ContinueTarget = { id: number; title: string; isBegun: boolean };

/** Of those that are begun the last at hand, else the first that is open. */
export function continueTarget(nodes: CourseNode[], lastId?: number | null): ContinueTarget | null {
  const lessons = nodes.filter(isLesson);
  const begun = lessons.filter(({ status }) => status === 'in_progress');
  const last = begun.find(({ id }) => id === lastId) ?? begun[0];
  const next = last ?? lessons.find(({ status }) => status === 'unlocked');
  return next ? { id: next.id, title: next.title, isBegun: next === last } : null;
}

import type { CourseNode } from '@/lib/api/courses';
import { isLesson } from './outline';

/** The lesson to go on with. */
export type ContinueTarget = { id: number; title: string; isBegun: boolean };

/** One that is begun, else the first that is open. */
export function continueTarget(nodes: CourseNode[]): ContinueTarget | null {
  const lessons = nodes.filter(isLesson);
  const begun = lessons.find(({ status }) => status === 'in_progress');
  const next = begun ?? lessons.find(({ status }) => status === 'unlocked');
  return next ? { id: next.id, title: next.title, isBegun: next === begun } : null;
}

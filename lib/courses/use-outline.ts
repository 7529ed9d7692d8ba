import { type Course, getCourseNodes, getCourseTimelineBatches } from '@/lib/api/courses';
import { useCursorPages, useLoad } from '@/lib/load';
import { byOrder } from './outline';

const A_PAGE = 20;

/** What there is to learn in a course: its chapters, or its updates from the newest on, as far as they were read. */
export function useOutline({ id: course_id, layout }: Pick<Course, 'id' | 'layout'>) {
  const isTimeline = layout === 'timeline';
  const chapters = useLoad(getCourseNodes, !isTimeline && { course_id });
  const updates = useCursorPages(getCourseTimelineBatches, isTimeline && { course_id, limit: A_PAGE });
  return {
    isTimeline,
    chapters,
    updates,
    nodes: isTimeline
      ? updates.data?.flatMap(({ entries }) => entries ?? [])
      : chapters.data?.toSorted(byOrder),
    reload: isTimeline ? updates.reload : chapters.reload,
  };
}

export type Outline = ReturnType<typeof useOutline>;

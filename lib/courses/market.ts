import type { Course } from '@/lib/api/courses';

/** What lists of public courses leave out: the learner's own, and those of which they hold a copy. */
export const excludeMarketCourseIdsFromMyCourses = (courses: Pick<Course, 'id' | 'forked_from_id'>[]) =>
  new Set(courses.flatMap(({ id, forked_from_id }) => [id, Number(forked_from_id)]).filter((id) => id > 0));

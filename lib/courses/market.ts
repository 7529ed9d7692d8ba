import type { Course } from '@/lib/api/courses';

type Own = Pick<Course, 'id' | 'forked_from_id'>;

/** Decks and word books are courses to the server, and none to the eye. */
export const isCourse = ({ course_type }: Pick<Course, 'course_type'>) =>
  !['flashcard_deck', 'vocabulary'].includes(course_type?.toLowerCase() ?? '');

/** What lists of public courses leave out: the learner's own, and those of which they hold a copy. */
export const excludeMarketCourseIdsFromMyCourses = (courses: Own[]) =>
  new Set(courses.flatMap(({ id, forked_from_id }) => [id, Number(forked_from_id)]).filter((id) => id > 0));

/** What is left to discover. A course that comes twice, as when the list has moved on meanwhile, shows once. */
export function coursesToDiscover(found: Course[], own: Own[]) {
  const hidden = excludeMarketCourseIdsFromMyCourses(own);
  return found.filter((course) => {
    if (hidden.has(course.id) || !isCourse(course)) return false;
    hidden.add(course.id);
    return true;
  });
}

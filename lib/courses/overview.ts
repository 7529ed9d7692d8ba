import type { Course } from '@/lib/api/courses';
import { NO_CATEGORY } from './badges';
import { courseProgressRatio, lastActivityTimestampMs, progressOf } from './progress';

export const categoryOf = ({ category }: Pick<Course, 'category'>) => category?.trim() || NO_CATEGORY;

export const ALL = '__all__';

/** The categories of these courses, and how many each holds. */
export function categoryOptions(courses: Course[]) {
  const counts = new Map([[ALL, courses.length]]);
  for (const category of courses.map(categoryOf)) counts.set(category, (counts.get(category) ?? 0) + 1);
  return [...counts].map(([value, count]) => ({
    value,
    label: `${value === ALL ? '全部' : value} ${count}`,
  }));
}

/** How far a learner is with their courses, and which one to go on with. */
export function overviewOf(courses: Course[]) {
  const withLessons = courses
    .map((course) => ({ course, ...progressOf(course) }))
    .filter(({ total }) => total > 0);
  const unfinished = withLessons.filter(({ done, total }) => done < total);
  const [next = courses[0]] = unfinished
    .map(({ course }) => course)
    .toSorted(
      (a, b) =>
        lastActivityTimestampMs(b) - lastActivityTimestampMs(a) ||
        courseProgressRatio(b) - courseProgressRatio(a),
    );
  return {
    total: courses.length,
    learning: unfinished.filter(({ done }) => done > 0).length,
    completed: withLessons.length - unfinished.length,
    next,
    isAllDone: withLessons.length > 0 && unfinished.length === 0,
  };
}

import type { Course } from '@/lib/api/courses';
import { forgetWithPerson } from '@/lib/person';
import { storage } from '@/lib/platform/storage';
import { createStore, useStore } from '@/lib/store';

const KEY = 'home_course_gen_ack_v1';

/** How much a course held when it was last opened from home, by its id. */
type CourseGenAckMap = Record<string, number>;
type Counted = Pick<Course, 'id' | 'generated_content_count'>;

/** null until it has been read. */
const seen = createStore<CourseGenAckMap | null>(null);
forgetWithPerson(() => seen.set(null));

const countOf = ({ generated_content_count = 0 }: Counted) => generated_content_count;

let last: Promise<unknown> = Promise.resolve();
/** One change after the other, each on what is stored by then. */
function change(make: (before: CourseGenAckMap) => CourseGenAckMap) {
  last = last
    .then(async () => {
      const before = await read();
      const after = make(before);
      seen.set(after);
      if (after !== before) await storage.setItem(KEY, JSON.stringify(after));
    })
    .catch(() => {});
  return last;
}
async function read(): Promise<CourseGenAckMap> {
  try {
    return JSON.parse((await storage.getItem(KEY)) ?? '{}') ?? {};
  } catch {
    return {};
  }
}

/** Courses that home lists for the first time hold nothing new. */
export const noteCourses = (courses: Counted[]) =>
  change((before) => {
    const added = courses.filter(({ id }) => !(id in before)).map((course) => [course.id, countOf(course)]);
    return added.length ? { ...before, ...Object.fromEntries(added) } : before;
  });
export const noteOpened = (course: Counted) =>
  change((before) => ({ ...before, [course.id]: countOf(course) }));

/** Whether a course has got something new since it was last opened from home. */
export const useHasNew = (course?: Counted) =>
  useStore({
    subscribe: seen.subscribe,
    get: () => Boolean(course && countOf(course) > (seen.get()?.[course.id] ?? Number.POSITIVE_INFINITY)),
  });

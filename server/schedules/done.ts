import { groupSchedulesByDate } from '@/lib/calendar/month';
import { isLesson } from '@/lib/courses/outline';
import { grouped } from '@/lib/grouped';
import type { Round } from '../banks/records';
import { inChina } from '../china-time';
import type { CourseNode } from '../courses/records';
import type { Store } from '../store';
import type { StudySession } from '../study/records';
import { timesOf } from '../study/round-times';
import type { Schedule } from './records';

/** A stretch of study that ended at that time, for which courses, and how many seconds no entry has taken yet. */
type Stretch = { at: string; left: number; courses: (number | null | undefined)[] };

/** Whether what was studied on its day, of its course if it has one, suffices for an entry, which takes as much as it needs. */
function takeTime(day: Stretch[], { scheduled_date, created_at, estimated_duration, course_id }: Schedule) {
  // What was studied before somebody planned it was something else, unless they noted it down on a later day.
  const since = inChina(created_at).day > scheduled_date ? '' : created_at;
  let missing = 60 * estimated_duration;
  for (const stretch of day) {
    if (stretch.at < since || (course_id && !stretch.courses.includes(course_id))) continue;
    const taken = Math.min(stretch.left, missing);
    stretch.left -= taken;
    missing -= taken;
  }
  return missing === 0;
}

/** Finds out what learners have done of what they planned. */
export function openDone(store: Store) {
  const { schedules, courses, courseNodes, studySessions, rounds } = store;

  /** For which of the courses with these nodes somebody studies with a content or a bank. */
  function usesIn(nodes: CourseNode[]) {
    const courseOf = new Map(nodes.map(({ id, course_id }) => [id, course_id]));
    const node_id = [...courseOf.keys()];
    const items = store.nodeItems.where({ node_id }).filter(({ content_id }) => content_id);
    const inContent = grouped(items, ({ content_id }) => content_id);
    const quizzes = store.banks.where({ content_id: [...inContent.keys()] });
    const inBank = grouped(
      [
        ...store.bankLinks.where({ node_id }),
        ...quizzes.flatMap(({ id: bank_id, content_id }) =>
          (inContent.get(content_id) ?? []).map(({ node_id }) => ({ node_id, bank_id })),
        ),
      ],
      ({ bank_id }) => bank_id,
    );
    const coursesOf = (uses: { node_id: number }[] = []) => uses.map(({ node_id }) => courseOf.get(node_id));
    return {
      ofBank: ({ bank_id }: Round) => coursesOf(inBank.get(bank_id)),
      ofSession: ({ course_id, node_id, content_id }: StudySession) => [
        course_id,
        courseOf.get(node_id ?? 0),
        ...coursesOf(inContent.get(content_id)),
      ],
    };
  }

  function studiedSince(user_id: number, day: string, nodes: CourseNode[]) {
    const since = new Date(`${day}T00:00:00+08:00`).toISOString();
    const uses = usesIn(nodes);
    const cards = studySessions.where({ user_id }, { by: 'started_at', since }).map((session): Stretch => {
      const { created_at, duration_seconds } = session;
      return { at: created_at, left: duration_seconds, courses: uses.ofSession(session) };
    });
    const practice = rounds.where({ user_id }, { by: 'updated_at', since }).flatMap((round) => {
      const courses = uses.ofBank(round);
      return timesOf(round).map(({ at, seconds }): Stretch => ({ at, left: seconds, courses }));
    });
    return grouped([...cards, ...practice], ({ at }) => inChina(at).day);
  }

  /** When somebody finished the lessons of their courses, and each course as a whole; null of what isn't. */
  function finishesOf(user_id: number, course_id: number[], nodes: CourseNode[]) {
    const lessonAt = new Map<number | null, string | null>();
    const courseAt = new Map<number | null, string | null>();
    const own = courses.where({ user_id, id: course_id });
    const lessons = grouped(nodes.filter(isLesson), (lesson) => lesson.course_id);
    for (const { id, last_activity_at } of own) {
      const times = (lessons.get(id) ?? []).map((lesson) => {
        // Of an older one it is only known that it was finished when its course was last at hand.
        const at = lesson.is_completed ? (lesson.completed_at ?? last_activity_at) : null;
        lessonAt.set(lesson.id, at);
        return at;
      });
      courseAt.set(id, times.includes(null) ? null : (times.sort().at(-1) ?? null));
    }
    return { lessonAt, courseAt };
  }

  /** Of each lesson in each plan the entry that comes first. Those after it go over the lesson again. */
  function firstOfLessons(user_id: number, node_id: number[]) {
    const entries = schedules
      .where({ user_id, node_id })
      .sort((one, other) => one.scheduled_date.localeCompare(other.scheduled_date));
    const inPlans = grouped(entries, (entry) => `${entry.plan_id} ${entry.node_id}`);
    return new Set([...inPlans.values()].map(([first]) => first?.id));
  }

  /**
   * The ids of somebody's entries that are done. One for a lesson or a course is, once that was finished after the
   * entry was written. All others share the time that was studied on their day, one after another: those of a course what
   * was studied for it.
   */
  return (entries: Schedule[]) => {
    const done = new Set<number>();
    const [since] = entries.map(({ scheduled_date }) => scheduled_date).sort();
    const [first] = entries;
    if (!first || !since) return done;
    const { user_id } = first;
    // Whatever else stands on those days takes its share of them.
    const all = schedules.where({ user_id }, { by: 'scheduled_date', since });
    const course_id = [...new Set(all.flatMap((one) => one.course_id ?? []))];
    const nodes = courseNodes.where({ course_id });
    const { lessonAt, courseAt } = finishesOf(user_id, course_id, nodes);
    const firsts = firstOfLessons(user_id, [...new Set(all.flatMap((one) => one.node_id ?? []))]);
    const studied = studiedSince(user_id, since, nodes);

    /** Undefined where an entry waits for nothing to be finished. */
    function finishOf({ id, node_id, course_id, plan_task_id }: Schedule) {
      if (node_id) return firsts.has(id) ? lessonAt.get(node_id) : undefined;
      // What a plan asks for beside the lessons of its course isn't done by them.
      return plan_task_id ? undefined : courseAt.get(course_id);
    }
    for (const [day, ofDay] of groupSchedulesByDate(all))
      for (const entry of ofDay) {
        const { id, node_id, created_at, completed_at } = entry;
        const finished = finishOf(entry);
        const end = completed_at ?? (finished && finished >= created_at ? finished : null);
        if (end) done.add(id);
        // What was finished on another day took its time there, and no time suffices for a lesson that isn't finished.
        if (end ? inChina(end).day !== day : node_id && finished === null) continue;
        if (takeTime(studied.get(day) ?? [], entry)) done.add(id);
      }
    return done;
  };
}

import type { ScheduleEntry } from '@/lib/api/schedules';
import type { StudyPlanTask } from '@/lib/api/study-plans';
import { openPath } from '@/lib/navigation';
import { idOf } from '@/lib/route-params';

export const openScheduleEditor = (date: string, scheduleId?: number) =>
  openPath('/schedule-editor', { date, scheduleId });

/** Where an entry can be changed or deleted. */
export const changeEntry = ({ id, scheduled_date }: ScheduleEntry) => openScheduleEditor(scheduled_date, id);

/** Where an entry leads: to its lesson, else to its course, else to what can be changed of it. */
export function pushScheduledLessonTarget(entry: ScheduleEntry) {
  const { node_id, course_id } = entry;
  if (node_id) openPath('/course/node/[id]', { id: node_id });
  else if (course_id) openPath('/course/[id]', { id: course_id });
  else changeEntry(entry);
}

/** The lesson or course of a plan's task, or null where there is nothing to open. */
export function targetOf({ resources }: StudyPlanTask, fallbackCourseId?: number) {
  const node = idOf(String(resources?.node_id ?? ''));
  const course = idOf(String(resources?.course_id ?? '')) ?? fallbackCourseId;
  if (node) return { hint: '打开绑定的课程节点', open: () => openPath('/course/node/[id]', { id: node }) };
  return course ? { hint: '打开关联课程', open: () => openPath('/course/[id]', { id: course }) } : null;
}

import type { ScheduleTemplateDetail, ScheduleTemplateItem } from '@/lib/api/plan-templates';
import { courseIdsIn } from '@/lib/calendar/templates';
import { clockOf, parseMinute } from '@/lib/calendar/times';
import { formatDurationDays, minutesText } from './texts';

/** "第3步：刷题" is a step by its place already. */
export const stripStepPrefix = (title: string) =>
  title.replace(/^\s*(?:第\s*\d+\s*步|step\s*\d+)\s*[:：]\s*(?=\S)/i, '').trim();

/** A first line in bold heads the rest. Lines that only mark a course or a length are left out. */
export function splitDescription(text: string | null | undefined) {
  const lines = (text ?? '').split(/\r?\n/).map((line) => line.trim());
  const [, subtitle = ''] = /^\*\*(.+?)\*\*$/.exec(lines[0] ?? '') ?? [];
  const body = lines
    .slice(subtitle ? 1 : 0)
    .filter((line) => line && !/^-?\s*(站内课程\s*ID|时长\s*[:：])/.test(line));
  return { subtitle, body: body.join('\n') };
}

/** The video that a text names, as what there is to know of a step. */
const videoIn = (text: string | null | undefined) => {
  const [id] = /BV[A-Za-z\d]{8,12}/.exec(text ?? '') ?? [];
  return id && `B 站 ${id}`;
};

function timeOf({ start_time, estimated_duration }: ScheduleTemplateItem) {
  const start = parseMinute(start_time);
  if (start === null) return '全天';
  return `${clockOf(start)} – ${clockOf(Math.min(24 * 60, start + (estimated_duration ?? 0)))}`;
}

const byDay = (one: ScheduleTemplateItem, other: ScheduleTemplateItem) =>
  (one.day_offset ?? 0) - (other.day_offset ?? 0) ||
  (parseMinute(one.start_time) ?? -1) - (parseMinute(other.start_time) ?? -1);

/** A template to read through: its phases, or its tasks where it has none, and the courses that it names. */
export function readTemplate({ template, items }: ScheduleTemplateDetail) {
  const inOrder = items.toSorted(byDay);
  const phases = inOrder.filter(({ kind }) => kind === 'phase');
  const tasksOf = (phase: ScheduleTemplateItem) => inOrder.filter(({ parent_id }) => parent_id === phase.id);
  const steps = (phases.length ? phases : inOrder).map((item) => {
    const tasks = phases.length ? tasksOf(item) : [];
    const minutes = item.estimated_duration ?? 0;
    const facts = phases.length
      ? [tasks.length && `${tasks.length} 项任务`]
      : [timeOf(item), minutes > 0 && minutesText(minutes)];
    return {
      id: item.id,
      title: stripStepPrefix(item.title || '学习任务'),
      ...splitDescription(item.description),
      facts: [...facts, videoIn(item.description)].filter(Boolean) as string[],
      courseId: courseIdsIn(item.description)[0],
      tasks: tasks.map(({ id, title }) => ({ id, title: stripStepPrefix(title) })),
    };
  });
  const courses = new Map<number, string>();
  // What a task calls its course tells more than the title of its phase.
  for (const item of phases.length ? phases.flatMap((phase) => [...tasksOf(phase), phase]) : inOrder)
    for (const id of courseIdsIn(item.description))
      if (!courses.has(id)) courses.set(id, stripStepPrefix(item.title));
  const minutes = items.reduce((sum, item) => sum + Math.max(0, item.estimated_duration ?? 0), 0);
  return {
    steps,
    courses: [...courses].map(([id, title]) => ({ id, title })),
    summary: [
      [formatDurationDays(template.duration_days), template.status].filter(Boolean).join(' · '),
      `共 ${items.length} 项任务`,
      minutes ? `预计 ${minutesText(minutes)}` : '',
    ].filter(Boolean),
  };
}

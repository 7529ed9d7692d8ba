import type { StudyPlanSummary, StudyPlanTask, StudyPlanWeek } from '@/lib/api/study-plans';
import { formatDateKeyLocal } from '@/lib/days';
import { grouped } from '@/lib/grouped';

/** The place of the week that today lies in: -1 before the first, their number after the last. */
export function findCurrentPlanWeek(weeks: StudyPlanWeek[], now: Date) {
  const today = formatDateKeyLocal(now);
  const place = weeks.findIndex(({ week_end }) => week_end && today <= week_end.slice(0, today.length));
  const start = weeks[place]?.week_start;
  if (place < 0) return weeks.at(-1)?.week_end ? weeks.length : -1;
  return start && today >= start.slice(0, today.length) ? place : -1;
}

/** How far a plan is, in a line. */
export function weekLine({ total_weeks }: StudyPlanSummary, weeks: StudyPlanWeek[], now: Date) {
  const current = findCurrentPlanWeek(weeks, now);
  if (!weeks[0]?.week_start) return total_weeks ? `约 ${total_weeks} 周框架` : '';
  if (current >= weeks.length) return `已超出计划周期 · 共 ${weeks.length} 周`;
  return current < 0 ? `尚未开始 · 共 ${weeks.length} 周` : `第 ${current + 1} / ${weeks.length} 周`;
}

const DAYS = 7;
/** The day of the week, from 1 to 7, where the task says it. */
function dayNoFromResources({ resources }: StudyPlanTask) {
  const day = Math.floor(Number(resources?.day_no ?? resources?.day_index));
  return day >= 1 && day <= DAYS ? day : null;
}

/** The tasks of a week by day; evenly over the days where not all of them say theirs. */
export function groupTasksByWeekDay(tasks: StudyPlanTask[]) {
  const inOrder = tasks.toSorted(
    (one, other) => (one.order_no ?? 0) - (other.order_no ?? 0) || one.id - other.id,
  );
  const perDay = Math.ceil(tasks.length / Math.min(DAYS, tasks.length));
  const isPlaced = tasks.every(dayNoFromResources);
  const days = grouped(
    inOrder.map((task, place) => ({
      task,
      day: (isPlaced && dayNoFromResources(task)) || Math.floor(place / perDay) + 1,
    })),
    ({ day }) => day,
  );
  return [...days]
    .sort(([one], [other]) => one - other)
    .map(([day, list]) => ({ day, tasks: list.map(({ task }) => task) }));
}

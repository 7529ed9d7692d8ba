import type { StudyPlanSummary, StudyPlanTask, StudyPlanWeek } from '@/lib/api/study-plans';
import { diffDays } from '@/lib/calendar/month';
import { formatDateKeyLocal } from '@/lib/days';
import { grouped } from '@/lib/grouped';
import { percent } from '@/lib/percent';
import { dayText, doneOf } from './texts';

/** The place of the week that today lies in: -1 before the first, their number after the last. */
export function findCurrentPlanWeek(weeks: StudyPlanWeek[], now: Date) {
  const today = formatDateKeyLocal(now);
  const place = weeks.findIndex(({ week_end }) => week_end && today <= week_end.slice(0, today.length));
  const start = weeks[place]?.week_start;
  if (place < 0) return weeks.at(-1)?.week_end ? weeks.length : -1;
  return start && today >= start.slice(0, today.length) ? place : -1;
}

/** How far a plan is, in a line. */
export function weekLine({ total_weeks, timeline_end }: StudyPlanSummary, weeks: StudyPlanWeek[], now: Date) {
  const current = findCurrentPlanWeek(weeks, now);
  if (!weeks[0]?.week_start) return total_weeks ? `约 ${total_weeks} 周框架` : '';
  if (current >= weeks.length) return `已超出计划周期 · 共 ${weeks.length} 周`;
  if (current < 0) return `尚未开始 · 共 ${weeks.length} 周`;
  const left = timeline_end ? ` · 剩余 ${diffDays(timeline_end.slice(0, 10), now)} 天` : '';
  return `第 ${current + 1} / ${weeks.length} 周${left}`;
}

/** What there is to say of a plan below it. */
export function footerHint({ status }: StudyPlanSummary, weeks: StudyPlanWeek[], now: Date) {
  const tasks = weeks.flatMap((week) => week.tasks);
  if (!tasks.length)
    return status === 'active'
      ? '本条已写入日历，但尚无结构化任务清单；可在对话中让助手补充周次与任务后再跟踪进度。'
      : '若为草稿状态，助手尚未把任务写入日历；与其确认起始日并写入后，再在日历中看到具体安排。';
  const done = percent(doneOf(tasks), tasks.length);
  if (done === 100) return '全部任务已在计划内标记为完成，可复盘或与助手归档本条计划。';
  if (status === 'draft') return '这份计划还没有写入日历，点下方按钮选好开始日期就能排进去。';
  const start = weeks[0]?.week_start?.slice(0, 10);
  const days = start ? diffDays(start, now) : 0;
  if (start && days > 0) return `计划将于 ${dayText(start)} 开始 · 距开始 ${days} 天 · 当前进度 ${done}%。`;
  const week = weeks[findCurrentPlanWeek(weeks, now)]?.tasks;
  const left = week && week.length - doneOf(week);
  const ofWeek = left === undefined ? '' : left ? ` · 本周还剩 ${left} 项未完成` : ' · 本周任务均已标记完成';
  return `进度 ${done}%${ofWeek}。已排日程可通过下方按钮在学习日历中查看。`;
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

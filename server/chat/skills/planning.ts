import { isLesson } from '@/lib/courses/outline';
import { makePlan } from '../../making/plan';
import { dayAfter, today } from '../../schedules/schedules';
import type { User } from '../../store';
import type { Services } from '../services';
import { type Skill, type Turn, wholeOf } from '../turn';

const CONTEXTS = ['study_planner', 'schedule_planner'];
const PLANS = /计划|排课|日程|安排.{0,8}(学习|课)|每天.{0,6}分钟|开始日期/;
const WEEKDAYS = '日一二三四五六';
/** When learners have time of an evening. */
const STARTS = ['19:30', '20:30', '21:30', '18:30', '12:30'];

const last = <Found>(found: Iterable<Found>) => [...found].at(-1);
const minuteOf = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3));
const clockAt = (minute: number) =>
  [Math.floor(minute / 60), minute % 60].map((part) => String(part).padStart(2, '0')).join(':');
function dayInWords(day: string) {
  const date = new Date(`${day}T00:00:00Z`);
  return `${date.getUTCMonth() + 1}月${date.getUTCDate()}日 周${WEEKDAYS[date.getUTCDay()]}`;
}

/** Spreads a course over the next days, and proposes the first of them for the calendar. */
export function planning({ store, lessons, schedules }: Services): Skill {
  /** The course that was named, else the one that was last at hand. */
  function subjectOf(user: User, said: string) {
    const [, named] = last(said.matchAll(/[「《](.+?)[」》]/g)) ?? [];
    const own = store.courses.where({ user_id: user.id }, { by: 'last_activity_at', newest: true });
    const course = named ? own.find(({ title }) => title === named) : own[0];
    const open = course
      ? lessons.outline(course, user).filter((node) => isLesson(node) && node.status !== 'completed')
      : [];
    return {
      title: named ?? course?.title ?? '备考',
      lessons: open.map(({ id, title }) => ({ id, title, course_id: course?.id ?? 0 })),
    };
  }
  function freeTime(user: User, day: string, minutes: number) {
    const taken = schedules.between(user, day, day).flatMap(({ start_time, estimated_duration }) => {
      const start = start_time ? minuteOf(start_time) : undefined;
      return start === undefined ? [] : [[start, start + (estimated_duration ?? 0)] as const];
    });
    const isFree = (start: number) => taken.every(([from, to]) => start >= to || start + minutes <= from);
    const start = STARTS.map(minuteOf).find(isFree) ?? minuteOf('19:30');
    return { timeStart: clockAt(start), timeEnd: clockAt(Math.min(start + minutes, 24 * 60 - 1)) };
  }

  function reply(turn: Turn) {
    const said = wholeOf(turn);
    const minutes = Math.min(
      240,
      Math.max(10, Number(last(said.matchAll(/每天\D{0,8}(\d+)\s*分钟/g))?.[1] ?? 45)),
    );
    const [named = ''] = last(said.matchAll(/\d{4}-\d\d-\d\d/g)) ?? [];
    const start = named >= today() ? named : dayAfter(today(), 1);
    const { title, lessons } = subjectOf(turn.user, said);
    const [week] = makePlan({ title, weeks: 1, mastery: 80, lessons });
    const days = (week?.tasks ?? []).map((task) => ({ ...task, day: dayAfter(start, task.day_no - 1) }));
    const [first] = days;
    const lines = days.map(({ day, title }) => `- **${dayInWords(day)}**：${title}`);
    return [
      {
        say: [
          `这是「${title}」第一周的安排，每天 ${minutes} 分钟：`,
          lines.join('\n'),
          '想换开始日期或时长，直接告诉我。第一天的任务可以先放进日历：',
        ].join('\n\n'),
      },
      {
        card: 'calendar',
        data: {
          eventTitle: first?.title ?? title,
          date: start,
          dateLabel: dayInWords(start),
          ...freeTime(turn.user, start, minutes),
          minutes,
          course_id: first?.course_id ?? null,
          node_id: first?.node_id ?? null,
        },
      },
    ];
  }
  return {
    tool: 'plan_study',
    fits: ({ context, before, message }) =>
      PLANS.test(message) || (CONTEXTS.includes(context) && !before.length),
    reply,
  };
}

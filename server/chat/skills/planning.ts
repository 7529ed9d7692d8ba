import { isLesson } from '@/lib/courses/outline';
import { grouped } from '@/lib/grouped';
import { makePlan } from '../../making/plan';
import { dayAfter, today } from '../../schedules/schedules';
import type { User } from '../../store';
import type { Services } from '../services';
import { type Skill, type Turn, wholeOf } from '../turn';

const CONTEXTS = ['study_planner', 'schedule_planner'];
const PLANS = /计划|排课|日程|安排.{0,8}(学习|课)|每天.{0,6}分钟|开始日期/;
/** To what was proposed before. */
const AGREES = /^(好的?|可以|行|嗯)?[，,。！!\s]*(确认|就这样|没问题|写入日历|加入日历)/;
const MOST_WEEKS = 4;
const MASTERY = 80;
const WEEKDAYS = '日一二三四五六';
/** When learners have time of an evening. */
const STARTS = ['19:30', '20:30', '21:30', '18:30', '12:30'];

const last = <Found>(found: Iterable<Found>) => [...found].at(-1);
const minuteOf = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3));
const LAST_MINUTE = 24 * 60 - 1;
const clockAt = (minute: number) =>
  [Math.floor(Math.min(minute, LAST_MINUTE) / 60), Math.min(minute, LAST_MINUTE) % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
function dayInWords(day: string) {
  const date = new Date(`${day}T00:00:00Z`);
  return `${date.getUTCMonth() + 1}月${date.getUTCDate()}日 周${WEEKDAYS[date.getUTCDay()]}`;
}

type Lesson = { id: number; title: string; course_id: number };
type Wish = { user: User; title: string; lessons: Lesson[]; weeks: number; start: string; minutes: number };

/** Spreads a course over the next weeks, and proposes them for the calendar. */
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
    return STARTS.map(minuteOf).find(isFree) ?? minuteOf('19:30');
  }

  /** The weeks as entries for the calendar. What falls on one day shares its time. */
  function entriesOf({ user, title, lessons, weeks, start, minutes }: Wish) {
    const tasks = makePlan({ title, weeks, mastery: MASTERY, lessons }).flatMap((week, place) =>
      week.tasks.map((task) => ({ ...task, date: dayAfter(start, 7 * place + task.day_no - 1) })),
    );
    return [...grouped(tasks, ({ date }) => date)].flatMap(([date, ofDay]) => {
      const each = Math.floor(minutes / ofDay.length);
      const first = freeTime(user, date, minutes);
      return ofDay.map(({ title, course_id, node_id }, place) => ({
        ...{ title, date, course_id, node_id, minutes: each },
        timeStart: clockAt(first + place * each),
        timeEnd: clockAt(first + (place + 1) * each),
      }));
    });
  }

  function reply(turn: Turn) {
    const said = wholeOf(turn);
    const minutes = Math.min(
      240,
      Math.max(10, Number(last(said.matchAll(/每天\D{0,8}(\d+)\s*分钟/g))?.[1] ?? 45)),
    );
    const [named = ''] = last(said.matchAll(/\d{4}-\d\d-\d\d/g)) ?? [];
    const start = named >= today() ? named : dayAfter(today(), 1);
    const [, count = ''] = last(said.matchAll(/(?<![周第上下])(\d+|[一两二三四])\s*个?(?:周|星期)/g)) ?? [];
    const weeks = Math.min(MOST_WEEKS, Math.max(1, Number(count) || '一两三四'.indexOf(count) + 1));
    const subject = subjectOf(turn.user, said);
    const entries = entriesOf({ ...subject, user: turn.user, weeks, start, minutes });
    const [first, final] = [entries[0], entries.at(-1)];
    const lines = entries.map(({ date, title }) => `- **${dayInWords(date)}**：${title}`);
    const proposal = [
      `这是「${subject.title}」${weeks} 周的安排，每天 ${minutes} 分钟：`,
      lines.join('\n'),
      `想换开始日期或时长，直接告诉我。合适的话，按「加入日历」把这 ${entries.length} 项都写进去：`,
    ].join('\n\n');
    const days = new Set([first?.date ?? start, final?.date ?? start]);
    return [
      { say: AGREES.test(turn.message) ? '好的，按「加入日历」就都写进去：' : proposal },
      {
        card: 'calendar',
        data: {
          eventTitle: `${subject.title} · ${entries.length} 项学习安排`,
          dateLabel: [...days].map(dayInWords).join(' – '),
          timeStart: first?.timeStart,
          timeEnd: clockAt(minuteOf(first?.timeStart ?? '19:30') + minutes),
          entries,
        },
      },
    ];
  }
  return {
    tool: 'plan_study',
    fits: ({ context, before, message }) =>
      PLANS.test(message) || (CONTEXTS.includes(context) && (!before.length || AGREES.test(message))),
    reply,
  };
}

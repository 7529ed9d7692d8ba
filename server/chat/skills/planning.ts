import { isLesson } from '@/lib/courses/outline';
import { grouped } from '@/lib/grouped';
import { makePlan } from '../../making/plan';
import { dayAfter, isWeekend, today } from '../../schedules/schedules';
import type { User } from '../../store';
import type { Services } from '../services';
import { type Part, type Skill, type Turn, wholeOf } from '../turn';

const CONTEXTS = ['study_planner', 'schedule_planner'];
const PLANS = /计划|排课|日程|安排.{0,8}(学习|课)|[每一]天.{0,8}(分钟|小时)|开始日期/;
/** To what was proposed before. */
const AGREES = /^(好的?|可以|行|嗯)?[，,。！!\s]*(确认|就这样|没问题|写入日历|加入日历)/;
/** Of what was proposed before. */
const CHANGES =
  /(改|换|调整|推迟|提前|缩短|延长).{0,12}(开始|月|周|天|日|分钟|小时|点)|(从|后).{0,10}(开始|起)|[每一](天|次).{0,8}(分钟|小时)|推迟|提前|工作日|周末|\d点/;
const isAgreed = (message: string) => AGREES.test(message) && !CHANGES.test(message);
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

function workdayAfter(start: string, days: number) {
  let day = start;
  for (let left = days; left > 0 || isWeekend(day); day = dayAfter(day, 1)) if (!isWeekend(day)) left--;
  return day;
}

const DIGITS = '零一二三四五六七八九';
const digitIn = (text = '') => DIGITS.indexOf(text.replace('两', '二').replace(/[日天]/, '零') || '零');
/** "40", "1.5", "半", "两", "三十", "一百二十". */
const NUMBER = '(\\d+(?:\\.\\d+)?|[半零一两二三四五六七八九十百]+)';
function numberIn(text: string) {
  if (text === '半') return 0.5;
  const [, hundreds, tens, ten, ones] = /^(?:(.)百)?零?(?:(.?)(十))?(.?)$/.exec(text) ?? [];
  return Number(text) || 100 * digitIn(hundreds) + (ten ? 10 * (digitIn(tens) || 1) : 0) + digitIn(ones);
}

/** How long each day: "40 分钟", "一个半小时", "两小时半", "1 小时 30 分钟". */
const HOURS = new RegExp(
  `${NUMBER}\\s*个?(半)?\\s*(?:小时|钟头|h)(半)?(?:\\s*${NUMBER}\\s*分钟?)?|${NUMBER}\\s*分钟`,
  'g',
);
function minutesIn(said: string) {
  const [, hours, half, more, rest, minutes = '45'] = last(said.matchAll(HOURS)) ?? [];
  if (!hours) return numberIn(minutes);
  return 60 * numberIn(hours) + (half || more ? 30 : 0) + (rest ? numberIn(rest) : 0);
}
const WEEKS = new RegExp(`(?<![周第上下])${NUMBER}\\s*个?(周|星期|月)(?![之以]?后|\\d)`, 'g');
/** "推迟三天", "提前一周". */
const SHIFTS = new RegExp(`(推迟|提前)\\s*${NUMBER}\\s*个?(天|周|星期)`, 'g');
const lengthOf = (count: string, unit: string) => numberIn(count) * (unit === '天' ? 1 : 7);

/** "晚上8点", "早上 7 点半". */
const CLOCK = new RegExp(`(早上|上午|中午|下午|晚上)?\\s*${NUMBER}点(半)?`, 'g');
function clockIn(said: string) {
  const [, part = '', hour, half] = last(said.matchAll(CLOCK)) ?? [];
  if (!hour) return;
  const named = numberIn(hour) % 24;
  return 60 * (named < 12 && /[下晚]/.test(part) ? named + 12 : named) + (half ? 30 : 0);
}

const weekdayAfter = (start: string, name: string) => {
  const days = (digitIn(name) - new Date(`${start}T00:00:00Z`).getUTCDay() + 7) % 7;
  return dayAfter(start, days);
};

/** How each way to name a day reads; what was said last counts. */
const DAYS: [RegExp, (...parts: string[]) => string][] = [
  [/(\d{4}-\d\d-\d\d)/g, (day) => day],
  [
    /(?:(\d{4})年)?(\d{1,2})月(\d{1,2})[日号]/g,
    (year, month = '', day = '') => {
      const date = `${year || today().slice(0, 4)}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
      return year || date >= today() ? date : `${Number(date.slice(0, 4)) + 1}${date.slice(4)}`;
    },
  ],
  [/(今|明|大后|后)天/g, (which) => dayAfter(today(), ['今', '明', '后', '大后'].indexOf(which))],
  [
    new RegExp(`${NUMBER}\\s*个?(天|周|星期)[之以]?后`, 'g'),
    (count, unit) => dayAfter(today(), lengthOf(count, unit)),
  ],
  [/(?<![上下每个])(?:周|星期)([一二三四五六日天])(?=开始|起)/g, (name) => weekdayAfter(today(), name)],
  [
    /下个?(?:周|星期)([一二三四五六日天])/g,
    (name) => weekdayAfter(weekdayAfter(dayAfter(today(), 1), '一'), name),
  ],
];

/** When a plan is to begin, how long it lasts and how much there is time for, as far as it was said. */
function wishesIn(text: string) {
  const said = text.normalize('NFKC');
  const named = DAYS.flatMap(([way, read]) =>
    [...said.matchAll(way)].map((found) => ({
      index: found.index,
      day: read(...found.slice(1).map((part) => part ?? '')),
    })),
  ).sort((one, other) => one.index - other.index);
  const { day = '', index = 0 } = named.at(-1) ?? {};
  const shift = [...said.slice(index).matchAll(SHIFTS)].reduce(
    (sum, [, way, count = '', unit = '']) => sum + (way === '推迟' ? 1 : -1) * lengthOf(count, unit),
    0,
  );
  const start = dayAfter(day >= today() ? day : dayAfter(today(), 1), shift);
  const [, count = '一', unit] = last(said.replace(SHIFTS, '').matchAll(WEEKS)) ?? [];
  return {
    start: [start, today()].sort().at(-1) ?? start,
    clock: clockIn(said),
    minutes: Math.round(Math.min(240, Math.max(10, minutesIn(said)))),
    weeks: Math.min(MOST_WEEKS, Math.max(1, numberIn(count) * (unit === '月' ? MOST_WEEKS : 1))),
    onlyWorkdays: /工作日|周末.{0,2}(不|别|休)/.test(said),
  };
}

type Lesson = { id: number; title: string; course_id: number };
type Wish = ReturnType<typeof wishesIn> & { user: User; title: string; lessons: Lesson[] };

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
  function entriesOf({ user, title, lessons, weeks, start, clock, minutes, onlyWorkdays }: Wish) {
    const dayOf = (place: number, day_no: number) =>
      onlyWorkdays ? workdayAfter(start, 5 * place + day_no - 1) : dayAfter(start, 7 * place + day_no - 1);
    const tasks = makePlan({ title, weeks, mastery: MASTERY, lessons }).flatMap((week, place) =>
      week.tasks.map((task) => ({ ...task, date: dayOf(place, task.day_no) })),
    );
    return [...grouped(tasks, ({ date }) => date)].flatMap(([date, ofDay]) => {
      const each = Math.floor(minutes / ofDay.length);
      const first = clock ?? freeTime(user, date, minutes);
      return ofDay.map(({ title, course_id, node_id }, place) => ({
        ...{ title, date, course_id, node_id, minutes: each },
        timeStart: clockAt(first + place * each),
        timeEnd: clockAt(first + (place + 1) * each),
      }));
    });
  }

  function reply(turn: Turn): Part[] {
    const { status } = turn.proposed ?? {};
    if (turn.proposed && isAgreed(turn.message) && status !== 'dismissed')
      return [
        ...(status === 'pending' ? [{ agreed: turn.proposed }] : []),
        { say: '好的，已经写进日历了。想调整的话，在日历里按住一项就能改。' },
      ];
    const said = wholeOf(turn);
    const wishes = wishesIn(said);
    const { start, minutes, weeks } = wishes;
    const subject = subjectOf(turn.user, said);
    const entries = entriesOf({ ...subject, ...wishes, user: turn.user });
    const [first, final] = [entries[0], entries.at(-1)];
    const lines = entries.map(({ date, title }) => `- **${dayInWords(date)}**：${title}`);
    const proposal = [
      `这是「${subject.title}」${weeks} 周的安排，每天 ${minutes} 分钟：`,
      lines.join('\n'),
      `想换开始日期或时长，直接告诉我。合适的话，按「加入日历」把这 ${entries.length} 项都写进去：`,
      ...(status === 'confirmed' ? ['（先前写进日历的安排还在那里，不要的可以在日历里删掉。）'] : []),
    ].join('\n\n');
    const days = new Set([first?.date ?? start, final?.date ?? start]);
    return [
      { say: proposal },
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
      PLANS.test(message) ||
      (CONTEXTS.includes(context) && !before.length) ||
      (before.some((said) => PLANS.test(said)) && (AGREES.test(message) || CHANGES.test(message))),
    reply,
  };
}

import { grouped } from '@/lib/grouped';
import type { Inquiry } from '../../inquiry';
import { type Lesson, lessonsAhead, makePlan, WORKDAYS } from '../../making/plan';
import { dayAfter, isWeekend } from '../../schedules/schedules';
import type { User } from '../../store';
import { cardOf } from '../public-cards';
import type { Services } from '../services';
import { closestTo, subjectOf as subjectOfTurn } from '../subject';
import { type Part, type Skill, type Turn, wholeOf } from '../turn';
import { wishesIn } from './plan-wishes';

const CONTEXTS = ['study_planner', 'schedule_planner'];
const PLANS = /计划|排课|日程|安排.{0,8}(学习|课)|[每一]天.{0,8}(分钟|小时)|开始日期/;
/** To what was proposed before. */
const AGREES = /^(好的?|可以|行|嗯)?[，,。！!\s]*(确认|就这样|没问题|写入日历|加入日历)/;
/** Of what was proposed before. */
const CHANGES =
  /(改|换|调整|推迟|提前|缩短|延长).{0,12}(开始|月|周|天|日|分钟|小时|点)|(从|后).{0,10}(开始|起)|[每一](天|次).{0,8}(分钟|小时)|推迟|提前|工作日|周末|\d点/;
const isAgreed = (message: string) => AGREES.test(message) && !CHANGES.test(message);
const MASTERY = 80;
/** In minutes. */
const SHORTEST_LESSON = 20;
const MOST_OFFERED = 2;
const WEEKDAYS = '日一二三四五六';
/** When learners have time of an evening. */
const STARTS = ['19:30', '20:30', '21:30', '18:30', '12:30'];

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

/** How many lessons there is time for, beside the review that ends the week. */
const lessonsAWeek = (minutes: number) => WORKDAYS * Math.max(1, Math.floor(minutes / SHORTEST_LESSON)) - 1;

type Wish = ReturnType<typeof wishesIn> & { user: User; title: string; lessons: Lesson[] };

/** Spreads a course over the next weeks, and proposes them for the calendar. */
export function planning({ store, lessons, schedules, catalogue }: Services): Skill {
  /** The learner's course on what was named; without any name, the one that was last at hand. */
  function subjectOf(turn: Turn) {
    const own = store.courses.where({ user_id: turn.user.id }, { by: 'last_activity_at', newest: true });
    const subject = subjectOfTurn(turn);
    const [course] = subject ? closestTo(subject, own, ({ title, category }) => `${title} ${category}`) : own;
    if (!subject || course) {
      const ahead = course ? lessonsAhead(lessons.outline(course, turn.user)) : [];
      return {
        title: course?.title ?? '备考',
        lessons: ahead.map(({ id, title }): Lesson => ({ id, title, course_id: course?.id ?? null })),
        offered: [],
      };
    }
    const material = materialOn(turn.user, subject);
    return {
      title: subject.subject,
      lessons: material.map(({ title }): Lesson => ({ id: null, title, course_id: null })),
      /** What there is to learn from, where the learner has nothing. */
      offered: material.length
        ? []
        : closestTo(subject, catalogue.find('', ''), ({ about }) => about).slice(0, MOST_OFFERED),
    };
  }
  /** The learner's own documents, decks and quizzes, by their names and those of their folders. */
  function materialOn({ id: user_id }: User, subject: Inquiry) {
    const folders = new Map(store.folders.where({ user_id }).map(({ id, title }) => [id, title]));
    const own = store.contents
      .where({ user_id, node_id: null, deleted_at: null })
      .filter(({ content_format }) => content_format !== 'image');
    return closestTo(subject, own, ({ title, folder_id }) => `${title} ${folders.get(folder_id ?? 0) ?? ''}`);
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
        title,
        date,
        course_id,
        node_id,
        minutes: each,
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
    const subject = subjectOf(turn);
    const fitting = subject.lessons.slice(0, weeks * lessonsAWeek(minutes));
    const left = subject.lessons.length - fitting.length;
    const entries = entriesOf({ ...subject, ...wishes, lessons: fitting, user: turn.user });
    const [first, final] = [entries[0], entries.at(-1)];
    const lines = entries.map(({ date, title }) => `- **${dayInWords(date)}**：${title}`);
    const proposal = [
      `这是「${subject.title}」${weeks} 周的安排，每天 ${minutes} 分钟：`,
      lines.join('\n'),
      ...(subject.offered.length ? ['你的资料库里还没有这方面的内容，可以先领取下面的，照着它来学。'] : []),
      ...(left ? [`还有 ${left} 项内容排不进来，多几周或者每天多学一会儿就放得下。`] : []),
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
      ...subject.offered.map((thing) => cardOf(thing.show(turn.user, ''))),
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

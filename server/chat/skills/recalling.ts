import { groupSchedulesByDate } from '@/lib/calendar/month';
import { sum } from '@/lib/sum';
import { clip } from '@/lib/text';
import { dayAfter, daysBetween, today } from '../../schedules/schedules';
import type { User } from '../../store';
import { inOrder, isExam } from '../calendar/entries';
import { dayInWords, writtenDay } from '../calendar/in-words';
import { isEnd, isThen, slotsIn } from '../calendar/slots';
import { entriesIn, planIn } from '../calendar/standing';
import { noDayIn, thereIsNo, timesIn } from '../calendar/times';
import { dated } from '../calendar/understanding';
import { read, type Wish } from '../learnt/read';
import type { ChatCard, Entry } from '../records';
import type { Services } from '../services';
import { knownIn } from '../subject';
import { asksFor, type Skill, type Turn } from '../turn';
import { wishOf } from '../wishes';
import { listOf } from './reminding';

const LONGEST_SAID = 200;
const ASKS_FIRST = /第一|头一|最[先早初开]|一开始/;
const ASKS_ALL = /聊|都|哪些/;
/** "钢琴课在几点" */
const ASKS_WHEN = /几点|[什啥]么?时候|哪几?[天日]|(?:周|星期|礼拜)几|几号/;
const ASKS_DATE = /^今天(?:是|到底)*(?:几[月号]|星期几|周几|礼拜几)/;
const ASKS_FREE = /[空闲]|没[事安]/;
/** "我都有哪些提醒" */
const LISTS = /提醒|闹[钟铃]|[都全].*[些啥]/;

const [MOST_TIMES, LONGEST_AROUND] = [4, 4];
/** "后面几天" */
const SOME_DAYS = /几天|最近|接下来/;
const WEEK = 7;
const MOST_NEXT = 7;

type Days = [first: string, last: string];
/** The days and weeks that are asked about. */
function daysIn(asked: string): Days[] {
  const named = timesIn(asked).filter(({ day, lasts }) => day !== undefined || lasts);
  const all = named.flatMap((time, place): Days[] => {
    const { day = today(), others = [], lasts = 1 } = time;
    // "1月7号到10号"
    const next = named[place + 1];
    if (place && isEnd(asked, time)) return [];
    if (next?.day && isEnd(asked, next)) return [[day, next.day]];
    return [day, ...others].map((first) => [first, dayAfter(first, others.length ? 0 : lasts - 1)]);
  });
  return all.length ? all : [[today(), dayAfter(today(), SOME_DAYS.test(asked) ? WEEK - 1 : 0)]];
}
/** "明天下午有空吗": the afternoon */
function hoursIn(asked: string) {
  const time = timesIn(asked).find(({ part, clock }) => part && clock === undefined);
  return time && slotsIn(asked, [time])[0]?.hours;
}

/** What stands on a card; a plan is named once. */
const namedIn = (card: ChatCard) =>
  entriesIn(card).map((one) => ({ ...one, subject: one.subject || planIn(card) || undefined }));

const THAT_DAY = /那[几两]?天|当天/;
/** "体检那天" speaks of the day of something, and "那天有什么安排" of the one that was named last. */
function ofThatDay({ message, before, standing }: Turn) {
  const day = before.flatMap(timesIn).findLast(({ day }) => day)?.day;
  const told = dated(message, standing);
  return day ? told.replace(THAT_DAY, writtenDay(day)) : told;
}

/** Tells learners what they have said, and what is to be done. */
export function recalling({ overview, schedules }: Services): Skill {
  function thereOn(user: User, [first, last]: Days, asked = '') {
    const isAsked = isThen({ hours: hoursIn(asked) });
    return [...groupSchedulesByDate(schedules.between(user, first, last)).values()]
      .flat()
      .filter((one) => isAsked({ date: one.scheduled_date, timeStart: one.start_time ?? undefined }));
  }
  function plannedOn(user: User, asked = '') {
    const spans = daysIn(asked);
    const isOne = spans.every(([first, last]) => spans.length === 1 && first === last);
    const inWords = (span: Days) => [...new Set(span)].map(dayInWords).join('到');
    const name = isOne && spans[0]?.[0] === today() ? '今天' : spans.map(inWords).join('和');
    const there = spans.flatMap((span) => thereOn(user, span, asked));
    const listOf = (some: typeof there, hasDay: boolean) =>
      some
        .map(({ title, scheduled_date, start_time }) =>
          ['-', hasDay && dayInWords(scheduled_date), start_time, title].filter(Boolean).join(' '),
        )
        .join('\n');
    if (there.length) return `${name}有 ${there.length} 项安排：\n\n${listOf(there, !isOne)}`;
    // Whoever names no day wants to know what comes next.
    const next = timesIn(asked).length ? [] : thereOn(user, [today(), dayAfter(today(), 4 * WEEK)]);
    if (next.length) return `${name}没有安排。接下来是：\n\n${listOf(next.slice(0, MOST_NEXT), true)}`;
    return `${name}${hoursIn(asked) ? '那时候' : ''}没有安排${ASKS_FREE.test(asked) ? '，有空' : ''}。`;
  }
  /** "我周几有空" */
  function freeOn(user: User, asked: string) {
    const [first = today(), last = first] = daysIn(asked).at(-1) ?? [];
    const length = first === last ? WEEK : daysBetween(first, last) + 1;
    const days = Array.from({ length }, (_, place) => dayAfter(first, place));
    const free = days.filter((day) => !thereOn(user, [day, day], asked).length).map(dayInWords);
    return free.length ? `${free.join('、')}没有安排，有空。` : '这几天每天都有安排。';
  }
  function toDo(user: User) {
    const { banks, unknown_cards } = overview.of(user, today(), today(), 0);
    const wrong = sum(banks.map((bank) => bank.wrong));
    const waiting = [
      ...(wrong ? [`- ${wrong} 道错题`] : []),
      ...(unknown_cards ? [`- ${unknown_cards} 张没有掌握的闪卡`] : []),
    ].join('\n');
    return [
      plannedOn(user),
      waiting
        ? `等着复习的有：\n\n${waiting}\n\n都在「数据与复习」里，点开就能练。`
        : '没有等着复习的错题和闪卡。想学新的，就放一份资料进来，或者让我排一份计划。',
    ].join('\n\n');
  }
  const replies: Partial<Record<Wish, (turn: Turn) => string | undefined>> = {
    todo: ({ user, message }) =>
      timesIn(message).some(({ day = today() }) => day !== today()) ? plannedOn(user, message) : toDo(user),
    planned(turn) {
      const { user, standing } = turn;
      const own = ofThatDay(turn);
      const isWhole = timesIn(own).some(({ day }) => day) || asksFor(turn) === turn.message;
      const asked = isWhole ? own : asksFor(turn) + own;
      if (ASKS_DATE.test(asked)) return `今天是${today().slice(0, 4)}年${dayInWords(today())}。`;
      const isOfDay = timesIn(asked).some(({ day, lasts }) => day && !lasts);
      if (ASKS_FREE.test(asked) && ASKS_WHEN.test(asked) && !isOfDay) return freeOn(user, asked);
      const written = standing.filter(({ status }) => status === 'confirmed').flatMap(namedIn);
      if (LISTS.test(asked) && !timesIn(asked).length && written.length)
        return `日历里接下来有这些：\n\n${listOf(inOrder(written))}`;
      const noDay = noDayIn(asked);
      return noDay ? thereIsNo(noDay) : plannedOn(user, asked);
    },
    said({ before, message }) {
      const all = before.map((said) => `“${clip(said, LONGEST_SAID, '…')}”`);
      if (!all.length) return '这是我们这次对话的第一句。';
      if (ASKS_FIRST.test(message)) return `最近这段对话里，你最先说的是：${all[0]}`;
      if (ASKS_ALL.test(message))
        return `最近这段对话里，你说过：\n\n${all.map((said) => `- ${said}`).join('\n')}`;
      return `你刚才说的是：${all.at(-1)}`;
    },
  };
  /** When something is that a message names: "瑜伽课是周几来着". */
  function whenOf(turn: Turn) {
    const { message, standing } = turn;
    if (!ASKS_WHEN.test(message)) return;
    const entries = standing.flatMap(entriesIn);
    const called = ({ title, subject = '' }: Entry) => `${title}\n${subject}`;
    const name = knownIn(message, entries.map(called).join('\n'), 2);
    // "乐乐什么时候打疫苗" says hardly more than that.
    const around = message.replace(name ?? '', '').replace(ASKS_WHEN, '');
    if (!name || (wishOf(turn) !== 'planned' && around.length > LONGEST_AROUND)) return;
    const named = inOrder(entries.filter((one) => called(one).includes(name)));
    // "1号的单词是几点"
    const then = named.filter(({ date }) => timesIn(message).some(({ day }) => day === date));
    const all = then.length ? then : named;
    // "一建是哪天考" asks for none of the evenings on which it is learnt.
    if (/考/.test(message) && !all.some(isExam)) return;
    const times = all.map(({ date, timeStart, description }) =>
      [dayInWords(date), timeStart, description && `（${description}）`].filter(Boolean).join(' '),
    );
    const titles = [...new Set(all.map(({ title, subject }) => subject ?? title))].join('」「');
    const more = all.length > MOST_TIMES ? `等，共 ${all.length} 次` : '';
    return `「${titles}」在${times.slice(0, MOST_TIMES).join('、')}${more}。`;
  }
  /** "七七事变是哪天", where nothing in the calendar is called so, is asked of their notes. */
  const isOfNotes = ({ message }: Turn) =>
    ASKS_WHEN.test(message) &&
    !timesIn(message).some(({ day }) => day) &&
    read(message).parts.some(({ is }) => is === 'thing');
  function replyTo(turn: Turn) {
    if (whenOf(turn)) return whenOf;
    // "下周一都学什么"
    const isAhead = timesIn(turn.message).some(({ day = '' }) => day > today());
    const wish = wishOf(turn) === 'own' && isAhead ? 'planned' : (wishOf(turn) ?? 'question');
    return wish === 'planned' && isOfNotes(turn) ? undefined : replies[wish];
  }
  return {
    fits: (turn) => !!replyTo(turn),
    reply(turn) {
      const say = replyTo(turn)?.(turn) ?? '';
      // What alone is named, and all of it, is spoken of from then on: "推迟一小时".
      const [of, ...others] = turn.standing.filter((card) =>
        entriesIn(card).some(({ title }) => say.includes(title)),
      );
      const isAll = of && !others.length && entriesIn(of).every(({ date }) => say.includes(dayInWords(date)));
      return [{ say, of: isAll ? of : undefined }];
    },
  };
}

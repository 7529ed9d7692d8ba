import { groupSchedulesByDate } from '@/lib/calendar/month';
import { clip } from '@/lib/text';
import { dayAfter, daysBetween, today } from '../../schedules/schedules';
import type { User } from '../../store';
import { inOrder, isExam } from '../calendar/entries';
import { clockAt, dayInWords, minuteOf } from '../calendar/in-words';
import { isEnd, isThen, slotsIn } from '../calendar/slots';
import { entriesIn, planIn } from '../calendar/standing';
import { noDayIn, thereIsNo, timesIn } from '../calendar/times';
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

type Days = [first: string, last: string];
const [MOST_TIMES, LONGEST_AROUND] = [4, 4];
/** "后面几天" */
const SOME_DAYS = /几天|最近|接下来/;
const WEEK = 7;
const MOST_NEXT = 7;
const ASKS_DATE = /^今天(?:是|到底)*(?:几[月号]|星期几|周几|礼拜几)/;
const ASKS_FREE = /[空闲]|没[事安]/;
/** "我都有哪些提醒" */
const LISTS = /提醒|闹[钟铃]|[都全].*[些啥]/;
/** The days and weeks that are asked about. */
function daysIn(message: string): Days[] {
  const named = timesIn(message).filter(({ day, lasts }) => day !== undefined || lasts);
  const all = named.flatMap((time, place): Days[] => {
    const { day = today(), others = [], lasts = 1 } = time;
    // "1月7号到10号"
    const next = named[place + 1];
    if (place && isEnd(message, time)) return [];
    if (next?.day && isEnd(message, next)) return [[day, next.day]];
    return [day, ...others].map((first) => [first, dayAfter(first, others.length ? 0 : lasts - 1)]);
  });
  return all.length ? all : [[today(), dayAfter(today(), SOME_DAYS.test(message) ? WEEK - 1 : 0)]];
}

/** What stands on a card; a plan is named once. */
const namedIn = (card: ChatCard) =>
  entriesIn(card).map((one) => ({ ...one, subject: one.subject || planIn(card) || undefined }));

/** "明天下午有空吗": the afternoon */
const partIn = (asked: string) => {
  const time = timesIn(asked).find(({ part, clock }) => part && clock === undefined);
  return time ? { hours: slotsIn(asked, [time])[0]?.hours } : {};
};

const THAT_DAY = /那[几两]?天|当天/;
/** "体检那天" speaks of the day of something, and "那天有什么安排" of the one that was named last. */
function ofThatDay({ message, before, standing }: Turn) {
  const thing = standing.flatMap(entriesIn).find(({ title }) => message.includes(`${title}那天`));
  const named = before.flatMap(timesIn).findLast(({ day }) => day)?.day;
  const day = thing?.date ?? named;
  return day ? message.replace(THAT_DAY, day.replace(/(.+)-(.+)-(.+)/, '$1年$2月$3日')) : message;
}

/** Tells learners what they have said, and what is to be done. */
export function recalling({ overview, schedules }: Services): Skill {
  const standingOn = (user: User, spans: Days[]) =>
    spans
      .flatMap(([first, last]) => [...groupSchedulesByDate(schedules.between(user, first, last)).values()])
      .flat();
  function plannedOn(user: User, spans: Days[], asked = '') {
    const isOne = spans.every(([first, last]) => spans.length === 1 && first === last);
    const name = spans
      .map(([first, last]) =>
        first === today() && isOne ? '今天' : [...new Set([first, last])].map(dayInWords).join('到'),
      )
      .join('和');
    // "明天下午有空吗"
    const part = partIn(asked);
    const isAsked = isThen(part);
    const all = standingOn(user, spans).filter(({ scheduled_date: date, start_time }) =>
      isAsked({ date, timeStart: start_time ?? undefined }),
    );
    // Whoever names no day wants to know what comes next.
    const next =
      all.length || timesIn(asked).length ? [] : standingOn(user, [[today(), dayAfter(today(), 4 * WEEK)]]);
    const lines = (next.length ? next.slice(0, MOST_NEXT) : all).map(
      ({ title, scheduled_date, start_time }) =>
        ['-', (!isOne || next.length > 0) && dayInWords(scheduled_date), start_time, title]
          .filter(Boolean)
          .join(' '),
    );
    const list = `\n\n${lines.join('\n')}`;
    if (next.length) return `${name}没有安排。接下来是：${list}`;
    if (!all.length)
      return `${name}${part.hours ? '那时候' : ''}没有安排${ASKS_FREE.test(asked) ? '，有空' : ''}。`;
    // "周一下午四点有空吗"
    const at = timesIn(asked).findLast(({ clock }) => clock !== undefined)?.clock;
    const isMet = ({ start_time, end_time }: (typeof all)[number]) =>
      !!start_time && minuteOf(start_time) <= Number(at) && Number(at) < minuteOf(end_time ?? start_time);
    const free = at !== undefined && !all.some(isMet) ? `，${clockAt(at)} 有空` : '';
    return `${name}有 ${all.length} 项安排${free}：${list}`;
  }
  /** "我周几有空" */
  function freeOn(user: User, spans: Days[], asked: string) {
    const isAsked = isThen(partIn(asked));
    const [first = today(), last = first] = spans.at(-1) ?? [];
    const length = first === last ? WEEK : daysBetween(first, last) + 1;
    const days = Array.from({ length }, (_, place) => dayAfter(first, place));
    const isTaken = (date: string) =>
      standingOn(user, [[date, date]]).some(({ start_time }) =>
        isAsked({ date, timeStart: start_time ?? undefined }),
      );
    const free = days.filter((day) => !isTaken(day)).map(dayInWords);
    return free.length ? `${free.join('、')}没有安排，有空。` : '这几天每天都有安排。';
  }
  function toDo(user: User) {
    const { banks, unknown_cards } = overview.of(user, today(), today(), 0);
    const wrong = banks.reduce((all, bank) => all + bank.wrong, 0);
    const waiting = [
      ...(wrong ? [`- ${wrong} 道错题`] : []),
      ...(unknown_cards ? [`- ${unknown_cards} 张没有掌握的闪卡`] : []),
    ];
    return [
      plannedOn(user, [[today(), today()]]),
      waiting.length
        ? `等着复习的有：\n\n${waiting.join('\n')}\n\n都在「数据与复习」里，点开就能练。`
        : '没有等着复习的错题和闪卡。想学新的，就放一份资料进来，或者让我排一份计划。',
    ].join('\n\n');
  }
  const replies: Partial<Record<Wish, (turn: Turn) => string | undefined>> = {
    todo: ({ user, message }) =>
      timesIn(message).some(({ day = today() }) => day !== today())
        ? plannedOn(user, daysIn(message), message)
        : toDo(user),
    planned(turn) {
      const { user, standing } = turn;
      const asked = ofThatDay(turn);
      const isWhole = timesIn(asked).some(({ day }) => day) || asksFor(turn) === turn.message;
      const message = isWhole ? asked : asksFor(turn) + asked;
      const noDay = noDayIn(message);
      if (ASKS_DATE.test(message)) return `今天是${today().slice(0, 4)}年${dayInWords(today())}。`;
      const isOfDay = timesIn(message).some(({ day, lasts }) => day && !lasts);
      if (ASKS_FREE.test(message) && ASKS_WHEN.test(message) && !isOfDay)
        return freeOn(user, daysIn(message), message);
      const written = standing.filter(({ status }) => status === 'confirmed').flatMap(namedIn);
      if (LISTS.test(message) && !timesIn(message).length)
        return written.length
          ? `日历里接下来有这些：\n\n${listOf(inOrder(written))}`
          : '日历里接下来没有安排。';
      return noDay ? thereIsNo(noDay) : plannedOn(user, daysIn(message), message);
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
    const isAsked = wishOf(turn) === 'planned';
    const thing = read(message).parts.find(({ is }) => is === 'thing')?.text;
    if (!name && isAsked && thing && !timesIn(message).some(({ day }) => day))
      return `日历里没有“${thing}”。想记下来，就告诉我是什么时候。`;
    // "乐乐什么时候打疫苗" says hardly more than that.
    const around = message.replace(name ?? '', '').replace(ASKS_WHEN, '');
    if (!name || (!isAsked && around.length > LONGEST_AROUND)) return;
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
  /** "下周一都学什么" */
  const isAhead = (turn: Turn) =>
    wishOf(turn) === 'own' && timesIn(turn.message).some(({ day = '' }) => day > today());
  const replyTo = (turn: Turn) =>
    whenOf(turn) ? whenOf : replies[isAhead(turn) ? 'planned' : (wishOf(turn) ?? 'question')];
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

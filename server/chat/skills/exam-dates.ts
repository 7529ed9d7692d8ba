import { examKindLabel } from '@/lib/calendar/exams';
import { DEFAULT_EXAM_CATEGORIES } from '@/lib/onboarding';
import { eventsOf, SERIES, type Series } from '../../exams/series';
import { dayAfter, daysBetween, today } from '../../schedules/schedules';
import { isAbout } from '../../study/subjects';
import { inOrder, isExam } from '../calendar/entries';
import { dateInWords, WHICH_DAY } from '../calendar/in-words';
import { given, type Slots } from '../calendar/slots';
import { entriesIn } from '../calendar/standing';
import { TO_EXAM } from '../calendar/things';
import { type Time, timesIn } from '../calendar/times';
import { read } from '../learnt/read';
import type { Entry } from '../records';
import { knownIn } from '../subject';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';

/** What learners call each exam. */
const CALLED: Record<string, RegExp> = {
  postgraduate: /考研|研究生/,
  cet: /[四六]级/,
  law: /(?<!书)法考|司考|法律职业资格/,
  teacher: /教资|教师资格/,
  accountant: /初会|中会|初级会计|中级会计|会计(考试|资格|证)/,
  'national-service': /国考|国家公务员|考公/,
  'provincial-service': /省考|联考/,
  'public-institutions': /事业(单位|编)/,
};
const MOST_STEPS = 6;

const namesIn = ({ message }: Turn) =>
  read(message).parts.flatMap(({ is, text }) => (is === 'thing' ? text.toLowerCase() : []));
/** The exam that was named last, or else what they have chosen at the start: "法考什么时候报名" – "出分呢". */
function seriesIn(turn: Turn) {
  const { label = '' } = DEFAULT_EXAM_CATEGORIES.find(({ value }) => value === turn.user.exam_category) ?? {};
  const before = namesIn(turn).length ? [] : [...turn.before.toReversed(), label];
  return [turn.message, ...before].flatMap(
    (said) => SERIES.find(({ code }) => CALLED[code]?.test(said)) ?? [],
  )[0];
}
/** Those in their own calendar, as far as a message means them: "离考试还有多少天". */
function ownIn(turn: Turn) {
  const names = namesIn(turn);
  const exams = inOrder(turn.standing.flatMap(entriesIn)).filter(isExam);
  // "二建", of "考二级建造师"
  const isNamed = ({ title }: Entry) =>
    !!knownIn(turn.message, title, 2) || names.some((name) => isAbout({ words: [name] }, title));
  return names.length ? exams.filter(isNamed) : exams;
}
const HOW_LONG = /多少天|几天|多久|倒计时/;
const isAhead = ({ day = '' }: Pick<Time, 'day'> = {}) => day > today();
/** "下周六" was another day when it was said. */
const IS_DATED = /\d ?[月./-] ?\d/;
/** The day of an exam that they have told, here or in another conversation: "高考6月7号，帮我排个计划". */
function toldOf({ before, elsewhere }: Turn, name: string) {
  function dayIn(said: string) {
    const { parts } = read(said);
    // "中考是6月18号，帮我记一下" tells of nothing else.
    const isOfExam = parts.every(({ is, text }) => is !== 'thing' || text.toLowerCase() === name);
    const days = parts.flatMap(({ is, time }) =>
      time && !time.lasts && (is === 'until' || (is === 'then' && isOfExam)) && isAhead(time) ? time : [],
    );
    return days.at(-1)?.day;
  }
  for (const said of [...before.toReversed(), ...elsewhere().filter((one) => IS_DATED.test(one))]) {
    const day = said.toLowerCase().includes(name) && dayIn(said);
    if (day) return day;
  }
}
const away = (day: string) => `**${dateInWords(day)}**，还有 ${daysBetween(today(), day)} 天`;

function eventsAhead(series: Series) {
  const year = Number(today().slice(0, 4));
  return [year, year + 1]
    .flatMap((one) => eventsOf([series], one))
    .filter(({ start_date }) => start_date >= today());
}
/** It is on the same days each year. */
const FIXED: Record<string, [string, string]> = { 高考: ['06', '07'] };
function fixedDayOf(name: string) {
  const [month, date] = FIXED[name] ?? [];
  const days = [0, 1].map((years) => `${Number(today().slice(0, 4)) + years}-${month}-${date}`);
  return month ? days.find((day) => day > today()) : undefined;
}
/**
 * When an exam is, as it stands in their own calendar, as they told it or as it usually comes: "中级会计" isn't when "初级会计"
 * is.
 */
export function dayOfExam(turn: Turn, name: string) {
  const own = inOrder(turn.standing.flatMap(entriesIn)).filter(isExam);
  const there = own.find(({ title }) => isAbout({ words: [name] }, title));
  const series = SERIES.find(({ code }) => CALLED[code]?.test(name));
  const ahead = series ? eventsAhead(series).filter(({ kind }) => kind === 'written_exam') : [];
  const isMeant = ({ season_label }: (typeof ahead)[number]) =>
    name.includes(season_label?.split('年')[1] ?? '-');
  const usual = ahead.find(isMeant) ?? ahead[0];
  return there?.date ?? toldOf(turn, name) ?? usual?.start_date ?? fixedDayOf(name);
}

/** The exam until which something goes on that has no other end: "帮我排一份到法考的计划", "每周六…，一直到高考". */
function examAtEnd({ message }: Turn, { days = {} }: Slots) {
  const [, named] = TO_EXAM.exec(message) ?? [];
  const areTold = (days.dates ?? []).length > 1;
  return days.until || days.lasts || days.times || areTold ? undefined : named;
}
/** It begins on the day that was named, and ends on the one before the exam, where anybody knows when that is. */
export function untilExam(turn: Turn, slots: Slots): Slots {
  const named = examAtEnd(turn, slots);
  if (!named) return slots;
  const { dates: [from] = [slots.days?.from], on: _on, ...days } = slots.days ?? {};
  const exam = dayOfExam(turn, named) ?? dayOfExam(turn, slots.title ?? '');
  return { ...slots, days: given({ ...days, from, until: exam && dayAfter(exam, -1) }) };
}

/** Asks for the day of the exam until which something is to go on, where nobody knows it. */
export function whichDay(turn: Turn, slots: Slots[]) {
  const [exam] = slots.flatMap((one) => examAtEnd(turn, one) ?? []);
  return exam && `${exam}${WHICH_DAY}告诉我，就一直排到考试前。`;
}

/** All that comes next of an exam: when it is, and also when one signs up and hears how it went. */
function told(series: Series) {
  const steps = eventsAhead(series)
    .slice(0, MOST_STEPS)
    .map(({ kind, season_label, start_date }) => {
      const season = season_label?.split('年')[1];
      return `- ${examKindLabel(kind)}${season ? `（${season}）` : ''}：${away(start_date)}`;
    });
  return `${series.name}接下来的日子，按往年推算，以官方公告为准：\n\n${steps.join('\n')}`;
}

/** When an exam comes next: one that they tell of, or one that many learn for. */
function answerTo(turn: Turn) {
  if (wishOf(turn) !== 'examDate') return;
  const asksHowLong = HOW_LONG.test(turn.message);
  // "我4月10日考试，离考试还有几天"
  const said = asksHowLong ? timesIn(turn.message).findLast(isAhead)?.day : undefined;
  const own = said ? [] : ownIn(turn);
  if (own.length) return own.map(({ title, date }) => `「${title}」在 ${away(date)}。`).join('\n\n');
  const names = asksHowLong ? namesIn(turn) : [];
  const day = said ?? names.flatMap((name) => toldOf(turn, name) ?? fixedDayOf(name) ?? [])[0];
  if (day) return `${away(day)}。`;
  const series = seriesIn(turn);
  return series && told(series);
}
export const examDates: Skill = {
  fits: (turn) => !!answerTo(turn),
  reply: (turn) => [{ say: answerTo(turn) ?? '' }],
};

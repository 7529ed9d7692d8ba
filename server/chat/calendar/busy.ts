import { grouped } from '@/lib/grouped';
import { dayAfter, daysBetween } from '../../schedules/schedules';
import { read, type Told } from '../learnt/read';
import { clockAt, minuteOf } from './in-words';
import type { Standing } from './standing';
import { A_DAY, EVENING, EVERY_DAY, type Time, timesIn } from './times';
import { hasDay, isThen, type When, whensIn } from './whens';

/** When learners have time of an evening, or else at noon and in the morning. */
export const STARTS = ['19:30', '20:30', '21:30', '18:30', '12:30', '09:00'].map(minuteOf);
export const A_SHIFT = 8 * 60;

/** From when to when somebody is at work: "早八点到晚六点上班", "下午四点交班，早上六点接班", or only "九点下班". */
function spansIn({ clocks }: When) {
  const spans = clocks.flatMap(({ clock, minutes }) => (minutes ? [[clock, clock + minutes] as const] : []));
  const open = clocks.filter(({ minutes }) => !minutes);
  const last = open.find(({ isOver }) => isOver) ?? open[1];
  const first = open.find((one) => one !== last);
  const from = first?.clock ?? (last?.clock ?? 0) - A_SHIFT;
  const until = last?.clock ?? from + A_SHIFT;
  return open.length ? [...spans, [from, until < from ? until + A_DAY : until] as const] : spans;
}

const BREAK = /[\s，,。；;]/;
/** When somebody may be at work who tells only their shift; those who are there at night sleep in the morning. */
const SHIFTS: [called: RegExp, hours: When['clocks'][number]][] = [
  [/[夜晚中]班|[大小]夜/, { clock: 14 * 60, minutes: 18 * 60 }],
  [/[白早日]班/, { clock: 8 * 60, minutes: 10 * 60 }],
];
const shiftIn = (said: string) => SHIFTS.find(([called]) => called.test(said))?.[1];
/** "我周一周三夜班，这两天别排" */
const ARE_WHOLE = /(?<!班的?)[这那当].?天/;
const hasDayOf = ({ day, every, lasts }: Time) => !!day || (!!every && !lasts);

const HAS_NONE = /[没不下出].{0,3}[夜晚]班/;
/** When somebody has no time; each shift has its own days: "早8点到晚8点上班，周三周四上夜班". */
export function busyIn(said: string, never: Time[]): When[] {
  const always = never.length || HAS_NONE.test(said) ? undefined : shiftIn(said);
  if (always) return [{ days: [], every: EVERY_DAY, clocks: [always] }];
  const each: Time[][] = [];
  for (const time of never.filter(({ shift }) => !shift)) {
    const last = each.at(-1)?.at(-1);
    const between = said.slice(last?.end, time.index);
    const isNext = last?.clock === undefined ? shiftIn(between) : BREAK.test(between);
    if (last && !(isNext && hasDayOf(time))) each.at(-1)?.push(time);
    else each.push([time]);
  }
  // "下夜班第二天要补觉"
  const isRest = never.some(({ shift }) => shift === A_DAY);
  const lasting = ({ clock, minutes = 0 }: When['clocks'][number]) =>
    isRest && clock + minutes > A_DAY ? 2 * A_DAY - clock : minutes;
  return each.flatMap((times) => {
    const before = said.slice(0, times[0]?.index).split(BREAK).at(-1);
    const [behind] = said.slice(times.at(-1)?.end).split(BREAK);
    const usual = ARE_WHOLE.test(said) ? undefined : shiftIn(`${before}${behind}`);
    return whensIn(said, times).map((when) => {
      const clocks = usual && hasDay(when) && !when.clocks.length ? [usual] : when.clocks;
      return { ...when, clocks: clocks.map((one) => ({ ...one, minutes: lasting(one) })) };
    });
  });
}

/** What a message says of when there is time, and of when there is none. */
export function timesOf({ said, parts }: Pick<Told, 'said' | 'parts'>) {
  const of = (role: string) => parts.flatMap(({ is, time }) => (is === role && time ? time : []));
  const then = of('then');
  // Nobody learns for hours on end: "每天早8点到晚8点开车".
  const isShift = whensIn(said, then).some(({ clocks }) =>
    clocks.some(({ minutes = 0 }) => minutes >= A_SHIFT),
  );
  const isOfShift = ({ shift }: Time, place: number) =>
    shift === A_DAY || (isShift && then.slice(place).find((one) => !hasDayOf(one))?.clock !== undefined);
  const never = [...of('never'), ...then.filter(isOfShift)].sort((one, other) => one.index - other.index);
  return { next: then.filter((one) => !never.includes(one)), never };
}
/** When somebody is at work, as far as a message tells from when to when. */
export const workIn = (told: Told) =>
  busyIn(told.said, timesOf(told).never).filter(({ clocks }) =>
    clocks.some((one) => one.minutes || one.isOver),
  );
/** "我早八点到晚六点上班" only tells when there is no time. */
export const tellsWork = (told: Told) =>
  told.parts.length > 0 && told.parts.every(({ is }) => is === 'never') && workIn(told).length > 0;
export const workAfter = (said: string[]) =>
  said.flatMap((text, place) => workIn(read(text, place ? 'plan' : 'planner')));

/** Whether somebody is at work at some minute of a day, or within so many from then on. */
export const atWork = (whens: When[], date: string) => {
  const spansOn = (date: string) =>
    whens.filter((when) => isThen({ ...when, clocks: [], part: undefined })({ date })).flatMap(spansIn);
  // Whoever has begun in the evening is there until the morning.
  const spans = [
    ...spansOn(date),
    ...spansOn(dayAfter(date, -1)).map((span) => span.map((clock) => clock - A_DAY)),
  ];
  return (start: number, minutes: number) =>
    spans.some(([from = 0, until = 0]) => start < until && from < start + minutes);
};

/** What falls into working hours is before or after them. */
export const besideWork = (sessions: Standing[], whens: When[]) =>
  sessions.flatMap((one): Standing[] => {
    const { date, minutes = 0, timeStart } = one;
    const isTaken = atWork(whens, date);
    if (!isTaken(timeStart ? minuteOf(timeStart) : EVENING, minutes)) return [one];
    return STARTS.filter((start) => !isTaken(start, minutes))
      .slice(0, 1)
      .map((start) => ({ ...one, timeStart: clockAt(start), timeEnd: clockAt(start + minutes) }));
  });

/** "只在休息的日子学" */
const ON_REST = /休息?[的日那时]/;
/** "明天开始上班", "明天是白班" */
const BEGINS = /^(?:是|开始|我|轮到)*(?:[上白早夜]|(休))/;
/** Whether there is time on a day for whoever works by turns, and only learns when they rest: "上四休二". */
export function restIn(said: string) {
  const times = timesIn(said);
  const [work, rest] = times.find(({ rota }) => rota)?.rota ?? [];
  if (!work || !rest || !ON_REST.test(said)) return () => true;
  const begun = times.flatMap(({ day, end }) => {
    const [isTold, isRest] = BEGINS.exec(said.slice(end)) ?? [];
    return day && isTold ? dayAfter(day, isRest ? -work : 0) : [];
  })[0];
  const all = work + rest;
  return ({ date }: Standing) => !!begun && ((daysBetween(begun, date) % all) + all) % all >= work;
}

const MOST_DAYS = 60;
/** What would be on a day on which there is no time, as was said, goes on to the next that is free; and so does what is `off`. */
export function besideOff(before: string[], sessions: Standing[], off: Standing[] = [], ...more: Told[]) {
  // "把下周的往后推一天" names days, and there is time on these.
  const isOfTime = ({ parts }: Told) => !parts.some(({ time }) => time?.shift);
  const never = [...before.map((text) => read(text, 'planner')).filter(isOfTime), ...more]
    .flatMap((told) => whensIn(told.said, timesOf(told).never))
    .filter((when) => hasDay(when) && !when.clocks.length);
  const isNever = (one: Standing) => never.some((when) => isThen(when)(one));
  const taken = new Set(sessions.map(({ date }) => date));
  return [...grouped(sessions, ({ date }) => date)].flatMap(([date, ofDay]) => {
    const gone = ofDay.filter((one) => off.includes(one) || isNever(one));
    const isFree = (date: string) => !taken.has(date) && !gone.some((one) => isNever({ ...one, date }));
    const days = Array.from({ length: MOST_DAYS }, (_, days) => dayAfter(date, days + 1));
    const next = (gone.length && days.find(isFree)) || date;
    taken.add(next);
    return ofDay.map((one) => (gone.includes(one) ? { ...one, date: next } : one));
  });
}

import { grouped } from '@/lib/grouped';
import { dayAfter, daysBetween } from '../../schedules/schedules';
import { read, type Told } from '../learnt/read';
import { clockAt, minuteOf } from './in-words';
import type { Standing } from './standing';
import { A_DAY, EVENING, type Time, timesIn } from './times';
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

/** When somebody has no time; days that are told after hours are others: "早8点到晚8点上班，周三周四上夜班". */
export function busyIn(said: string, never: Time[]): When[] {
  const at = never.findIndex(({ day, every, index }, place) => {
    const last = never[place - 1];
    return !!(day ?? every) && last?.clock !== undefined && /[\s，,。；;]/.test(said.slice(last.end, index));
  });
  return at < 0
    ? whensIn(said, never)
    : [...whensIn(said, never.slice(0, at)), ...busyIn(said, never.slice(at))];
}

/** What falls into working hours is before or after them. */
export function besideWork(sessions: Standing[], whens: When[]) {
  return sessions.flatMap((one): Standing[] => {
    const { minutes = 0, timeStart } = one;
    const spans = whens
      .filter((when) => isThen({ ...when, clocks: [], part: undefined })(one))
      .flatMap(spansIn);
    const isTaken = (start: number) => spans.some(([from, until]) => start < until && from < start + minutes);
    const isFree = (start: number) => !isTaken(start) && !isTaken(start + A_DAY);
    if (isFree(timeStart ? minuteOf(timeStart) : EVENING)) return [one];
    return STARTS.filter(isFree)
      .slice(0, 1)
      .map((start) => ({ ...one, timeStart: clockAt(start), timeEnd: clockAt(start + minutes) }));
  });
}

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
/** What would be on a day on which there is no time, as was said, goes on to the next, with all that comes after it. */
export function besideOff(before: string[], sessions: Standing[], ...more: Told[]) {
  const never = [...before.map((text) => read(text, 'planner')), ...more].flatMap(({ said, parts }) => {
    const times = parts.flatMap(({ is, time }) => (is === 'never' && time ? time : []));
    return whensIn(said, times).filter((when) => hasDay(when) && !when.clocks.length);
  });
  let last = '';
  return [...grouped(sessions, ({ date }) => date)].flatMap(([date, ofDay]) => {
    const isFree = (date: string) =>
      !ofDay.some((one) => never.some((when) => isThen(when)({ ...one, date })));
    const from = date > last ? date : dayAfter(last, 1);
    last = Array.from({ length: MOST_DAYS }, (_, days) => dayAfter(from, days)).find(isFree) ?? from;
    return ofDay.map((one) => ({ ...one, date: last }));
  });
}

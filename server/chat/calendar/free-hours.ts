import type { Entry } from '../records';
import { isMet, isOver } from './entries';
import { clockAt, dayInWords, minuteOf } from './in-words';
import { endOfDay, type Limits } from './limits';
import { isThen, type Slots } from './slots';
import { A_DAY, EVENING, USUAL_MINUTES } from './times';

/** When learners have time of an evening, or else at noon and in the morning. */
const STARTS = ['19:30', '20:30', '21:30', '18:30', '12:30', '09:00'];
/** In minutes. */
const NEAR = 3 * 60;

/** When one subject is learnt, which hours had to give way, and on which days there was none left. */
export type Timed = {
  name: string;
  never: Slots[];
  sessions: Entry[];
  /** In minutes, as they were told */
  lengths: number[];
  moved: string[];
  full: string[];
  /** Their work leaves no hour. */
  isFull: boolean;
};
/**
 * Finds an hour for each session beside what stands in the calendar, or has its hour already. One that has to give way
 * leaves the others those that were told for them.
 */
export function atFreeHours(
  name: string,
  own: Entry[],
  never: Slots[],
  taken: Entry[],
  planned: Entry[],
  limits: Limits,
): Timed {
  const lengths = [...new Set(own.map(({ minutes = USUAL_MINUTES }) => minutes))];
  const all: Timed = { name, never, sessions: [], lengths, moved: [], full: [], isFull: false };
  for (const session of own) {
    const { date, timeStart, minutes = USUAL_MINUTES } = session;
    const at = (start: string) => {
      const lasts = Math.min(minutes, A_DAY - 1 - minuteOf(start));
      return { ...session, minutes: lasts, timeStart: start, timeEnd: clockAt(minuteOf(start) + lasts) };
    };
    const latest = endOfDay(limits, timeStart ? minuteOf(timeStart) : undefined);
    const isLate = (start: string) => minuteOf(start) + minutes > latest;
    const open = STARTS.filter((start) => !never.some((when) => isThen(when)(at(start))));
    const isBusy = !timeStart && !open.length;
    all.isFull ||= isBusy;
    const usual = (isBusy ? [clockAt(EVENING)] : open).filter(
      (start) => !isOver(at(start)) && !isLate(start),
    );
    // Whoever wants to learn in the evening does so then, or not on that day.
    const isNear = (one: string) => Math.abs(minuteOf(one) - minuteOf(timeStart ?? one)) <= NEAR;
    const told = timeStart && isLate(timeStart) ? clockAt(Math.max(0, latest - minutes)) : timeStart;
    const starts = told ? [told, ...usual.filter(isNear)] : usual;
    // Today's hours may all be over.
    if (!starts.length) continue;
    const others = planned.filter((one) => one !== session);
    const isFree = (start: string) =>
      ![...taken, ...(start === timeStart ? [] : others)].some((one) => isMet(at(start), one));
    const start = isBusy ? starts[0] : starts.find(isFree);
    if (!start) {
      all.full.push(date);
      continue;
    }
    const busy = timeStart && start !== timeStart && taken.find((one) => isMet(at(timeStart), one));
    if (busy) all.moved.push(`${dayInWords(date)} ${timeStart} 有「${busy.title}」，改在 ${start}`);
    all.sessions.push(at(start));
    taken.push(at(start));
  }
  return all;
}

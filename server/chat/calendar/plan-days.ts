import { dayAfter, daysBetween, today } from '../../schedules/schedules';
import { read } from '../learnt/read';
import { besideWork, workAfter } from './busy';
import { changedBy, weekAfter } from './changes';
import { clockAt } from './in-words';
import { isOver, minuteNow } from './occasions';
import type { Session } from './sessions';
import { timesIn, USUAL_MINUTES } from './times';

/** In minutes. */
const SHORTEST_LESSON = 20;
const WEEK = 7;
/** About half a year: more is hard to read through in a reply. */
export const MOST_DAYS = 26 * WEEK;

/** Each evening of the next week, where nobody says otherwise. */
const usualWeek = (): Session[] =>
  Array.from({ length: WEEK }, (_, place) => ({
    title: '',
    date: dayAfter(today(), 1 + place),
    minutes: USUAL_MINUTES,
    tasks: [],
  }));

/** When a plan is to be, after all that was said of it. */
export function sessionsFor(said: string[]) {
  let isUsual = true;
  const all = said.reduce<Session[]>((sessions, text, place) => {
    const read_ = read(text, place ? 'plan' : 'planner', isUsual ? 'plan' : undefined);
    const told = { ...read_, parts: read_.parts.filter(({ time }) => time) };
    if (isUsual) {
      const week = weekAfter(sessions, told);
      isUsual = !week;
      return week ?? sessions;
    }
    const changed = changedBy({ all: sessions, offers: [] }, told);
    return 'after' in changed ? changed.after : sessions;
  }, usualWeek());
  // "今晚有两个小时", said in the evening, begins soon.
  const soon = 60 * (Math.floor(minuteNow() / 60) + 1);
  const isOpen = !said.some((text) => timesIn(text).some(({ clock }) => clock !== undefined));
  const begun = (one: Session) =>
    isOpen && one.date === today() && isOver(one)
      ? { ...one, timeStart: clockAt(soon), timeEnd: clockAt(soon + (one.minutes ?? 0)) }
      : one;
  return besideWork(all.map(begun), workAfter(said))
    .filter((one) => !isOver(one))
    .slice(0, MOST_DAYS)
    .map((one) => ({ ...one, title: '' }));
}

export const weeksOf = (sessions: Session[]) =>
  Math.ceil((daysBetween(sessions[0]?.date ?? '', sessions.at(-1)?.date ?? '') + 1) / WEEK);
/** How many lessons there is time for in each week, beside the review that ends it. */
export const lessonsIn = (sessions: Session[]) => {
  const days = Math.ceil(sessions.length / weeksOf(sessions));
  const { minutes = USUAL_MINUTES } = sessions[0] ?? {};
  return Math.max(1, days * Math.max(1, Math.floor(minutes / SHORTEST_LESSON)) - 1);
};

/*
 * Calculates with days written as YYYY-MM-DD, and prepares learners' entries for the API. Which
 * day it is now depends on the clock in China; from there on the helpers count in UTC, so the
 * server's own time zone doesn't matter. `openSchedules` reads entries from the store and passes
 * them through `shown`, which adds titles and works out the status with `doneOf`.
 */
import type { ScheduleEntry } from '@/lib/api/schedules';
import { buildMonthDays } from '@/lib/calendar/month';
import { inChina } from '../china-time';
import { DAY, now } from '../clock';
import { gone, refuse } from '../refusal';
import type { Sent } from '../sent';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import { openDone } from './done';
import type { Schedule } from './records';

export type Schedules = ReturnType<typeof openSchedules>;

/**
 * At 17:00 UTC on May 1 this is already May 2.
 */
export const today = () => inChina(now()).day;
/**
 * Takes negative numbers too. Two days after 2024-02-28 is 2024-03-01, and the slice cuts the time
 * off again.
 */
export const dayAfter = (day: string, days: number) =>
  new Date(Date.parse(`${day}T00:00:00Z`) + days * 24 * 3600_000).toISOString().slice(0, day.length);

/** Sunday is 0. */
export const daysBetween = (first: string, last: string) => (Date.parse(last) - Date.parse(first)) / DAY;
export const weekdayOf = (day: string) => new Date(`${day}T00:00:00Z`).getUTCDay();
/** Weeks begin on Monday. */
export const sinceMonday = (weekday: number) => (weekday + 6) % 7;
/**
 * A Sunday belongs to the week before it: its weekday 0 becomes 6 days since Monday, so 2024-05-05
 * gives 2024-04-29.
 */
export const mondayOf = (day: string) => dayAfter(day, -sinceMonday(weekdayOf(day)));
export const isWeekend = (day: string) => [0, 6].includes(weekdayOf(day));

/**
 * Fixed widths make days sort as text in their true order, so these two enclose whatever `dayIn`
 * lets through.
 */
const EARLIEST = '0000-01-01';
const LATEST = '9999-12-31';

/** A day that there is. */
export function dayIn(text: string | undefined) {
  // Month 13 fits the pattern but doesn't parse. That has to be ruled out before `toISOString`,
  // which throws on an invalid date.
  const isDay = /^\d{4}-\d\d-\d\d$/.test(text ?? '') && !Number.isNaN(Date.parse(`${text}T00:00:00Z`));
  // February 30 reads as a day in March.
  return isDay && new Date(`${text}T00:00:00Z`).toISOString().startsWith(text ?? '')
    ? (text ?? '')
    : refuse(422, '日期不存在，请使用 YYYY-MM-DD');
}

/** The first and the last day on the page of a month, which shows whole weeks. */
export function pageOf(query: Sent): [string, string] {
  const days = buildMonthDays({
    year: query.count('year') ?? Number(today().slice(0, 4)),
    month: query.count('month') ?? 1,
  });
  return [days[0]?.date ?? refuse(400, '没有这个月'), days.at(-1)?.date ?? LATEST];
}

/** What learners have planned for their days. */
export function openSchedules(store: Store) {
  const { schedules, courses, courseNodes } = store;
  const doneOf = openDone(store);

  function shown(entries: Schedule[]): Shown<ScheduleEntry>[] {
    const nodes = new Map(
      courseNodes
        .where({ id: entries.flatMap(({ node_id }) => node_id ?? []) })
        .map((node) => [node.id, node]),
    );
    const titles = new Map(
      courses
        .where({ id: entries.flatMap(({ course_id }) => course_id ?? []) })
        .map(({ id, title }) => [id, title]),
    );
    const day = today();
    const done = doneOf(entries);
    // What is taken out here isn't sent. Being done goes before being late: a finished entry of
    // last week is completed, and one for today isn't overdue before the day is over.
    return entries.map(({ plan_id: _, plan_task_id: __, created_at: ___, ...entry }) => {
      const node = nodes.get(entry.node_id ?? 0);
      return {
        ...entry,
        // What was deleted since leads nowhere.
        node_id: node?.id ?? null,
        course_id: titles.has(entry.course_id ?? 0) ? entry.course_id : null,
        node_title: node?.title,
        course_title: titles.get(entry.course_id ?? 0),
        status: done.has(entry.id) ? 'completed' : entry.scheduled_date < day ? 'overdue' : 'scheduled',
      };
    });
  }
  // An entry of somebody else is answered like one that doesn't exist.
  const own = (user: User, id: number) => schedules.first({ id, user_id: user.id }) ?? gone('日程不存在');

  return {
    own,
    shown,
    between: (user: User, first = EARLIEST, last = LATEST) =>
      shown(schedules.where({ user_id: user.id }, { by: 'scheduled_date', since: first, until: last })),
  };
}

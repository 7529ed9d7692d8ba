import { expect, test } from 'vitest';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { buildMonthDays, endOfTitle, examDots, groupSchedulesByDate, shiftMonth } from './month';
import { buildTimelineEvents, firstOffset, freeGaps, placeOf } from './timeline';
import { alsoChanged, parseMinute } from './times';

const entry = (id: number, start_time?: string, end_time?: string, more = {}): ScheduleEntry => ({
  id,
  start_time,
  end_time,
  scheduled_date: '2026-12-17',
  status: 'scheduled',
  ...more,
});

test.each([
  [{ year: 2026, month: 12 }, '2026-11-30', 35],
  [{ year: 2026, month: 3 }, '2026-02-23', 42],
  [{ year: 2027, month: 2 }, '2027-02-01', 28],
])('the weeks of %j begin on %s', (month, first, length) => {
  const days = buildMonthDays(month);
  expect([days[0]?.date, days.length]).toEqual([first, length]);
});

test.each([
  ['主管护师：学习「内科护理：第二章 循环系统」', '第二章 循环系统」'],
  ['复习「内科护理：循环系统」：合上书回忆', '循环系统」：合上书回忆'],
  ['学习「体温」到「给药」', '给药」'],
  ['买菜', ''],
])('%s is told from the others by %s', (title, end) => {
  expect(endOfTitle(title)).toBe(end);
});

test('months go on over the year, and a day is read in its order', () => {
  expect([shiftMonth({ year: 2026, month: 1 }, -1), shiftMonth({ year: 2026, month: 5 }, 13)]).toEqual([
    { year: 2025, month: 12 },
    { year: 2027, month: 6 },
  ]);
  const day = [entry(1), entry(2, '14:00'), entry(3, '08:30'), entry(4, '23:00', '', { sort_order: -1 })];
  expect(
    groupSchedulesByDate(day)
      .get('2026-12-17')
      ?.map(({ id }) => id),
  ).toEqual([4, 3, 2, 1]);
  expect(examDots({ date: '', register_open: 1, other: 2 })).toEqual(['#3b82f6']);
  expect(examDots({ date: '', other: 2 })).toEqual(['#94a3b8']);
});

test('what overlaps stands side by side, and a place that is free again is used again', () => {
  const events = buildTimelineEvents([
    entry(4, '11:00', '11:30'),
    entry(1, '09:00', '10:00'),
    entry(2, '09:30', '10:30'),
    entry(3, '10:00', '11:00'),
    entry(5, '9:30'),
    entry(6),
  ]);
  expect(events.map(({ id, columnIndex, columnCount }) => [id, columnIndex, columnCount])).toEqual([
    [1, 0, 2],
    [2, 1, 2],
    [3, 0, 2],
    [4, 0, 1],
  ]);
  expect(events[1] && placeOf(events[1], 160)).toMatchObject({ left: 83, width: 77 });
  const late = buildTimelineEvents([
    entry(1, '23:50', '', { estimated_duration: 60 }),
    entry(2, '10:00', '09:00'),
  ]);
  expect(late.map(({ endMinute }) => endMinute)).toEqual([630, 1440]);
});

test('short entries in a row can all be read, beside each other where one would lie over the next', () => {
  const short = { estimated_duration: 10 };
  const row = buildTimelineEvents([
    entry(1, '09:00', '', short),
    entry(2, '09:10', '', short),
    entry(3, '09:30', '10:00'),
    entry(4, '10:00', '11:00'),
  ]);
  expect(row.map((event) => placeOf(event, 206))).toEqual([
    { top: 469, height: 24, left: 0, width: 100 },
    { top: expect.closeTo(477.67), height: 24, left: 106, width: 100 },
    { top: 495, height: 24, left: 0, width: 100 },
    { top: 521, height: 50, left: 0, width: 206 },
  ]);
});

test('the lane begins where the day does, and pauses count from 45 minutes on', () => {
  expect([buildTimelineEvents([entry(1, '03:00')]), []].map(firstOffset)).toEqual([260, 416]);
  expect(freeGaps([entry(1, '08:00', '09:00'), entry(2, '09:30', '10:00'), entry(3, '11:00')])).toBe(1);
  expect(['00:00', '08:30:00', '24:00', '9:30', ''].map(parseMinute)).toEqual([0, 510, null, null, null]);
});

test('a day of 200 entries lays itself out within a frame', () => {
  const day = Array.from({ length: 200 }, (_, id) =>
    entry(id, `${String(6 + (id % 16)).padStart(2, '0')}:${id % 2 ? '30' : '00'}`, '', {
      estimated_duration: 90,
    }),
  );
  // On a busy machine a single try may be interrupted.
  const times = Array.from({ length: 5 }, () => {
    const began = performance.now();
    buildTimelineEvents(day);
    return performance.now() - began;
  });
  expect(Math.min(...times)).toBeLessThan(16);
});

test.each([
  // What was told before, what is told now, and what goes with it.
  [{}, { start_time: '09:00', end_time: '10:30', estimated_duration: 30 }, { estimated_duration: 90 }],
  [{ end_time: '10:30' }, { start_time: '09:00' }, { estimated_duration: 90 }],
  [{ start_time: '23:30' }, { end_time: '00:30' }, { estimated_duration: 60 }],
  [{ start_time: '09:00', end_time: '10:00' }, { end_time: '10:45' }, { estimated_duration: 105 }],
  [{ start_time: '09:00', end_time: '10:00' }, { start_time: '23:30' }, { end_time: '00:30' }],
  [{ start_time: '09:00', end_time: '10:00' }, { estimated_duration: '90' }, { end_time: '10:30' }],
  [{ start_time: '09:00', end_time: '10:00' }, { estimated_duration: '' }, {}],
  [{ start_time: '09:00', end_time: '10:00' }, { end_time: '08:00' }, {}],
  [{ start_time: '09:00' }, { estimated_duration: 45 }, {}],
])('of an entry with %j, %j changes %j', (before, told, also) => {
  const isWhole = 'start_time' in before && 'end_time' in before;
  expect(alsoChanged({ ...before, ...(isWhole && { estimated_duration: 60 }) }, told)).toEqual(also);
});

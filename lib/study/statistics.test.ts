/*
 * Checks ranges, figures and texts against fixed days, so the outcome doesn't hang on when the
 * tests run. Most of them share one Wednesday as the present moment.
 */
import { expect, test } from 'vitest';
import type { StudyCount } from '@/lib/api/study-records';
import {
  buildStatsRange,
  figuresOf,
  firstCountedDay,
  formatDuration,
  niceCeil,
  twoWeeksOf,
} from './statistics';

/**
 * Month 2 is March: the week runs from Monday the 2nd to Sunday the 8th.
 */
const WEDNESDAY = new Date(2026, 2, 4, 9);
const studied = (day: string, seconds: number, more: Partial<StudyCount> = {}): StudyCount => ({
  day,
  hour: 8,
  type: 'flashcard',
  id: null,
  title: null,
  count: 1,
  seconds,
  ...more,
});

test.each([
  ['day', new Date(2026, 2, 1), '2026-03-01', '2026-03-01'],
  ['week', new Date(2026, 2, 1), '2026-02-23', '2026-03-01'],
  ['week', WEDNESDAY, '2026-03-02', '2026-03-08'],
  ['month', new Date(2028, 1, 9), '2028-02-01', '2028-02-29'],
] as const)('the %s around %s', (kind, now, start, end) => {
  expect(buildStatsRange(kind, now)).toEqual({ start, end });
});

test('the figures of a range agree with its days', () => {
  // The first count falls on the Sunday before this week and stays out of its figures. The others
  // give 3600 + 1800 seconds, 90 minutes, and an average of 30 over the three days passed so far.
  const counts = [
    studied('2026-03-01', 6000),
    studied('2026-03-02', 3600, { id: 3, title: '电路', count: 2 }),
    studied('2026-03-04', 1800, { id: 7, type: 'question_bank', hour: 20, count: 3 }),
  ];
  const week = figuresOf(counts, 'week', WEDNESDAY);
  expect(week).toMatchObject({ times: 5, minutes: 90, average: 30 });
  expect(week.top).toEqual([
    { title: '题库 #7', tag: '题库', count: 3 },
    { title: '电路', tag: '闪卡', count: 2 },
  ]);
  expect([week.hours[8], week.hours[20]]).toEqual([2, 3]);
  expect(figuresOf(counts, 'day', WEDNESDAY).minutes).toBe(30);
  const days = twoWeeksOf(counts, WEDNESDAY);
  // Place 0 is Monday, 23 February, so the 6000 seconds of Sunday, 1 March, stand at place 6.
  expect(days.map(({ minutes }) => minutes)).toEqual([0, 0, 0, 0, 0, 0, 100, 60, 0, 30, 0, 0, 0, 0]);
  expect(days.filter(({ isFuture }) => isFuture)).toHaveLength(4);
  expect(firstCountedDay(WEDNESDAY)).toBe('2026-02-23');
});

test('minutes are told as people say them, on scales that have room for them', () => {
  expect([-5, 0.2, 59, 60, 125].map((minutes) => formatDuration(minutes))).toEqual([
    '0分',
    '不到1分',
    '59分',
    '1小时',
    '2小时5分',
  ]);
  // 601 is beyond the last step of the list and goes up to 11 full hours.
  expect([0, 7, 61, 601].map(niceCeil)).toEqual([30, 10, 90, 660]);
});

import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { dayAfter } from '../../schedules/schedules';
import { callsOff, isNamedIn } from './doubts';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

const at = (title: string, days: number, timeStart = '20:00') => ({
  title,
  date: dayAfter('2026-12-25', days),
  timeStart,
  minutes: 60,
});
const WEEK = Array.from({ length: 7 }, (_, days) => at('跑步', days));
const later = WEEK.map((one) => ({ ...one, timeStart: '21:00' }));
const errands = [at('买菜', 0, '09:00'), at('看牙', 1, '15:00')];

test.each([
  ['改到晚上九点', WEEK, later, true],
  ['明天改到晚上九点', WEEK, [...later.slice(0, 1), ...WEEK.slice(1)], true],
  ['明天改到晚上九点', WEEK, later, false],
  ['只有明天提前，其他还是八点', WEEK, WEEK.slice(0, 1), false],
  ['12月28号之后不跑了', WEEK, WEEK.slice(0, 4), true],
  ['跑步全都不要了', WEEK, [], true],
  ['太累了', WEEK, WEEK.slice(0, 5), false],
  ['买菜不去了 看牙改到四点', errands, [at('看牙', 1, '16:00')], true],
])('%s: done at once, or shown first (%#)', (said, before, after, isNamed) => {
  expect(isNamedIn(said, before, after)).toBe(isNamed);
});

test.each([
  ['吉他课不去了', true],
  ['吉他不弹了', true],
  ['吉他课取消吧', true],
  ['吉他课去不了', true],
  ['吉他课不用带琴', false],
  ['吉他课老师不涨价了', false],
  ['那天不上班', false],
])('“%s” calls the lesson off: %s', (said, isOff) => {
  expect(callsOff(said, at('弹吉他', 0))).toBe(isOff);
});

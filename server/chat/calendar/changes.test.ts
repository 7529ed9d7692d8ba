/*
 * Takes messages from reading to placed entries, for a lesson on three Fridays, with the clock
 * stopped so that "over" stays the same.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { read } from '../learnt/read';
import { changed } from './changes';
import { inOrder, placed, thingsFrom } from './entries';
import { stepsIn } from './things';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

const DAYS = ['2026-12-25', '2027-01-01', '2027-01-08'];
// Thursday at eight is already over at ten, so the first lesson stays on Friday. Monday of the
// same week is four days back and over, so a week is added: -4 + 7 puts each three days later.
test.each([
  ['以后周五的练琴都改到周四早上八点', '12-25 20:00; 12-31 08:00; 01-07 08:00'],
  ['以后周五的练琴都改到周六', '12-26 20:00; 01-02 20:00; 01-09 20:00'],
  ['以后周五的练琴都改到周一', '12-28 20:00; 01-04 20:00; 01-11 20:00'],
  ['周五那次练琴改到周六', '12-26 20:00; 01-01 20:00; 01-08 20:00'],
])('of what is on each Friday, none is lost: %s', (said, left) => {
  const lessons = DAYS.map((date) => ({
    title: '练琴',
    date,
    timeStart: '20:00',
    timeEnd: '20:45',
    minutes: 45,
  }));
  const [step] = stepsIn(read(said, 'reminder', undefined, ['练琴']));
  const all = thingsFrom(lessons).flatMap((thing) => (step ? changed(thing, step, true) : []));
  const told = inOrder(all.flatMap(placed)).map(({ date, timeStart }) => `${date.slice(5)} ${timeStart}`);
  expect(told.join('; ')).toBe(left);
});

import { expect, test, vi } from 'vitest';
import { read } from './read';
import { samples, unmarked } from './samples';

test('what was learnt fits how messages are looked at: `npm run learn` after a change of either', () => {
  const marked = samples().filter((_, place) => place % 10 === 0);
  const right = marked.filter(({ wish, after, marked }) => read(unmarked(marked), after).wish === wish);
  expect(right.length).toBeGreaterThan(0.95 * marked.length);
});

test('a message that was read before is read for its own moment', () => {
  const hour = () => read('半小时后提醒我关火').parts.flatMap(({ time }) => time?.clock ?? [])[0];
  vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] });
  expect(hour()).toBe(10.5 * 60);
  vi.setSystemTime(new Date('2026-12-24T03:00:00Z'));
  expect(hour()).toBe(11.5 * 60);
  vi.useRealTimers();
});

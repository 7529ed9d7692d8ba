import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { dayAfter } from '../../schedules/schedules';
import { read } from '../learnt/read';
import { ofSomeDays } from './some-days';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

/** Two weeks from Friday on, each evening in two halves. */
const plan = Array.from({ length: 14 }, (_, day) =>
  [
    { timeStart: '20:00', timeEnd: '20:20' },
    { timeStart: '20:20', timeEnd: '20:40' },
  ].map((time) => ({ title: '民法', date: dayAfter('2026-12-25', day), minutes: 20, ...time })),
).flat();

test.each([
  ['周四改到晚上9点', '12-31 21:00-21:20; 12-31 21:20-21:40; 01-07 21:00-21:20; 01-07 21:20-21:40', 24],
  ['周二晚上我有事，挪到早上7点', '12-29 07:00-07:20; 12-29 07:20-07:40', 26],
  ['12月30号改成一小时20分钟', '12-30 20:00-20:40; 12-30 20:40-21:20', 26],
  ['后天的推迟半小时', '12-26 20:30-20:50; 12-26 20:50-21:10', 26],
  ['明天的挪到后天中午12点', '12-26 12:00-12:20; 12-26 12:20-12:40', 26],
  ['周三多学20分钟', '12-30 20:00-20:30; 12-30 20:30-21:00; 01-06 20:00-20:30; 01-06 20:30-21:00', 24],
  ['除了工作日和周六都不学', '', 24],
  ['其他天都改成7点', undefined, 28],
  ['把29号的换到30号', '12-30 20:40-21:00; 12-30 21:00-21:20', 26],
  ['周三不学了', '', 24],
  [
    '明天改到晚上9点，后天早上7点，周三不学了',
    '12-25 21:00-21:20; 12-25 21:20-21:40; 12-26 07:00-07:20; 12-26 07:20-07:40',
    20,
  ],
  ['周四的删掉', '', 24],
  ['周四学行政法', undefined, 28],
  ['再加一节周六下午3点', undefined, 28],
])('%s', (said, moved, left) => {
  const found = ofSomeDays(plan, read(said, 'plan'), true);
  const now = found?.now?.map(({ date, timeStart, timeEnd }) => `${date.slice(5)} ${timeStart}-${timeEnd}`);
  expect(now?.join('; ')).toBe(moved);
  expect(found?.left).toHaveLength(left);
});

test.each(['两周改成三周', '换成行政法', '从下周一开始', '改成周一三五', '学到1月3号'])(
  '%s is of the whole plan',
  (said) => expect(ofSomeDays(plan, read(said, 'plan'), true)).toBeUndefined(),
);

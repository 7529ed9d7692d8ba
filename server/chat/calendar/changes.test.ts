import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { dayAfter } from '../../schedules/schedules';
import { read } from '../learnt/read';
import { namesIn } from '../subject';
import { besideOff } from './busy';
import { changedBy } from './changes';
import type { Standing } from './standing';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

const at = (title: string, date: string, timeStart = '20:00') => ({ title, date, timeStart, minutes: 60 });
const WEEK = Array.from({ length: 7 }, (_, days) => at('跑步', dayAfter('2026-12-28', days)));
const ERRANDS = [
  at('买菜', '2026-12-25', '09:00'),
  at('看牙', '2026-12-26', '15:00'),
  at('取快递', '2026-12-26', '18:00'),
];
const MISSED = [at('真题', '2026-12-22'), at('作文', '2026-12-23')];

/** How something offered stands there after a message. */
function after(all: Standing[], said: string) {
  const names = namesIn(said, all.map(({ title }) => title).join('\n'), 2);
  const changed = changedBy({ all, offers: [] }, read(said, 'reminder', undefined, names));
  return 'after' in changed ? changed.after : [];
}

test.each([
  [WEEK, '周三改到晚上9点', '28 20:00 29 20:00 30 21:00 31 20:00 01 20:00 02 20:00 03 20:00'],
  [WEEK, '周三不去了', '28 20:00 29 20:00 31 20:00 01 20:00 02 20:00 03 20:00'],
  [WEEK, '除了周三都改到晚上九点', '28 21:00 29 21:00 30 20:00 31 21:00 01 21:00 02 21:00 03 21:00'],
  [WEEK, '周末不用，我要睡懒觉', '28 20:00 29 20:00 30 20:00 31 20:00 01 20:00'],
  [WEEK, '只要周三和周五', '30 20:00 01 20:00'],
  [WEEK, '早一点 七点', '28 19:00 29 19:00 30 19:00 31 19:00 01 19:00 02 19:00 03 19:00'],
  [ERRANDS, '第二个改成下午四点', '25 09:00 26 16:00 26 18:00'],
  [ERRANDS, '看牙改到周日', '25 09:00 26 18:00 27 15:00'],
  [[...WEEK.slice(0, 2), ...ERRANDS], '跑步以后只跑到八点半', '25 09:00 26 15:00 26 18:00 28 20:00 29 20:00'],
  [ERRANDS, '买菜那个不要了', '26 15:00 26 18:00'],
  [WEEK, '周五的挪到周六', '28 20:00 29 20:00 30 20:00 31 20:00 02 20:00 02 21:00 03 20:00'],
  [ERRANDS, '取快递推迟一天', '25 09:00 26 15:00 27 18:00'],
  [ERRANDS, '看牙别动 另外两个都推迟一小时', '25 10:00 26 15:00 26 19:00'],
  [WEEK, '后面两天的删掉', '28 20:00 29 20:00 30 20:00 31 20:00 01 20:00'],
  [WEEK, '第二天不跑了', '28 20:00 30 20:00 31 20:00 01 20:00 02 20:00 03 20:00'],
  [WEEK, '元旦前一天的取消', '28 20:00 29 20:00 30 20:00 01 20:00 02 20:00 03 20:00'],
  [ERRANDS, '看牙改到周日，快递也跟着过去', '25 09:00 27 15:00 27 18:00'],
  [WEEK.slice(0, 1), '周一的跑步拆成两天，周一半小时周二半小时', '28 20:00 29 20:00'],
  // What was missed is only meant by who speaks of that.
  [[...MISSED, ...ERRANDS], '漏掉的都补到明天', '25 09:00 25 20:00 25 21:00 26 15:00 26 18:00'],
  [[...MISSED, ...ERRANDS], '昨天的作文没写，挪到今晚九点', '22 20:00 24 21:00 25 09:00 26 15:00 26 18:00'],
  [[...MISSED, ...ERRANDS], '全都取消', '22 20:00 23 20:00'],
  // From some day on, until one, and but for one
  [WEEK, '从周三开始不去', '28 20:00 29 20:00'],
  [WEEK, '周三以后不跑步了', '28 20:00 29 20:00 30 20:00'],
  [WEEK, '周三之前都不跑步', '30 20:00 31 20:00 01 20:00 02 20:00 03 20:00'],
  [WEEK, '跑步跑到12月31号 后面的都不要了', '28 20:00 29 20:00 30 20:00 31 20:00'],
  [WEEK, '除了周三 跑步都不去了', '30 20:00'],
  [WEEK, '周五周六可以9点半', '28 20:00 29 20:00 30 20:00 31 20:00 01 21:30 02 21:30 03 20:00'],
  [ERRANDS, '看牙晚到二十分钟，取快递提前半小时结束', '25 09:00 26 15:20 26 18:00'],
  [WEEK, '从1月1号开始每次提前半小时', '28 20:00 29 20:00 30 20:00 31 20:00 01 19:30 02 19:30 03 19:30'],
])('%#: $1', (entries, said, left) => {
  expect(
    after(entries, said)
      .map(({ date, timeStart }) => `${date.slice(8)} ${timeStart}`)
      .join(' '),
  ).toBe(left);
});

test('what stands at some time gives way to what is named instead, whatever both have in common', () => {
  const titles = after(ERRANDS, '把周六下午三点的内容改成看牙医那部电影').map(({ title }) => title);
  expect(titles).toEqual(['买菜', '看牙医那部电影', '取快递']);
});

test('what takes longer ends later, and keeps its beginning', () => {
  const [changed] = after(ERRANDS.slice(1, 2), '要到五点才结束');
  expect(changed).toMatchObject({ timeStart: '15:00', timeEnd: '17:00', minutes: 120 });
});

test('what is put off to a day on which there is no time goes on to the next', () => {
  const put = besideOff(['12月29号到30号出差不学，其他时间学法考'], WEEK.slice(1, 3));
  expect(put.map(({ date }) => date)).toEqual(['2026-12-31', '2027-01-01']);
});

test('two things take each other’s hours', () => {
  const titles = after(ERRANDS, '看牙和取快递的时间对调').map(({ title }) => title);
  expect(titles).toEqual(['买菜', '取快递', '看牙']);
});

import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { sessionsFor } from './sessions';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

/** How many days, from when to when, and for how long: "5 × 19:30–20:15". */
function planned(...said: string[]) {
  const sessions = sessionsFor(said);
  const hours = sessions.map(({ timeStart = '', minutes }) => `${timeStart} ${minutes}`);
  return `${sessions.length} × ${[...new Set(hours)].join(', ')}`.replace(/ +/g, ' ');
}

test.each(
  `
  明天上午九点到十点复习刑法 | 1 × 09:00 60
  明天晚上八点到九点半学四级 | 1 × 20:00 90
  下周一到周五每天半小时背单词 | 5 × 30
  每天半小时学两周，周末能学3小时 | 14 × 30, 180
  两周 / 每周二四晚上八点 / 不是两周 是一个月 | 8 × 20:00 45
  下周晚上复习会计，周五有聚会不学 | 6 × 19:30 45
  周一三五晚上有家教，其他时间学马原 | 4 × 45
  每天早上八点一小时 / 早上不行 改晚上 / 九点 | 7 × 21:00 60
  下个月考，想两周过一遍 | 14 × 45
  学物权法，周六有空，一次两小时，学三周 | 3 × 120
  学会计 / 考试时间是5月16日 | 142 × 45
  6月13号四级，帮我制定英语复习计划 | 170 × 45
  帮我排个计划 / 6月7日高考 | 164 × 45
  1月9日科目一，帮我排个计划 | 15 × 45
  6月13号四级，从6月10号开始排 | 3 × 45
  1月3号婚礼，帮我排两周马原 | 13 × 45
  数据结构 每晚22:00 半小时 | 7 × 22:00 30
  下周开始 周二周四周六晚上七点半 / 周六改成周日吧 | 3 × 19:30 45
  我周一周三要值夜班，这两天不能学。帮我排两周，每天晚上8点一小时 | 10 × 20:00 60
  周一、周三、周五值班，其他时间学两周马原 | 8 × 45
  周二四六我轮休，帮我把儿科排在这三天，三周 | 9 × 45
  3月3日到3月5日值班，从3月2日开始排一周护理 | 4 × 45
  周一到周五上班，晚上有空，帮我排两周会计 | 14 × 19:30 45
  排两周护理 / 我周一周三上班 | 10 × 45
  下周二开始 每天晚上7点 一次50分钟 / 八点吧 | 7 × 20:00 50
  工作日晚上六点半 一次45分钟 / 从1月9日算起 | 5 × 18:30 45
  1月4日晚上八点到九点学法考 / 改到1月6日 | 1 × 20:00 60
  每天中午学会计 一点到一点半 | 7 × 13:00 30
  学会计 每周六周日上午十点 / 周日还是留着休息 只要周六 | 1 × 10:00 45
  1月4日晚上十二点学法考 | 1 × 00:00 45
  `
    .trim()
    .split('\n')
    .map((line) => line.trim().split(' | ') as [string, string]),
)('%s', (said, sessions) => {
  expect(planned(...said.split(' / '))).toBe(sessions);
});

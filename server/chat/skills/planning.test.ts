import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { entriesOf, inOrder, isOver } from '../calendar/entries';
import { shownAs } from '../calendar/standing';
import { thingsIn } from '../calendar/things';
import { meantBy } from '../calendar/understanding';
import type { ChatCard } from '../records';
import { changing } from './changing';
import { asPlan, type Planner } from './planning';
import { reminding } from './reminding';
import { turnAfter } from './test';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

/** Only the days. */
const planner: Planner = {
  holds: async () => false,
  async offer(_, said) {
    const slots = said.map((one) => asPlan(one, '马原'));
    const entries = inOrder(slots.flatMap(entriesOf)).filter((one) => !isOver(one));
    return [{ card: 'calendar', data: { ...shownAs(entries, '马原'), slots } }];
  },
};
const others = [reminding, changing(planner)];

/** How many days, from when to when, and for how long: "5 × 19:30 45". */
async function planned(...said: string[]) {
  let proposed: ChatCard | undefined;
  for (const [place, message] of said.entries()) {
    const before = said.slice(0, place);
    const turn = turnAfter(proposed, { message, before, context: 'study_planner' });
    const meant = meantBy(turn);
    const parts = await (meant?.does === 'plan'
      ? planner.offer(turn, thingsIn(meant.told))
      : others.find(({ fits }) => fits(turn))?.reply(turn));
    const card = parts?.find((part) => 'card' in part);
    if (card) proposed = { card_data: card.data, status: 'pending' } as unknown as ChatCard;
    else return `${meant?.does}: ${parts?.map((part) => ('say' in part ? part.say : '')).join('')}`;
  }
  const entries = proposed?.card_data.entries as { timeStart?: string; minutes: number }[];
  const hours = entries.map(({ timeStart = '', minutes }) => `${timeStart} ${minutes}`.trim());
  return `${entries.length} × ${[...new Set(hours)].join(', ')}`;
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
  每天早上八点一小时 / 早上不行 改晚上 / 九点 | 28 × 21:00 60
  下个月考，想两周过一遍 | 14 × 45
  学物权法，周六有空，一次两小时，学三周 | 3 × 120
  学会计 / 考试时间是5月16日 | 142 × 45
  6月13号四级，帮我制定英语复习计划 | 170 × 45
  1月9日科目一，帮我排个计划 | 15 × 45
  6月13号四级，从6月10号开始排 | 3 × 45
  1月3号婚礼，帮我排两周马原 | 13 × 45
  数据结构 每晚22:00 半小时 | 28 × 22:00 30
  下周开始 周二周四周六晚上七点半 / 周六改成周日吧 | 12 × 19:30 45
  我周一周三要值夜班，这两天不能学。帮我排两周，每天晚上8点一小时 | 10 × 20:00 60
  周一、周三、周五值班，其他时间学两周马原 | 8 × 45
  周二四六我轮休，帮我把儿科排在这三天，三周 | 9 × 45
  3月3日到3月5日值班，从3月2日开始排一周护理 | 4 × 45
  周一到周五上班，晚上有空，帮我排两周会计 | 14 × 19:30 45
  排两周护理 / 我周一周三上班 | 10 × 45
  下周二开始 每天晚上7点 一次50分钟 / 八点吧 | 28 × 20:00 50
  工作日晚上六点半 一次45分钟 / 从1月9日算起 | 20 × 18:30 45
  1月4日晚上八点到九点学法考 / 改到1月6日 | 1 × 20:00 60
  每天中午学会计 一点到一点半 | 28 × 13:00 30
  学会计 每周六周日上午十点 / 周日还是留着休息 只要周六 | 4 × 10:00 45
  1月4日晚上十二点学法考 | 1 × 00:00 45
  从明天起每天晚上九点半学半小时初级会计，帮我排到1月5号 | 12 × 21:30 30
  马原 每天晚上九点二十 半小时 | 28 × 21:20 30
  行测 工作日晚上8点到9点半 周末上午9点到11点 排两周 | 14 × 20:00 90, 09:00 120
  12月31日开始1月15日结束 会计 下午一点 一次30分钟 每天 | 16 × 13:00 30
  内科每晚8点 两周 / 每周只学三天 | 6 × 20:00 45
  内科每晚8点 两周 / 每天加半小时 | 14 × 20:00 75
  内科每晚8点 两周 / 1月2号考试 那天不学 | 13 × 20:00 45
  内科每晚8点 两周 / 元旦三天不学 | 11 × 20:00 45
  从明天开始每天晚上8点复习《中级实务 笔记》一小时，周日休息，1月10号考试 | 14 × 20:00 60
  帮我安排复习物理，期末1月18号，每天晚上七点一个小时 | 24 × 19:00 60
  每天早8点到晚8点开车，帮我排两周二建，一天一小时 | 14 × 60
  早班七点到三点，给我排两周会计 | 14 × 45
  每周大概能学4天，晚上8点学1小时，帮我排两周会计 | 8 × 20:00 60
  明天我休息，下午帮我安排看二建法规两个小时 | 1 × 14:00 120
  法考每天晚上8点一小时 排两周 / 我晚上7点到9点要上班 | 14 × 60
  两周内看完交规，我周二周五上夜班，这两天别排 | 10 × 45
  公基 只有周六周日有空 每天两小时 / 先排四周 | 8 × 120
  马原学不进去😭给我排两周轻松点的计划 一天半小时就够了 | 14 × 30
  人力资源 工作日晚上八点 一小时 排两周 / 周六上午9点也加2小时 | 12 × 20:00 60, 09:00 120
  数据结构一周学两次 周二周六下午三点 排两周 | 4 × 15:00 45
  明年10月考执业药师，帮我排个计划 | 280 × 45
  早上七点马原，晚上七点数据结构，每天各学半小时 | 56 × 07:00 30, 19:00 30
  1月8号考历史，1月15号考化学，帮我排复习，工作日晚上7点到8点，周末上午9点到11点 | 35 × 19:00 60, 09:00 120
  1月10号考会计，帮我排复习 / 考试改到15号了 | 21 × 45
  1月20号考内科，每晚8点，元旦那一周（12月28日到1月3日）不要排 | 19 × 20:00 45
  1月20号考内科，每晚8点，12月20日到1月3日不要排 | 16 × 20:00 45
  1月20号考内科，每晚8点，但元旦那周不要 | 19 × 20:00 45
  马原 每晚8点一小时 两周 / 每天改成40分钟，周日休息 | 12 × 20:00 40
  马原 每晚8点 两周 / 周二晚上7点半加一次民法，一个小时 | 1 × 19:30 60
  1月14号考生理，帮我加个考试 / 生化1月18号考，四级1月30号考，帮我做个到考试的复习计划 | 60 × 45
  1月10号考二建，每天地铁上7:30背半小时，晚上9点学一小时，帮我排个计划 | 32 × 07:30 30, 21:00 60
  1月14日考会计，每天晚上8点学一小时经济法 | 20 × 20:00 60
  考护士证，四门都考，晚上六点以后有空，帮我排两周 | 14 × 19:30 45
  每天晚上要带娃，九点以后才有时间，帮我排两周会计 | 14 × 21:00 45
  生物会考 1月8号，帮我排复习 | 14 × 45
  1月5号到9号期末考，帮我排复习 | 11 × 45
  1月18号学考，生物每天学40分钟 | 24 × 40
  1月18号考试，政治每天40分钟，地理每天一小时，帮我排个计划 | 48 × 60, 40
  周末上午学地理，下午学生物，排三周 | 12 × 09:00 45, 14:00 45
  周末两天，上午学地理，下午学生物，排三周 | 12 × 09:00 45, 14:00 45
  内科每晚8点一小时 两周 / 改成8点半开始，周末上午9点 | 14 × 20:30 60, 09:00 60
  `
    .trim()
    .split('\n')
    .map((line) => line.trim().split(' | ') as [string, string]),
)('%s', async (said, sessions) => {
  expect(await planned(...said.split(' / '))).toBe(sessions);
});

import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Store } from '../../store';
import type { Turn } from '../turn';
import { rearranging, reminding } from './reminding';

// A Thursday, ten in the morning in China.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-12-24T02:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

const skill = reminding({ schedules: { where: () => [] } } as unknown as Store);
const turnOf = (message: string) => ({ message, before: [], files: [], user: { id: 1 } }) as unknown as Turn;

type Entry = { title: string; date: string; timeStart: string };
/** Each entry that is offered, as "12-25 15:30 开会", or what is said where there is none. */
async function offered(message: string) {
  const turn = turnOf(message);
  if (rearranging.fits(turn)) return 'is for the calendar';
  if (!skill.fits(turn)) return 'is for others';
  const parts = await skill.reply(turn);
  const card = parts.find((part) => 'card' in part);
  const entries = (card?.data.entries ?? []) as Entry[];
  return card
    ? entries.map(({ title, date, timeStart }) => `${date.slice(5)} ${timeStart} ${title}`).join('; ')
    : parts.map((part) => ('say' in part ? part.say : '')).join('');
}

test.each(
  `
  明天15:30提醒我开会 | 12-25 15:30 开会
  明天15：30提醒我开会 | 12-25 15:30 开会
  明天 9:30 提醒我开会 | 12-25 09:30 开会
  今天21:00提醒我看书 | 12-24 21:00 看书
  明天下午15:30提醒我开会 | 12-25 15:30 开会
  明天十点提醒我开会 | 12-25 10:00 开会
  明天三点提醒我开会 | 12-25 15:00 开会
  明天3点半提醒我开会 | 12-25 15:30 开会
  明天下午三点一刻提醒我交表 | 12-25 15:15 交表
  明早八点二十叫我起床 | 12-25 08:20 起床
  明天下午3点和5点提醒我喝水 | 12-25 15:00 喝水; 12-25 17:00 喝水
  明天上午10点、下午3点提醒我喝水 | 12-25 10:00 喝水; 12-25 15:00 喝水
  明天和后天下午3点提醒我喝水 | 12-25 15:00 喝水; 12-26 15:00 喝水
  明天3点提醒我开会 | 12-25 15:00 开会
  今晚八点提醒我复习明天的课 | 12-24 20:00 复习明天的课
  今晚十二点提醒我抢票 | 12-25 00:00 抢票
  明天中午提醒我吃药 | 12-25 12:30 吃药
  明天中午十二点提醒我报名 | 12-25 12:00 报名
  明天早上提醒我背单词 | 12-25 07:30 背单词
  明天晚上提醒我买笔 | 12-25 19:30 买笔
  明天凌晨提醒我看球 | 12-25 01:00 看球
  明天凌晨两点提醒我看球 | 12-25 02:00 看球
  晚上9点提醒我开会 | 12-24 21:00 开会
  早上8点提醒我背单词 | 12-25 08:00 背单词
  9点提醒我开会 | 12-24 21:00 开会
  半小时后提醒我休息 | 12-24 10:30 休息
  60分钟后提醒我喝水 | 12-24 11:00 喝水
  一个半小时后叫我 | 12-24 11:30 提醒
  过十分钟提醒我关火 | 12-24 10:10 关火
  三天后提醒我交作业 | 12-27 19:30 交作业
  两周后上午九点提醒我复查 | 01-07 09:00 复查
  三天后早上9点提醒我复查 | 12-27 09:00 复查
  后天晚上八点提醒我做题 | 12-26 20:00 做题
  后天上午十点提醒我交报名费 | 12-26 10:00 交报名费
  大后天下午三点提醒我去图书馆 | 12-27 15:00 去图书馆
  下周三早上七点提醒我考试 | 12-30 07:00 考试
  这周六上午9点提醒我模考 | 12-26 09:00 模考
  周日下午三点提醒我开会 | 12-27 15:00 开会
  周四上午九点提醒我开会 | 12-31 09:00 开会
  周末提醒我大扫除 | 12-26 19:30 大扫除
  26号下午3点提醒我体检 | 12-26 15:00 体检
  3号提醒我还书 | 01-03 19:30 还书
  12月26日下午两点提醒我考试 | 12-26 14:00 考试
  十二月三十号上午十点提醒我报名 | 12-30 10:00 报名
  帮我记一下1月5日上午九点面试 | 01-05 09:00 面试
  2027年3月1日9点提醒我交申请表 | 03-01 09:00 交申请表
  下个月1号提醒我交房租 | 01-01 19:30 交房租
  月底提醒我交总结 | 12-31 19:30 交总结
  提醒我今晚十点复习错题 | 12-24 22:00 复习错题
  提醒我明天下午请假 | 12-25 14:00 请假
  明天下午3点我要考试，记得提醒我 | 12-25 15:00 考试
  好的，明天提醒我接着看 | 12-25 19:30 接着看
  可以明天8点提醒我改作业吗 | 12-25 08:00 改作业
  明天上午九点考试，八点提醒我出门 | 12-25 08:00 上午九点考试，出门
  明天3点开会，提前10分钟提醒我 | 12-25 15:00 开会
  明天下午提醒我3点开会 | 12-25 15:00 开会
  每周一早上8点提醒我背单词 | 12-28 08:00 背单词; 01-04 08:00 背单词; 01-11 08:00 背单词; 01-18 08:00 背单词
  每周二、周四晚上提醒我跑步 | 12-24 19:30 跑步; 12-29 19:30 跑步; 12-31 19:30 跑步; 01-05 19:30 跑步; 01-07 19:30 跑步; 01-12 19:30 跑步; 01-14 19:30 跑步; 01-19 19:30 跑步
  2月30日提醒我考试 | 没有“2月30日”这一天，请核对一下日期再告诉我。
  13月5日提醒我考试 | 没有“13月5日”这一天，请核对一下日期再告诉我。
  0月1日提醒我考试 | 没有“0月1日”这一天，请核对一下日期再告诉我。
  昨天下午3点提醒我开会 | 12月23日 周三 15:00 已经过去了。想改到什么时候？比如“明天下午3点提醒我开会”。
  今天早上8点提醒我开会 | 12月24日 周四 08:00 已经过去了。想改到什么时候？比如“明天下午3点提醒我开会”。
  取消明天的背单词 | is for the calendar
  把明天的背单词改到10点 | is for the calendar
  把背单词挪到后天 | is for the calendar
  别提醒我明天开会了 | is for the calendar
  把时间改到早上七点半 | is for others
  从下周一开始，改成每晚8点 | is for others
  把昨天上传的删掉 | is for others
  能不能每天提醒我 | is for others
  不要再提醒我了 | is for others
  怎么取消明天的提醒 | is for others
  明天几点开始学 | is for others
  你还记得我昨天说的吗 | is for others
  有一点难 | is for others
  `
    .trim()
    .split('\n')
    .map((line) => line.trim().split(' | ') as [string, string]),
)('%s', async (said, entries) => {
  expect(await offered(said)).toBe(entries);
});

test('what comes every day is put into the next four weeks', async () => {
  const all = (await offered('每天早上八点提醒我背单词')).split('; ');
  expect([all.length, all[0], all.at(-1)]).toEqual([28, '12-25 08:00 背单词', '01-21 08:00 背单词']);
});

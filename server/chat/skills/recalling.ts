import { clip } from '@/lib/text';
import { dayAfter, today } from '../../schedules/schedules';
import type { User } from '../../store';
import type { Services } from '../services';
import type { Skill } from '../turn';

const ASKED_BEFORE = /我(刚才|刚刚|之前|上次|前面).{0,6}(问|说)/;
const HOW_MUCH = /几|多少|多久|多长|有没有|什么|哪些/;
const WEEK = 7;
const MINUTES_AHEAD = 8 * 60;

type Counts = ReturnType<Services['overview']['of']>;
const listed = (banks: Counts['banks'], count: 'wrong' | 'notes') =>
  banks
    .filter((bank) => bank[count])
    .map((bank) => `- 《${bank.title}》：${bank[count]} 道`)
    .join('\n');
const sum = (numbers: number[]) => numbers.reduce((sum, one) => sum + one, 0);
const minutes = (studied: Counts['studied']) => Math.round(sum(studied.map(({ seconds }) => seconds)) / 60);

/** What learners ask about their own work, and where it is told. */
const COUNTS: [asked: RegExp, told: (counts: Counts) => string][] = [
  [
    /错题|做错/,
    ({ banks }) => {
      const all = sum(banks.map(({ wrong }) => wrong));
      return all
        ? `你现在有 ${all} 道错题：\n\n${listed(banks, 'wrong')}\n\n在「数据与复习 → 错题本」里可以重做。`
        : '你现在没有错题。';
    },
  ],
  [
    /笔记/,
    ({ banks }) => {
      const all = sum(banks.map(({ notes }) => notes));
      return all ? `你给 ${all} 道题写了笔记：\n\n${listed(banks, 'notes')}` : '你还没有写过题目笔记。';
    },
  ],
  [/收藏/, ({ favorites }) => `你收藏了 ${favorites} 项，都在「数据与复习 → 收藏夹」里。`],
  [
    /(不懂|不会|不熟|没掌握|没有掌握|待复习).{0,4}卡|卡.{0,4}(不懂|不会|不熟|没掌握|没有掌握|待复习)/,
    ({ unknown_cards }) => `还有 ${unknown_cards} 张闪卡没有掌握，在「数据与复习 → 不懂闪卡」里。`,
  ],
  [
    /学(习)?了?(多久|多长|几|多少)|时长/,
    ({ studied }) =>
      `今天学了 ${minutes(studied.filter(({ day }) => day === today()))} 分钟，最近七天一共 ${minutes(studied)} 分钟。`,
  ],
  [
    /(今天|今日).*(任务|安排|日程)/,
    ({ schedule: { total, completed } }) =>
      total ? `今天有 ${total} 项安排，完成了 ${completed} 项。` : '今天没有安排。',
  ],
];

/** Tells learners what they have said and done. */
export function recalling({ overview }: Services): Skill {
  const countsOf = (user: User) => overview.of(user, dayAfter(today(), 1 - WEEK), today(), MINUTES_AHEAD);
  const askedIn = (message: string) =>
    HOW_MUCH.test(message) ? COUNTS.find(([asked]) => asked.test(message)) : undefined;
  return {
    fits: ({ message }) => ASKED_BEFORE.test(message) || askedIn(message) !== undefined,
    reply({ message, before, user }) {
      const told = askedIn(message)?.[1](countsOf(user));
      const last = before.at(-1);
      return [
        { say: told ?? (last ? `你刚才说的是：“${clip(last, 200, '…')}”` : '这是我们这次对话的第一句。') },
      ];
    },
  };
}

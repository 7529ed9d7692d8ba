import { clip } from '@/lib/text';
import { dayAfter, today } from '../../schedules/schedules';
import type { User } from '../../store';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';
import { dayIn } from './plan-wishes';
import { dayInWords } from './planning';

const ASKED_BEFORE = /我(刚才|刚刚|之前|上次|前面).{0,6}(问|说)/;
const HOW_MUCH = /几|多少|多久|多长|有没有|什么|哪些|吗/;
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
    /错题|做错|错了/,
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
    /学(习)?了(多久|多长|几|多少)|时长|(今天|昨天|这周|最近|一共).{0,4}学(习)?(多久|多长|多少)/,
    ({ studied }) => {
      const on = (day: string) => minutes(studied.filter((count) => count.day === day));
      return `今天学了 ${on(today())} 分钟，昨天 ${on(dayAfter(today(), -1))} 分钟，最近七天一共 ${minutes(studied)} 分钟。`;
    },
  ],
];

/** What is planned, and what waits to be gone over. */
const PLANNED =
  /(今天|今日|明天|后天|周末|[这本下]个?周|周[一二三四五六日天]|星期.|\d[日号]).{0,6}(任务|安排|日程|计划|要做|[学做干]什么|有课)/;
const TO_DO =
  /^开始学习|(今天|今日|现在).{0,6}(复习|学|练|背|做)(什么|啥|哪)|(什么|哪些).{0,4}(要|该|需要|得)(复习|学|练)|该(复习|学|练)(什么|啥|哪)/;

type Days = [first: string, last: string];
/** The day or the week that is asked about. */
function daysIn(message: string): Days {
  const sunday = dayAfter(today(), (7 - new Date(`${today()}T00:00:00Z`).getUTCDay()) % 7);
  if (/周末/.test(message)) return [dayAfter(sunday, -1), sunday];
  if (/[这本]个?周(?![一二三四五六日天])/.test(message)) return [today(), sunday];
  if (/下个?周(?![一二三四五六日天])/.test(message)) return [dayAfter(sunday, 1), dayAfter(sunday, 7)];
  const day = dayIn(message) ?? today();
  return [day, day];
}

/** Tells learners what they have said and done. */
export function recalling({ overview, schedules }: Services): Skill {
  const countsOf = (user: User) => overview.of(user, dayAfter(today(), 1 - WEEK), today(), MINUTES_AHEAD);
  const askedIn = (message: string) =>
    HOW_MUCH.test(message) ? COUNTS.find(([asked]) => asked.test(message)) : undefined;
  function plannedOn(user: User, [first, last]: Days) {
    const isOne = first === last;
    const name = first === today() && isOne ? '今天' : [...new Set([first, last])].map(dayInWords).join('到');
    const lines = schedules
      .between(user, first, last)
      .map(({ title, scheduled_date, start_time }) =>
        [
          '-',
          ...(isOne ? [] : [dayInWords(scheduled_date)]),
          ...(start_time ? [start_time] : []),
          title,
        ].join(' '),
      );
    return lines.length ? `${name}有 ${lines.length} 项安排：\n\n${lines.join('\n')}` : `${name}没有安排。`;
  }
  function toDo(user: User) {
    const { banks, unknown_cards } = countsOf(user);
    const wrong = sum(banks.map((bank) => bank.wrong));
    const waiting = [
      ...(wrong ? [`- ${wrong} 道错题`] : []),
      ...(unknown_cards ? [`- ${unknown_cards} 张没有掌握的闪卡`] : []),
    ];
    return [
      plannedOn(user, [today(), today()]),
      waiting.length
        ? `等着复习的有：\n\n${waiting.join('\n')}\n\n都在「数据与复习」里，点开就能练。`
        : '没有等着复习的错题和闪卡，可以接着学新的。',
    ].join('\n\n');
  }
  function toldOf({ message, user }: Turn) {
    if (TO_DO.test(message)) return toDo(user);
    if (PLANNED.test(message) && HOW_MUCH.test(message)) return plannedOn(user, daysIn(message));
    return askedIn(message)?.[1](countsOf(user));
  }
  return {
    fits: (turn) => ASKED_BEFORE.test(turn.message) || toldOf(turn) !== undefined,
    reply(turn) {
      const { before } = turn;
      const told = toldOf(turn);
      const last = before.at(-1);
      return [
        { say: told ?? (last ? `你刚才说的是：“${clip(last, 200, '…')}”` : '这是我们这次对话的第一句。') },
      ];
    },
  };
}

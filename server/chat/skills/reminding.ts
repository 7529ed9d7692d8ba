import { today } from '../../schedules/schedules';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';
import { dayIn, wishesIn } from './plan-wishes';
import { clockAt, dayInWords } from './planning';

/** What says when, and that it is to be noted down. */
const AROUND =
  /\d{4}-\d\d-\d\d|(?:\d+|[一二两三四五六七八九十半]+)\s*(?:分钟|个?半?小时)|(?<=[点半])\s*[到至]\s*(?=[\d早中上下晚一二三四五六七八九十])|(?:\d{4}年)?\d{1,2}月\d{1,2}[日号]|(?:今|明|大后|后)[天晚早]|下?个?(?:周|星期)[一二三四五六日天]|(?:早上|上午|中午|下午|晚上|晚|早)?\s*[\d零一二两三四五六七八九十]+\s*(?:点半?|[:：]\d\d)|提醒我?|[叫喊]我|记得|记一?下|帮我|请|安排|加[到进]日历|写[到进]日历|一下|我要?|[，。！!,\s的]/g;
const AGREES = /^(?:好的?|行|嗯|可以)[，。！,\s]+/;
const AGAIN = /每|从.*[起始]|改|换|推迟|提前|计划|[周月]内/;
/** Where no hour is named. */
const EVENING = 19.5 * 60;
const LONGEST = 40;

const titleIn = (message: string) => message.replace(AGREES, '').replace(AROUND, '').slice(0, LONGEST);
/** Whatever names a day may also ask what there is then, or change a plan. */
const isOnce = (turn: Turn) =>
  wishOf(turn) === 'remind' &&
  dayIn(turn.message) !== undefined &&
  !AGAIN.test(turn.message) &&
  titleIn(turn.message) !== '';

/** One thing at one time, for the calendar: "明天下午3点提醒我背单词". */
export const reminding: Skill = {
  tool: 'plan_study',
  fits: isOnce,
  reply({ message }) {
    const { clock = EVENING, minutes } = wishesIn(message);
    const date = dayIn(message) ?? today();
    const [title, timeStart, timeEnd] = [titleIn(message), clockAt(clock), clockAt(clock + minutes)];
    const entry = { title, date, course_id: null, node_id: null, minutes, timeStart, timeEnd };
    return [
      {
        say: `${dayInWords(date)} ${timeStart}，${title}。按「加入日历」写进去。翎学不会响铃，当天打开日历就能看到。`,
      },
      {
        card: 'calendar',
        data: { eventTitle: title, dateLabel: dayInWords(date), timeStart, timeEnd, entries: [entry] },
      },
    ];
  },
};

import { clockOf } from '@/lib/calendar/times';
import { today, weekdayOf } from '../../schedules/schedules';

/** From Sunday on. */
export const WEEKDAYS = '日一二三四五六';
const A_DAY = 24 * 60;

/** "12月25日 周五" */
export function dayInWords(day: string) {
  const [, month, date] = day.split('-').map(Number);
  return `${month}月${date}日 周${WEEKDAYS[weekdayOf(day)]}`;
}

/** With its year, where that isn't this one. */
export const dateInWords = (day: string) =>
  `${day.slice(0, 4) === today().slice(0, 4) ? '' : `${Number(day.slice(0, 4))}年`}${dayInWords(day)}`;

/** As somebody would write it: "2027年1月5日" */
export const writtenDay = (day: string) => day.replace(/(.+)-(.+)-(.+)/, '$1年$2月$3日');

/** "15:30", from the minutes since the day began; what is later is in the night after. */
export const clockAt = (minute: number) => clockOf(minute % A_DAY);
export const minuteOf = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3));

/** Asks for the day of an exam, beside what is offered without it. */
export const WHICH_DAY = '是哪天？';

/** What is asked back. The next message is taken together with the one that led to it. */
export const QUESTIONS = {
  what: '要提醒你什么事，什么时候？比如“明天早上7点叫我起床”。',
  when: '什么时候提醒你？比如“明天早上7点”。',
  plan: '想学什么、多久学完、每天能学多少分钟？比如“两周学完马原，每天 40 分钟”。',
  free: '想排在哪几天、几点？',
  which: '说的是哪一个？告诉我它的日期或时间就行。',
  how: '改到什么时候？比如“改到明天下午4点”。',
  // Where the same would be asked twice
  again:
    '还是没有听明白，日历没有动。把事情和时间放在一句里说，比如“刷题改到明天下午4点”，或者打开「学习日历」，按住它来修改。',
  howPlan:
    '想怎么改？比如“换成法考”“每天 30 分钟”“改成 8 周”“周四改到晚上9点”“周末不学”或者“我早8点到晚6点上班”。',
};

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

/** "15:30", from the minutes since the day began; what is later is in the night after. */
export const clockAt = (minute: number) => clockOf(minute % A_DAY);
export const minuteOf = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3));

import { Cron } from 'croner';
import { refuse } from '../refusal';
import type { Channel } from './records';

const LENGTHS: Record<string, number> = { m: 60_000, h: 3600_000, d: 24 * 3600_000 };

type Schedule = Pick<Channel, 'schedule_kind' | 'schedule_expr' | 'schedule_tz'>;

function isTimeZone(timeZone: string) {
  try {
    return Boolean(new Intl.DateTimeFormat('zh', { timeZone }));
  } catch {
    return false;
  }
}

/** When a feed is next to be read after this moment: by a cron line, an interval such as "2h", or a time of day. */
export function nextAfter({ schedule_kind, schedule_expr, schedule_tz }: Schedule, moment: Date): Date {
  const wrong = () => refuse(422, '看不懂更新时间，请按提示填写');
  if (schedule_kind === 'every') {
    const [, count, unit = ''] = /^(\d{1,4})\s*([mhd])$/i.exec(schedule_expr) ?? [];
    const length = Number(count) * (LENGTHS[unit.toLowerCase()] ?? 0);
    return length ? new Date(moment.getTime() + length) : wrong();
  }
  if (!isTimeZone(schedule_tz)) refuse(422, `没有「${schedule_tz}」这个时区，可以写 Asia/Shanghai`);
  const [, hour, minute] = /^([01]?\d|2[0-3]):([0-5]\d)$/.exec(schedule_expr) ?? [];
  if (schedule_kind === 'at' && !hour) wrong();
  // A date or a year would be taken for a cron line too, after which nothing comes any more.
  if (schedule_kind === 'cron' && schedule_expr.includes(':')) wrong();
  try {
    const line = schedule_kind === 'at' ? `${minute} ${hour} * * *` : schedule_expr;
    const options = { timezone: schedule_tz, paused: true, mode: '5-or-6-parts' as const };
    return new Cron(line, options).nextRun(moment) ?? wrong();
  } catch {
    return wrong();
  }
}

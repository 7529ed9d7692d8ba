/** A time as the server sends it. What is missing or unreadable gives an invalid date, which callers test for. */
export function parseBackendTime(value: unknown): Date {
  if (typeof value === 'number') return new Date(value);
  if (typeof value !== 'string' || !value.trim()) return new Date(Number.NaN);
  const text = value.trim().replace(/^(\d{4}-\d\d-\d\d) /, '$1T');
  // The server speaks of UTC, also where it leaves the zone out.
  const hasZone = /(Z|[+-]\d\d:?\d\d)$/i.test(text);
  return new Date(text.includes('T') && !hasZone ? `${text}Z` : text);
}

const twoDigits = (part: number) => String(part).padStart(2, '0');

/** "2026-03-06 14:07", or nothing for a time that is missing or unreadable. */
export function fullTime(value: unknown) {
  const short = shortTime(value);
  return short && `${parseBackendTime(value).getFullYear()}-${short}`;
}

/** The day of it: "2026-03-06". */
export const calendarDay = (value: unknown) => fullTime(value).slice(0, 10);

/** "03-06 14:07", or nothing for a time that is missing or unreadable. */
export function shortTime(value: unknown) {
  const time = parseBackendTime(value);
  if (Number.isNaN(time.getTime())) return '';
  const [month, day, hour, minute] = [
    time.getMonth() + 1,
    time.getDate(),
    time.getHours(),
    time.getMinutes(),
  ].map(twoDigits);
  return `${month}-${day} ${hour}:${minute}`;
}

/** Whole minutes, however many, and the seconds left over, with two digits each. */
export const minutesAndSeconds = (seconds: number) =>
  [Math.floor(seconds / 60), Math.floor(seconds % 60)].map(twoDigits);

const dayOf = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000;

/** How many days ago by the calendar: 1 for any time yesterday. Infinite where there is no readable time. */
export function calendarDiffDays(time: unknown, now: Date) {
  const days = dayOf(now) - dayOf(parseBackendTime(time));
  return Number.isNaN(days) ? Number.POSITIVE_INFINITY : days;
}

export const monthDay = (date: Date) => `${date.getMonth() + 1}月${date.getDate()}日`;

type Wording = {
  /** Between the number and its unit. */
  gap?: '' | ' ';
  /** Up to how many days ago they are counted, in place of the date. */
  days?: number;
  /** The date after that. */
  far?: (date: Date) => string;
};

/** "3/5", for where there is little room. */
export const shortMonthDay = (date: Date) => `${date.getMonth() + 1}/${date.getDate()}`;

/** "刚刚", "5分钟前", "3小时前", then the date; nothing where there is no readable time. */
export function getRelativeTime(time: unknown, { gap = '', days = 0, far = monthDay }: Wording = {}) {
  const date = parseBackendTime(time);
  const minutes = Math.floor((Date.now() - date.getTime()) / 60_000);
  if (Number.isNaN(minutes)) return '';
  if (minutes < 1) return '刚刚';
  if (minutes < 60) return `${minutes}${gap}分钟前`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours}${gap}小时前`;
  const past = Math.floor(hours / 24);
  return past < days ? `${past}${gap}天前` : far(date);
}

/** The same for what is still read after years: then it counts months, and years. */
export function formatRelativeCn(time: unknown) {
  const days = Math.floor((Date.now() - parseBackendTime(time).getTime()) / 86_400_000);
  if (days >= 365) return `${Math.floor(days / 365)} 年前`;
  if (days >= 30) return `${Math.floor(days / 30)} 个月前`;
  return getRelativeTime(time, { gap: ' ', days: 30 });
}

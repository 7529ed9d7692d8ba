/** Days by the device's calendar. A day is named "2026-03-06", and names compare as the days do. */

const twoDigits = (part: number) => String(part).padStart(2, '0');

export const formatDateKeyLocal = (date: Date) =>
  `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;

/** The beginning of the day with that name, or null for any other text. */
export function parseIsoLocal(name: string | null | undefined) {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(name ?? '') ?? [];
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  // February 30 would be a day in March.
  return year && date.getDate() === Number(day) ? date : null;
}

/** The beginning of the day that lies so many days after, or before. */
export const daysAfter = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** Weeks begin on Mondays. */
export const getMondayLocal = (date: Date) => daysAfter(date, -((date.getDay() + 6) % 7));

/** From Monday on. */
export const WEEKDAYS = ['一', '二', '三', '四', '五', '六', '日'];

const EIGHT_HOURS = 8 * 3600_000;

/** The date and the time of day in China, where the learners are: "2026-03-06" and "14:07". */
export function inChina(time: string) {
  const [day = '', clock = ''] = new Date(Date.parse(time) + EIGHT_HOURS).toISOString().split('T');
  return { day, clock: clock.slice(0, 5) };
}

/** When the day of that time is over in China. */
export const endOfDay = (time: string) => new Date(`${inChina(time).day}T24:00:00+08:00`).toISOString();

/** The day as people say it; the year only when it is another. */
export function dayText(time: string) {
  const [year, month, day] = inChina(time).day.split('-').map(Number);
  const thisYear = Number(inChina(new Date().toISOString()).day.slice(0, 4));
  return `${year === thisYear ? '' : `${year}年`}${month}月${day}日`;
}

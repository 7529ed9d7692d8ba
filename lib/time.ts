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

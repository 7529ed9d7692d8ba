const DAY = 24 * 60;

/** How long an entry lasts of which nobody has told it. */
export const USUAL_MINUTES = 30;

/** The minute of the day, or null for what is no time. */
export function parseMinute(time: string | null | undefined) {
  const [, hour, minute] = /^\s*([01]\d|2[0-3]):([0-5]\d)/.exec(time ?? '') ?? [];
  return hour === undefined ? null : Number(hour) * 60 + Number(minute);
}

/** "08:30" */
export const clockOf = (minute: number) =>
  [Math.floor(minute / 60), minute % 60].map((part) => String(part).padStart(2, '0')).join(':');

/** An end before the start lies in the night after, or is a slip. */
function minutesBetween(start: number, end: number) {
  const minutes = end > start ? end - start : end + DAY - start;
  return end > start || minutes <= DAY / 2 ? minutes : undefined;
}

type Times = {
  start_time?: string | null;
  end_time?: string | null;
  /** As a number, or as somebody types it. */
  estimated_duration?: number | string | null;
};

/**
 * Start, end and length of an entry always agree. Of those that are told anew, the end tells the length; with a new start
 * or another length the end moves along.
 */
export function alsoChanged(before: Times, told: Times): { end_time?: string; estimated_duration?: number } {
  const [start = null, end = null] = (['start_time', 'end_time'] as const).map((name) =>
    parseMinute(told[name] === undefined ? before[name] : told[name]),
  );
  if (start === null || end === null) return {};
  const length = told.estimated_duration ?? before.estimated_duration;
  if (told.end_time !== undefined || length == null)
    return { estimated_duration: minutesBetween(start, end) };
  return Number(length) > 0 ? { end_time: clockOf(Math.round(start + Number(length)) % DAY) } : {};
}

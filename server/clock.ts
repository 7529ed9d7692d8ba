/** The time as everything is stamped with it. */
export const now = () => new Date().toISOString();

/** Of two such times. */
export const later = (one: string, other: string) => (other > one ? other : one);

/** In milliseconds. */
export const DAY = 24 * 3600_000;

export const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toISOString();

const MINUTE = 60_000;
/**
 * Reads times as a device tells them whose clock shows `shown` by now. It may be wrong by hours; what is less than a minute
 * is the way of a message. Nothing was done in the future.
 */
export function byClockOf(shown: number) {
  const now = Date.now();
  const wrong = Math.abs(shown - now) > MINUTE ? shown - now : 0;
  return (told = now + wrong) => new Date(Math.max(0, Math.min(told - wrong, now))).toISOString();
}

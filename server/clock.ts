/** The time as everything is stamped with it. */
export const now = () => new Date().toISOString();

/** In milliseconds. */
export const DAY = 24 * 3600_000;

export const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toISOString();

/** The time as everything is stamped with it. */
export const now = () => new Date().toISOString();

export const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 3600_000).toISOString();

/** The time as everything is stamped with it. */
export const now = () => new Date().toISOString();

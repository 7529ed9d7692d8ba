/** Whole percent, halves up; nothing out of nothing is 0. */
export const percent = (done: number, total: number) => (total > 0 ? Math.round((100 * done) / total) : 0);

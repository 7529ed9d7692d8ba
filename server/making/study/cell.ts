/** Stands between what a row is about, what it tells of that, and a remark. */
export const CELL = '\u001f';

/** The library's own accent. */
export const ACCENT = '#4f46e5';

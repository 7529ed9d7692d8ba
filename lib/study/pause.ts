/** In milliseconds. Whoever does nothing for longer has gone away. */
export const LONGEST_PAUSE = 5 * 60_000;

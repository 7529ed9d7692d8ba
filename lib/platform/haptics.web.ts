/**
 * Does nothing in a browser, so that callers needn't ask where they run.
 */
export const tick = () => {};

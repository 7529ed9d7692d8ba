/** Runs what can wait once there is nothing better to do. Safari doesn't tell when that is. */
export const whenIdle = (work: () => void) => {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(work, { timeout: 3000 });
  else setTimeout(work, 1000);
};

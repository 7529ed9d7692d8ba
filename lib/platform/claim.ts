/** Takes a name for this run of the app, until it is let go. On a phone nobody else runs. */
export const claim =
  async (_name: string): Promise<(() => void) | null> =>
  () => {};

/** What to tell the learner of a failure: its own words, where it has any. */
export const wordsOf = (error: unknown, otherwise: string) =>
  (error instanceof Error && error.message) || otherwise;

/** The phone and the browser give their errors a code, and the engine a type of its own. Their words are for developers. */
const isOurs = (error: unknown): error is Error =>
  error instanceof Error && !('code' in error) && !(error instanceof TypeError);

/** What to tell the learner of a failure: the words of the server or the app, where it has any. */
export const wordsOf = (error: unknown, otherwise: string) => (isOurs(error) && error.message) || otherwise;

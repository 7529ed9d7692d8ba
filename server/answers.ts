const MOST = 2000;
/** Files and long lists aren't kept: whatever makes something answers in a few words. */
const LONGEST = 10_000;

export type Answers = ReturnType<typeof rememberAnswers>;

/** What the last calls were answered: one that comes again, as its answer got lost, is told the same. */
export function rememberAnswers() {
  const answers = new Map<string, Promise<unknown>>();
  return {
    once<Answer>(name: string, work: () => Answer | Promise<Answer>): Promise<Answer> {
      const known = answers.get(name);
      if (known) return known as Promise<Answer>;
      const answer = (async () => work())();
      answers.set(name, answer);
      answer.then(
        (told) => (typeof told === 'string' && told.length <= LONGEST) || answers.delete(name),
        // What was refused may go well the next time.
        () => answers.delete(name),
      );
      const [oldest] = answers.keys();
      if (answers.size > MOST && oldest) answers.delete(oldest);
      return answer;
    },
    /** What a person has just deleted may be what an answer told of: the same call makes it anew. */
    forget(user_id: number) {
      for (const name of answers.keys()) if (name.startsWith(`${user_id} `)) answers.delete(name);
    },
  };
}

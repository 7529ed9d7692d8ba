const [BEGIN, END] = ['<think>', '</think>'];

/** An answer without what a reasoning model tells itself before it. */
export async function* withoutThoughts(answer: AsyncIterable<string>) {
  // What has come, as long as it may be a thought.
  let held: string | undefined = '';
  for await (const text of answer) {
    if (held === undefined) {
      yield text;
      continue;
    }
    held = (held + text).trimStart();
    if (held.startsWith(BEGIN)) {
      const end = held.indexOf(END);
      // Thoughts may be long: of what was read only the end may be part of the mark.
      held =
        end < 0
          ? BEGIN + held.slice(BEGIN.length).slice(-END.length)
          : held.slice(end + END.length).trimStart();
      if (end < 0) continue;
    }
    if (BEGIN.startsWith(held)) continue;
    yield held;
    held = undefined;
  }
}

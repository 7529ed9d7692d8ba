const [BEGIN, END] = ['<think>', '</think>'];

/** More of an answer, or what stands in place of all that has come: that was only thought. */
export type Bit = string | { instead: string };
export const withBit = (answer: string, bit: Bit) => (typeof bit === 'string' ? answer + bit : bit.instead);

/**
 * An answer without what a reasoning model tells itself before it. Some begin to think without saying so, which shows
 * only when they say that it has ended.
 */
export async function* withoutThoughts(answer: AsyncIterable<string>): AsyncGenerator<Bit> {
  let held = '';
  let [isThinking, isOver, hasSpoken, isAnew] = [false, false, false, false];
  for await (const text of answer) {
    held += text;
    const end = isOver ? -1 : held.indexOf(END);
    if (end >= 0) {
      held = held.slice(end + END.length);
      [isThinking, isOver, isAnew] = [false, true, hasSpoken];
    }
    if (!hasSpoken || isAnew) held = held.trimStart();
    isThinking ||= !isOver && !hasSpoken && held.startsWith(BEGIN);
    // Thoughts may be long: of what was read only the end may be part of the mark.
    if (isThinking) held = held.slice(-END.length);
    const mark = held.lastIndexOf('<');
    const isMark = !isOver && mark >= 0 && [BEGIN, END].some((one) => one.startsWith(held.slice(mark)));
    const said = isThinking ? '' : isMark ? held.slice(0, mark) : held;
    if (!said) continue;
    yield isAnew ? { instead: said } : said;
    held = held.slice(said.length);
    [hasSpoken, isAnew] = [true, false];
  }
  if (held && !isThinking) yield held;
}

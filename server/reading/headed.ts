/** A text that begins with lines of "name: value"; what it says comes after the first blank line. */
export function headed(text: string) {
  const [head = '', ...rest] = text.split('\n\n');
  return {
    fields: Object.fromEntries(head.split('\n').map((line) => line.split(/: (.*)/, 2))) as Record<
      string,
      string
    >,
    content: rest.join('\n\n').trim(),
  };
}

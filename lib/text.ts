/** The beginning of a text, in whole characters: half an emoji is refused wherever it is sent. */
export const firstCharacters = (text: string, most: number) => [...text].slice(0, most).join('');

/** The same, with a mark where something is missing. */
export function clip(text: string, most: number, tail = '...') {
  const beginning = firstCharacters(text, most);
  return beginning === text ? text : beginning + tail;
}

/** The beginning of a text, in whole characters: half an emoji is refused wherever it is sent. */
export const firstCharacters = (text: string, most: number) => [...text].slice(0, most).join('');

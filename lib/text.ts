/** The beginning of a text, in whole characters: half an emoji is refused wherever it is sent. */
export const firstCharacters = (text: string, most: number) =>
  [...text.slice(0, 2 * most)].slice(0, most).join('');

/** The same, with a mark where something is missing. */
export function clip(text: string, most: number, tail = '...') {
  const beginning = firstCharacters(text, most);
  return beginning === text ? text : beginning + tail;
}

/** A title that tells a thing from those beside it: "讲义（2）". */
export function toldApart(title: string, beside: { title: string }[]) {
  const taken = new Set(beside.map((other) => other.title));
  let free = title;
  for (let count = 2; taken.has(free); count++) free = `${title}（${count}）`;
  return free;
}

/** Whether a text holds every word that was looked for. */
export function holdsWords(text: string, wanted: string) {
  const low = text.toLowerCase();
  return wanted
    .toLowerCase()
    .split(/\s+/)
    .every((word) => low.includes(word));
}

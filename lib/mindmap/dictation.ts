/** Neither case, space nor punctuation has to be remembered. */
const spoken = (text: string) => text.toLowerCase().replace(/[\s！，。？；：（）【】!,.?;:()[\]{}"']/g, '');

/** From 0 to 1: how many letters of the longer text are right. */
export function mindmapDictationSimilarity(answer: string, reference: string) {
  const [one, other] = [spoken(answer), spoken(reference)];
  if (!one && !other) return 1;
  return 1 - distance(one, other) / Math.max(one.length, other.length);
}

/** What a node is called stands before it, where nobody sees it: "第二顺序：兄弟姐妹". */
const LABEL = /^[^：:]{1,12}[：:](?=.)/;
export const mindmapDictationMatch = (answer: string, reference: string, threshold = 0.8) =>
  [reference, reference.replace(LABEL, '')].some(
    (one) => mindmapDictationSimilarity(answer, one) >= threshold,
  );

/** How many letters have to be put in, taken out or replaced to make one text the other. */
function distance(one: string, other: string) {
  const row = Array.from({ length: other.length + 1 }, (_, place) => place);
  for (let i = 1; i <= one.length; i++) {
    let diagonal = i - 1;
    row[0] = i;
    for (let j = 1; j <= other.length; j++) {
      const above = row[j] ?? 0;
      const change = one[i - 1] === other[j - 1] ? 0 : 1;
      row[j] = Math.min(above + 1, (row[j - 1] ?? 0) + 1, diagonal + change);
      diagonal = above;
    }
  }
  return row[other.length] ?? 0;
}

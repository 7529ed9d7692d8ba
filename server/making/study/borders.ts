import { wordsOf } from './words';

/** What writers put between a name and what they say of it: "影响：…", "低血糖 → 出汗", "abandon 放弃", but not "3：1". */
const SIGN = /\s*(?:(?<!\d)[：:](?!\/\/)|——|[→⇒=＝≈≠])|\s+[-–—]\s+|(?<=\S)\s+(?=\S)/u;

/** A text of the same length in which nothing is found that stands in brackets or quotes. */
const masked = (text: string) =>
  text.replace(
    /（[^（）]*）|\([^()]*\)|《[^《》]*》|“[^“”]*”|"[^"]*"|「[^「」]*」/g,
    (part) => `“${'＿'.repeat(part.length - 2)}”`,
  );

/** No name is as long as this. */
const REACH = 80;

/** Where a line seems to part into a name and what is said of it: at a sign, or else at a verb or a number behind a noun. */
export function partedIn(text: string) {
  const mask = masked(text.slice(0, REACH));
  const sign = SIGN.exec(mask);
  if (sign?.index) return { by: sign[0].trim() || ' ', name: text.slice(0, sign.index) };
  let [at, before] = [0, ''];
  const words = wordsOf(text.slice(0, REACH));
  for (const [place, { word, tag }] of words.entries()) {
    const begins = /^\d/.test(word) || (/^(?:v(?!n)|[dp])/.test(tag) && place < words.length - 1);
    // "细胞呼吸的场所" says nothing of cells.
    if (begins && /^(?:[nljxst]|vn|eng)/.test(before) && mask[at] !== '＿' && words[place + 1]?.word !== '的')
      return { by: 'words', name: text.slice(0, at) };
    before = tag;
    at += word.length;
  }
}

/** "静脉补钾必须稀释后慢滴" above "5%葡萄糖也是等渗": the first is no heading, but says something as the other does. */
export function saysAlike(line: string, next = '') {
  const by = partedIn(line)?.by;
  return !!by && by === partedIn(next)?.by;
}

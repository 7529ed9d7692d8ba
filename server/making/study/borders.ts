import { type Word, wordsOf } from './words';

/** What writers put between a name and what they say of it, the surest first. */
const SIGNS: [by: string, sign: RegExp][] = [
  // "影响：…", but not "3：1"
  ['colon', /\s*(?<!\d)[：:](?!\/\/)/],
  // "abandon /əˈbændən/ v. 放弃"
  [
    'word',
    /(?<=^[^\p{Script=Han}/[]*[\p{L}.)-])\s+(?=\p{Script=Han}|[/[…]|(?:n|v[ti]?|adj?|adv|prep|conj|pron|num)\.)/u,
  ],
  ['sign', /\s*(?:——|⸺|…|[→⇒➡┃│≈≠]|[-=]+>)|\s+[-–—=＝~～]\s+|(?<=\p{Script=Han})[-～~](?=\p{Script=Han})/u],
  ['gap', /\t|\s{2,}|(?<=^【[^】]{1,20}】)/],
  [
    'date',
    /(?<=^[前公元]*\d{1,4}(?:[年世.．][\d年月日.．纪代末初]*)?)(?=\s*[\p{Script=Han}《“])(?!\s?[年月日个元人分秒倍条度米词世])/u,
  ],
  ['blank', /(?<=[\p{Script=Han}）)》”"]) (?=[^\s÷×+−/])|(?<=[^\s÷×+−/]) (?=[\p{Script=Han}《“"])/u],
  ['equals', /(?<![<>!=≤≥])[=＝](?!=)|—/],
];

/** A text of the same length in which nothing is found that stands in brackets or quotes. */
const masked = (text: string) =>
  text.replace(
    /（[^（）]*）|\([^()]*\)|《[^《》]*》|“[^“”]*”|"[^"]*"|「[^「」]*」/g,
    (part) => `“${'＿'.repeat(part.length - 2)}”`,
  );

/** No name is as long as this. */
const REACH = 80;

/** It says something of the word before: a verb, a number, or what leads to one. */
const begins = ({ word, tag }: Word) => /^\d/.test(word) || /^(?:v(?!n)|[dp])/.test(tag);

/** Where a stretch seems to part into a name and what is said of it: at a sign, or else where that begins behind a noun. */
export function partedIn(text: string) {
  const mask = masked(text).slice(0, REACH);
  for (const [by, sign] of SIGNS) {
    const at = mask.search(sign);
    if (at > 0) return { by, name: text.slice(0, at) };
  }
  let at = 0;
  let before: Word | undefined;
  const words = wordsOf(text.slice(0, REACH));
  for (const [place, one] of words.entries()) {
    if (
      /^(?:[nljxst]|vn|eng)/.test(before?.tag ?? '') &&
      mask[at] !== '＿' &&
      begins(one) &&
      // "细胞呼吸" says nothing of cells.
      (words[place + 1]?.word ?? (/^\d/.test(one.word) ? '' : '的')) !== '的'
    )
      return { by: /^\d/.test(one.word) ? 'number' : 'verb', name: text.slice(0, at) };
    before = one;
    at += one.word.length;
  }
}

/** "由双方", "每次" and the "中" of "中蜂" speak of nothing new. */
export const namesThing = (name: string) =>
  !/^(?:[pdrcmu]|f$|v(?!n))/.test(
    wordsOf(name)
      .map(({ tag }) => tag)
      .join(),
  );

/** "静脉补钾必须稀释后慢滴" above "5%葡萄糖也是等渗": the first is no heading, but says something as the other does. */
export function saysAlike(line: string, next = '') {
  const [by, other] = [line, next].map(
    (one) => partedIn(one)?.by.replace('gap', 'blank') ?? /[）)]$/.exec(one)?.[0],
  );
  return !!by && by === other;
}

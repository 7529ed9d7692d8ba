/** A stretch of a text within which nothing else begins. */
export type Piece = {
  text: string;
  /** Where its words begin in the whole text. */
  from: number;
  isFirst: boolean;
  /** Below an empty line. */
  isApart: boolean;
};

const WIDE = /[Ａ-Ｚａ-ｚ０-９［］]/g;
/** Nothing is told by more of the same, and patterns would take long over it. */
const RUN = /([^\n])\1{200,}/g;
/** "公 元 前 221 年", as scans have it: no two characters stand together. */
const unspaced = (line: string) =>
  /\p{Script=Han} \p{Script=Han}/u.test(line) && !/\p{Script=Han}{2}/u.test(line)
    ? line.replace(/(?<=\S) (?=\S)/g, '')
    : line;
/** Signs that say the same are written alike. */
export const alike = (text: string) =>
  text
    .replace(/\r/g, '')
    .replace(RUN, (run) => run.slice(0, 200))
    .replace(WIDE, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
    .replace(/[❶-❿]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0x2776 + 0x2460))
    .replaceAll('―', '—')
    .replace(/<\/?(?:details|summary)>/g, '')
    .replace(/^(\s*)[-*+] \[ \] /gm, '$1○ ')
    .replace(/^(\s*)[-*+] \[[xX]\] /gm, '$1√ ')
    .replace(/[✅✓✔☑]/g, '√')
    .replace(/[❌✗✘]/g, '×')
    .replace(/^.*$/gm, unspaced)
    .replace(/\\(?=[_.*()[\]#|~-])/g, '');

/** Where something else may begin within a line. */
const BORDER = new RegExp(
  [
    // Brackets, gaps and what is stressed
    String.raw`(?=[(（【[「『{)）】\]」』}])|(?<=[(（【[「『{)）】\]」』}])`,
    String.raw`(?<![_＿])(?=[_＿])|(?<=[_＿])(?![_＿])|(?<!\*)(?=\*\*)|(?<=\*\*)(?!\*)`,
    String.raw`(?=[\u2060√×→])|(?<=[\u2060√×→])`,
    // Sentences, names before a colon, and columns
    String.raw`(?<=[。；;？?！!]|\. |^.{1,20}[：:])`,
    String.raw`(?<=\s{2}|\t|\|)(?=\S)|(?<=\s)(?=[\p{Script=Han}(（【[])|(?<=[\p{Script=Han})）】\]]\s)(?=\S)`,
    // Letters and numbers that may count something
    String.raw`(?<![A-Za-z\d.])(?=[A-Za-zⅠ-Ⅹ][.．、:：)）\s\p{Script=Han}])|(?=[B-H][.．、][^A-Z])`,
    String.raw`(?<=\s|。|？)(?=[A-H][\d\p{Script=Han}])|(?<=^|\s)(?<!\d\s?[—–~～一至-]\s?)(?=\d{1,2}\s)|(?=[①-⑳])`,
    String.raw`(?<![\d.A-Za-z]|\d\s?[—–~～一至-]\s?)(?=\d{1,3}\s*(?:[.．、)）—–~～一至-]|[:：](?!\d)|[A-O√×对错]))`,
    '(?=(?:参考|正确)?答案|解析)',
  ].join('|'),
  'u',
);

export function piecesOf(text: string): Piece[] {
  const pieces: Piece[] = [];
  let isApart = false;
  let begin = 0;
  let isCode = false;
  for (const line of text.split('\n')) {
    let from = begin;
    let blank = '';
    let isFirst = true;
    begin += line.length + 1;
    // Code belongs to what it stands below.
    const isFence = line.startsWith('```');
    const above = pieces.at(-1);
    if ((isFence || isCode) && above) above.text += `\n${line}`;
    if (isFence) isCode = !isCode;
    if ((isFence || isCode) && above) continue;
    for (const part of line.split(BORDER)) {
      const last = pieces.at(-1);
      if (part.trim()) {
        const words = from + part.length - part.trimStart().length;
        pieces.push({ text: blank + part, from: words, isFirst, isApart: isFirst && isApart });
        [blank, isFirst] = ['', false];
      } else if (isFirst || !last) blank += part;
      else last.text += part;
      from += part.length;
    }
    isApart = isFirst;
  }
  return pieces;
}

import { HELD } from '../lines';

/** A stretch of a text within which nothing else begins. */
export type Piece = {
  text: string;
  /** Where its words begin in the whole text. */
  from: number;
  isFirst: boolean;
  /** Below an empty line. */
  isApart: boolean;
};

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
    '(?=(?:参考|正确)?答案|解析)|(?=故?选[A-H]+$)(?<!选[A-H].*)',
  ].join('|'),
  'u',
);

export function piecesOf(text: string): Piece[] {
  const pieces: Piece[] = [];
  let isApart = false;
  let begin = 0;
  for (const whole of text.split('\n')) {
    const [line = '', ...held] = whole.split(HELD);
    let from = begin;
    let blank = '';
    let isFirst = true;
    begin += whole.length + 1;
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
    const last = pieces.at(-1);
    if (last) last.text = [last.text, ...held].join('\n');
    isApart = isFirst;
  }
  return pieces;
}

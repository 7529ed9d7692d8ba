import { HELD } from '../lines';
import { IN_BRACKETS, JOINED } from '../marks';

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
    String.raw`(?<![_＿])(?=[_＿])|(?<=[_＿])(?![_＿])|(?<!\*)(?=\*\*[^\s*])|(?<=[^\s*]\*\*)(?!\*)`,
    '(?=[√×→])|(?<=[√×→])',
    // "用什么水——沸水", "25×4=100"
    String.raw`(?=——)|(?<=——)|(?<=\d\s*[=＝])(?=\s*[\d.]+\s*(?:$|\s{2}))`,
    // Sentences, names before a colon, and columns
    String.raw`(?<=[。；;？?！!]|\. |^.{1,20}[：:])`,
    String.raw`(?<=\s{2}|\t|\|\s?)(?=[^\s|])|(?<=\s)(?=[\p{Script=Han}(（【[“])|(?<=[\p{Script=Han})）】\]]\s)(?=\S)`,
    // Letters and numbers that may count something, as in "1.A.game"
    String.raw`(?<=^\s*\d{1,3}[.．、])(?=[A-H][.．、])|(?<![A-Za-z\d.*])(?=[A-Za-zⅠ-Ⅹ][.．、:：)）\s《“"「『\p{Script=Han}])|(?<!\*)(?=[B-H][.．、][^A-Z])`,
    String.raw`(?<=\s|。|？)(?=[A-H][\d①-⑳\p{Sc}\p{Script=Han}])|(?<=^|\s)(?<!\d\s?[—–~～一至-]\s?)(?=\d{1,2}\s)|(?=[①-⑳])`,
    String.raw`(?<![\d.A-Za-z*]|\d\s?[—–~～一至-]\s?)(?=\d{1,3}\s*(?:[.．、](?!\s*$)|[)）—–~～一至-]|[:：](?!\d)|[A-O√×对错]))`,
    '(?=(?:参考|正确)?答案|解析)|(?=故?选[A-H]+$)(?<!选[A-H].*)',
  ].join('|'),
  'u',
);

/** Within these nothing begins, whatever they look like. */
const WORDS = new RegExp(
  [
    // "$B^{-1}A^{-1}$", "P(A)", "Al(OH)3", "36×24", but not "1× 2√", "√2x"
    String.raw`\$[^$\n]{1,200}\$|(?<=[A-Za-z])\([^()\s\p{Script=Han}]+\)|(?<=[\d²³)])(\s?)×\1(?=[\d(])|√(?=[\da-z(])`,
    // "②→①→③", "B→A→C", "A．①是细胞核", "（A、C）", "答案：A、C"
    String.raw`[①-⑧](?:\s?(?:->|[→＞>、，,—-])?\s?[①-⑧])+|(?<![A-Za-z])[A-H](?:\s?(?:->|[→＞>—-])\s?[A-H])+(?![A-Za-z])`,
    String.raw`(?<=(?<![A-Za-z])[A-H][.．、:：]?\s?)[①-⑳]|${IN_BRACKETS}|(?<=答案\s?[:：】]?\s?)${JOINED}`,
  ].join('|'),
  'gu',
);
/** From the first option in a line on, what is in brackets is a word of it, as in "新疆（自治区）", unless it may tick or answer. */
const OPTIONS =
  /(?:^[\s>*√-]*|\s)[(（【[]?[Aa-h][.．、:：)）】\]].*|^[\s>*√-]*[(（【[]?[B-H][.．、:：)）】\]].*/u;
const REMARKS = /[(（](?!\s*(?:[A-O√×对错][\sA-O、,，]*)?[)）]|[^()（）]*(?:答案|正确))[^()（）]*[)）]/g;
const asWord = (text: string) => '字'.repeat(text.length);

export function piecesOf(text: string): Piece[] {
  const pieces: Piece[] = [];
  let isApart = false;
  let begin = 0;
  for (const whole of text.split('\n')) {
    const [line = '', ...held] = whole.split(HELD);
    let from = begin;
    let blank = '';
    let isFirst = true;
    const seen = line.replace(WORDS, asWord).replace(OPTIONS, (options) => options.replace(REMARKS, asWord));
    for (const { length } of seen.split(BORDER)) {
      const part = text.slice(from, from + length);
      const last = pieces.at(-1);
      // "### " belongs to what it marks.
      if (/[^\s#]/.test(part)) {
        const words = blank.trim()
          ? from - blank.trimStart().length
          : from + part.length - part.trimStart().length;
        pieces.push({ text: blank + part, from: words, isFirst, isApart: isFirst && isApart });
        [blank, isFirst] = ['', false];
      } else if (isFirst || !last) blank += part;
      else last.text += part;
      from += length;
    }
    const last = pieces.at(-1);
    if (last) last.text = [last.text, ...held].join('\n');
    begin += whole.length + 1;
    isApart = isFirst;
  }
  return pieces;
}

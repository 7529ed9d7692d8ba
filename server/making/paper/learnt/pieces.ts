import { JUDGED_BY } from '../answers';
import { HELD } from '../lines';
import { IN_BRACKETS } from '../marks';
import { SEQUENCE } from '../order';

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
    '(?=[√×→])|(?<=[√×→])',
    // "用什么水——沸水", "25×4=100"
    String.raw`(?=——)|(?<=——)|(?<=\d\s*[=＝])(?=\s*[\d.]+\s*(?:$|\s{2}))`,
    // Sentences, names before a colon, and columns
    String.raw`(?<=[。；;？?！!]|\. |^.{1,20}[：:])`,
    String.raw`(?<=\s{2}|\t|\|)(?=\S)|(?<=\s)(?=[\p{Script=Han}(（【[])|(?<=[\p{Script=Han})）】\]]\s)(?=\S)`,
    // Letters and numbers that may count something
    String.raw`(?<![A-Za-z\d.])(?=[A-Za-zⅠ-Ⅹ][.．、:：)）\s《“"「『\p{Script=Han}])|(?=[B-H][.．、][^A-Z])`,
    String.raw`(?<=\s|。|？)(?=[A-H][\d①-⑳\p{Sc}\p{Script=Han}])|(?<=^|\s)(?<!\d\s?[—–~～一至-]\s?)(?=\d{1,2}\s)|(?=[①-⑳])`,
    String.raw`(?<![\d.A-Za-z]|\d\s?[—–~～一至-]\s?)(?=\d{1,3}\s*(?:[.．、)）—–~～一至-]|[:：](?!\d)|[A-O√×对错]))`,
    '(?=(?:参考|正确)?答案|解析)|(?=故?选[A-H]+$)(?<!选[A-H].*)',
  ].join('|'),
  'u',
);

/** From the first option in a line on, but not from "（B）7、" */
const OPTIONS =
  /(?:^(?![(（【[][A-H][)）】\]]\s*\d{1,3}[\s.．、])[\s>*√•·▪+-]*(?:[○◯●□☐①]|[(（【[]?[A-Ha-h][.．、:：)）】\]]|[A-H](?:\s|(?=[①-⑧])))|(?<=\s)(?<![(（【[]\s+)[(（【[]?[Aa][.．、:：)）】\]]).*/u;
const BRACKETS = /[(（【[]((?:[^()（）【】[\]]|[(（【[][^()（）【】[\]]*[)）】\]])*)[)）】\]]/g;
const [TICKS, SIGNS] = [/^\s*[√×对错]\s*$|答案|正确/, /^(?:[A-O\s,，、]*|\d{1,2})$/];
/** "$B^{-1}A^{-1}$" */
const MATH = /\$[^$\n]{1,200}\$/g;
/** "3×10", "√2", "维生素C片" */
const WORDS =
  /(?<=[\d)])\s?×\s?(?=[\d(])|√(?=[\d(])|(?![选案是])\p{Script=Han}[A-O](?=\s|$|\p{Script=Han})/gu;
/** "P(A)", "Al(OH)3", "36×24", "A和C", and "（ C ）1．", which belongs to its number */
const FORMULA =
  /(?<=(?<![A-Za-z])[A-O])[和及与](?=[A-O](?![A-Za-z]))|^\s*[(（【[]\s*[A-O√×对错]+\s*[)）】\]]\s*(?=\d{1,3}[.．、](?!\d))|(?<=[A-Za-z])\([^()\s\p{Script=Han}]+\)|(?<=[\d²³])\s?×\s?(?=\d)/gu;
const SEQUENCES = new RegExp(SEQUENCE, 'g');
const TOGETHER = new RegExp(IN_BRACKETS, 'g');
const asWord = (text: string) => 'x'.repeat(text.length);
const asSign = (text: string) => 'A'.repeat(text.length);

/**
 * A line as it is parted: what is in brackets within an option, as in "Al(OH)3" and "新疆（自治区）", is a word of it, unless
 * it ticks this option, answers, or counts the next: "(B)" and "B)" do so as "B." does.
 */
function withoutBrackets(options: string) {
  const end = options.trimEnd().length;
  return (
    options
      .replace(/(?<=(?:^|\s)[A-Ha-h])[)）]/g, '.')
      .replace(WORDS, asWord)
      // "A．①是细胞核", "A①③"
      .replace(/(?<=[A-H][.．、:：]?\s?)[①-⑳]+/g, ({ length }) => '字'.repeat(length))
      .replace(BRACKETS, (both: string, within: string, from: number) => {
        const to = from + both.length;
        const isBehindWord = /[\p{L}\d]/u.test(options[from - 1] ?? '');
        const isWord = isBehindWord && (within.length > 1 || !options[to]?.trim());
        const isSign = SIGNS.test(within) && !isWord;
        if (TICKS.test(within) || (isSign && to === end)) return '_'.repeat(both.length);
        if (isSign) return /^[A-H]$/.test(within) ? `${within}. ` : both;
        // "A 【解析】"
        return /^[【[].*\p{Script=Han}/u.test(both) ? both : asWord(both);
      })
  );
}

/** "__绿__区", but neither "由____和____组成" nor "姓名：____" */
const FILLED = /(?<![_＿])([_＿]{2,})(?!\s*(?:[，。；、和与及]|$))[^_＿\n]{1,40}\1(?![_＿])/g;
const EMPTY = /(?=[_＿]{2})(?<![_＿]|[：:]\s*)/;
const asGap = (text: string) => '_'.repeat(text.length);

export function piecesOf(text: string): Piece[] {
  // Where each gap ends in another, its answer stands in it.
  const areFilled = !EMPTY.test(text.replace(FILLED, ''));
  const withGaps = (line: string) => (areFilled ? line.replace(FILLED, asGap) : line);
  const pieces: Piece[] = [];
  let isApart = false;
  let begin = 0;
  for (const whole of text.split('\n')) {
    const [line = '', ...held] = whole.split(HELD);
    const start = begin;
    let from = start;
    let blank = '';
    let isFirst = true;
    begin += whole.length + 1;
    for (const { length } of withGaps(line)
      .replace(MATH, asWord)
      .replace(TOGETHER, asSign)
      .replace(SEQUENCES, asWord)
      .replace(JUDGED_BY, asWord)
      .replace(FORMULA, asWord)
      .replace(OPTIONS, withoutBrackets)
      .split(BORDER)) {
      const part = whole.slice(from - start, from - start + length);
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
      from += part.length;
    }
    const last = pieces.at(-1);
    if (last) last.text = [last.text, ...held].join('\n');
    isApart = isFirst;
  }
  return pieces;
}

import { NUMERAL, numberIn, told } from './marks';

/** "B", "ac", "√", but not the grams of "22 g" */
export const SIGN =
  '(?:[A-H]+|(?<!\\d)[A-O]+(?!\\d)|[TF]+|[a-f]{1,5})(?![A-Za-z])|[√×](?!\\d)|[甲乙丙丁戊アイウエオ]|正确(?!答案)|错误|[对错]';
export const TOKEN = new RegExp(`(${SIGN})|${NUMERAL}`, 'gu');
/** Numbers and signs without a word between them */
const WORDLESS = new RegExp(
  String.raw`${SIGN}|${NUMERAL}|[题問][号題]番?号?|序号|参?考?答案|正[解答]|[第题问問Q答]|[-—–―~～至到=＝→\s|/,，、;；。.．:：・()（）【】[\]]`,
  'gu',
);
export const hasSign = (text: string) => new RegExp(SIGN, 'u').test(text);
export const isList = (text: string) => text !== '' && !text.replace(WORDLESS, '');

export type Entry = { number: number; text: string };

/** So many answers, as they stand, between the same signs, or letter by letter; none where it isn't clear which is whose. */
export function oneByOne(told: string[], count: number) {
  const whole = told.join(' ').trim();
  const apart = [/[;；]/, /\s*[/／]\s*/, /[,，、・]/, /\s+/].map((sign) => whole.split(sign).filter(Boolean));
  const letters = isList(whole) ? (whole.match(/正确|错误|\p{L}|[√×①-⑧]/gu) ?? []) : [];
  return [told, ...apart, letters].find(({ length }) => length === count) ?? [];
}

const areInTurn = (numbers: number[]) => numbers.every((number, at) => number === (numbers[0] ?? 0) + at);

/** "问1：2　问2：1", or "1 2 3" over "2 1 4": figures that name options, behind numbers in turn or below them. */
function figuresIn(all: number[]): Entry[] {
  const half = all.length / 2;
  const [odd, even] = [all.filter((_, at) => at % 2 === 0), all.filter((_, at) => at % 2)];
  const [numbers, answers] = areInTurn(odd) ? [odd, even] : [all.slice(0, half), all.slice(half)];
  return numbers.length === answers.length && areInTurn(numbers) && !areInTurn(all)
    ? numbers.map((number, at) => ({ number, text: `${answers[at]}` }))
    : [];
}

/** "1-5 BACDA", "1.B 2.C", "题号 1 2 3" over "答案 B C A": nothing where numbers and answers don't match. */
export function listedIn(text: string): Entry[] {
  const tokens = Array.from(text.matchAll(TOKEN), ({ 0: sign, 1: answer }) => ({ sign, isAnswer: !!answer }));
  const values = tokens.map(({ sign }) => numberIn(sign));
  const kinds = tokens.map(({ isAnswer }) => (isAnswer ? 'a' : 'n')).join('');
  if (!kinds.includes('a')) return figuresIn(values);
  return Array.from(kinds.matchAll(/(n+)(a+)/g)).flatMap(({ 1: numbers = '', 2: answers = '', index }) => {
    const from = index + numbers.length;
    const [first = 0, last = 0] = [values[index], values[from - 1]];
    const signs = tokens.slice(from, from + answers.length).map(({ sign }) => sign);
    if (first === last) return { number: first, text: signs.join('') };
    return oneByOne(signs, last - first + 1).map((answer, at) => ({ number: first + at, text: answer }));
  });
}

/** "1-5 BACDA", "1 对　2 错　3 对", "问1：2　问2：1　问3：4": nothing but numbers in turn, each with an answer */
export function isKey(line: string) {
  const words = told(line);
  // "A. 5　B. 6　C. 7" and "1 二　2 三　3 四" are options.
  const isCounted =
    isList(words) && !/^\P{L}*[A-O]/iu.test(words) && (hasSign(words) || /[题題问問]/.test(words));
  const numbers = isCounted ? listedIn(words).map(({ number }) => number) : [];
  return numbers.length > 2 && areInTurn(numbers);
}

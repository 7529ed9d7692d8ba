import { NUMERAL, numberIn } from '../paper/marks';

/** A number that counts nothing stands behind "第", or before what only names a kind. */
const NUMBER = '(?:\\d+|[一二三四五六七八九十百千零]+)';
const SIGN = new RegExp(
  `(?<=第)${NUMBER}|${NUMBER}(?=[类型级条款章期度等号])|[甲乙丙丁戊己庚辛]|(?<![a-z\\d])(?:[ivx]{1,4}|[a-z]{1,2}\\d{0,3})(?![a-z\\d])`,
  'g',
);
const IS_NUMERAL = new RegExp(`^${NUMERAL}$`);
const ROMAN = ['', 'i', 'ii', 'iii', 'iv', 'v', 'vi', 'vii', 'viii', 'ix', 'x', 'xi', 'xii'];
/** "Ⅱ型" is "二型", too. */
const valueIn = (sign: string) =>
  IS_NUMERAL.test(sign) ? numberIn(sign) : ROMAN.includes(sign) ? ROMAN.indexOf(sign) : sign;

/** The short signs that tell apart what is called alike, by what stands beside them: "B" and "F" by "类". */
export type Signs = Map<string, Set<string | number>>;

export function signsIn(letters: string): Signs {
  const signs: Signs = new Map();
  const text = letters.normalize('NFKC').toLowerCase();
  for (const { 0: sign, index } of text.matchAll(SIGN)) {
    const [before, after] = [text[index - 1], text[index + sign.length]];
    for (const beside of [before && before !== '第' && `${before}…`, after && `…${after}`])
      if (beside) signs.set(beside, (signs.get(beside) ?? new Set()).add(valueIn(sign)));
  }
  return signs;
}

/** "…也是报考六级的门槛" isn't about that: a name has its sign at the front. */
const FRONT = 8;
/** Whether a name is that of what is asked for, or of another in its row: "C类火灾" is no "F类火灾". */
export function isTheOne(name: string, asked: Signs) {
  const signs = asked.size ? signsIn(name.slice(0, FRONT)) : asked;
  const alike = [...asked].flatMap(([beside, meant]) => {
    const named = signs.get(beside);
    return named ? [[...named].some((sign) => meant.has(sign))] : [];
  });
  return alike.length ? alike.every(Boolean) : undefined;
}

const BOUNDS = /(\d+(?:\.\d+)?)[^\d，。；]?[-~～—–](\d+(?:\.\d+)?)/g;
/** Whether one of these values is within the bounds that a text tells: "38.5" in "中等热 38.1~39.0". */
export const isWithin = (values: number[], text: string) =>
  Array.from(text.matchAll(BOUNDS), ([, from, to]) => [Number(from), Number(to)]).some(([from = 0, to = 0]) =>
    values.some((value) => value >= from && value <= to),
  );

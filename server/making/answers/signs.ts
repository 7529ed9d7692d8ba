import { NUMERAL, numberIn } from '../paper/marks';
import { wordsOf } from '../study/words';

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

/** So much of a name tells it from others, and so much may stand before it. */
const [SHORTEST, LONGEST] = [3, 4];
/** "当月增加的固定资产" are 固定资产. */
const isOfName = (before: string) =>
  wordsOf(before).every(({ word, tag }) => word.length < 2 || !/^[vtdpra]/.test(tag));
/**
 * Which of several things are surely others than is asked for: "左氨氯地平" is none for whoever asks of "氨氯地平", nor the
 * other way round, where both are told of.
 */
export function othersThan(asked: string, names: string[]) {
  const begun = new Set(names.map((name) => name.slice(0, SHORTEST)));
  const before = Array.from({ length: LONGEST }, (_, place) => place + 1);
  return names.map((name) => {
    const at = asked.indexOf(name.slice(0, SHORTEST));
    if (name.length < SHORTEST || !at) return false;
    // It stands in a longer name that is asked for, or another that is asked for stands in its own.
    if (at > 0)
      return before.some((more) => {
        const longer = asked.slice(Math.max(0, at - more), at + SHORTEST);
        return (
          isOfName(longer.slice(0, -SHORTEST)) &&
          begun.has(longer.slice(0, SHORTEST)) &&
          names.some((one) => one.startsWith(longer))
        );
      });
    return before.some((more) => {
      const own = name.slice(more, more + SHORTEST);
      return (
        own.length === SHORTEST && begun.has(own) && asked.includes(own) && isOfName(name.slice(0, more))
      );
    });
  });
}

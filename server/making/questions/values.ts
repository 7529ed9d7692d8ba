import { numberAs } from '../../reading/number-as';
import { numberIn } from '../paper/marks';

/** "三" in "三年", and not in "第三年" */
export const NUMERAL = /(?<![第《])[一二两三四五六七八九十百千]+(?=个?[月年日天周岁倍元米公])/u;

/** "5m及以上", "不少于3个"; "3%以内", "最长24个月" */
const [FROM, TO] = [
  /以上|至少|最[少低短小早]|不[少低小短早]于|(?<!不)(?:超过|满|[大高多长晚]于)|[≥＞>]/,
  /以[下内]|之内|\d\D{0,3}内|至多|最[多高长大晚迟]|不(?:超过|满|[大高多长晚]于)|(?<!不)[小低少短早]于|[≤＜<]/,
];
/** From where to where a value holds. */
function reachOf(written: string) {
  const value = written.replace(NUMERAL, (numeral) => String(numberIn(numeral)));
  const numbers = (value.match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
  const [isFrom, isTo] = [FROM.test(value), TO.test(value)];
  return {
    isLimit: numbers.length > 0 && isFrom !== isTo,
    least: isTo && !isFrom ? -Infinity : Math.min(...numbers),
    most: isFrom && !isTo ? Infinity : Math.max(...numbers),
  };
}
/** What holds from 5 m on holds from 6 m on, too: only one of them is asked for, but neither is a wrong statement. */
export function mayBothHold(one: string, other: string) {
  const [own, another] = [reachOf(one), reachOf(other)];
  const areApart = own.most <= another.least || another.most <= own.least;
  return (own.isLimit || another.isLimit) && !areApart;
}

const NUMBER = /\d+(?:\.\d+)?/g;
/** "3" in "不少于3个", "110-160" in "110-160次/分" and "28周不满37" in "满28周不满37周", but no part of a formula. */
export const AMOUNT =
  /(?<![A-Za-z\d.²√/+×^(=:]|(?:^|\D)[—–-])\d+(?:\.\d+)?(?:(?:\s?[-~～—–到至、]\s?\d+(?:\.\d+)?)+|(\p{Script=Han})[^\d\s]{0,5}\d+(?=\s?\1))?(?!\.?\d|\s?[-+*/^)=²³°×:,·]|[a-z]+[+^(=²³\d])/iu;
/** Longer values say more than their number. */
export const LONGEST_AMOUNT = 14;
/** No more than so many of these there are: "10月", "19世纪". */
const HIGHEST: Record<string, number> = { '%': 100, 时: 24, 岁: 100, 月: 12, 世: 21 };

/** Other numbers with the same words around them: "不少于4个", and "160-210次/分", which moves as a whole. */
export function valuesLike(value: string) {
  const [amount = ''] = AMOUNT.exec(value) ?? [];
  const [unit = ''] = value.slice(value.indexOf(amount) + amount.length).trim();
  const [one = 0, other = one, last = other] = (amount.match(NUMBER) ?? []).map(Number);
  // Nothing comes closest to 2, or is divided by 3.
  const isLimit = last < 2 && !(one && /[\p{L}%℃]/u.test(unit));
  if (!amount || isLimit || value.length > LONGEST_AMOUNT) return [];
  const isDate = unit ? unit === '年' && one > 100 : /^[12]\d{3}(?!\d)/.test(amount);
  const highest = isDate ? new Date().getFullYear() : (HIGHEST[unit] ?? Infinity);
  const step = other > one ? other - one : isDate ? 3 : stepFor(one);
  return [1, -1, 2, -2, 3].flatMap((steps) => {
    const moved = (number: string) =>
      (Number(number) + steps * step).toFixed(number.split('.')[1]?.length ?? 0);
    const isPossible = one + steps * step > 0 && last + steps * step <= highest;
    return isPossible ? value.replace(amount, amount.replace(NUMBER, moved)) : [];
  });
}

/** The same of what a rule says, with its number in words: "应当自知道之日起九十日内行使撤销权". */
export function valuesInRule(rule: string) {
  const [before = '', after = '', ...others] = rule.split(NUMERAL);
  const numeral = rule.slice(before.length, rule.length - after.length);
  // What isn't bound by two years isn't bound by three, either.
  if (!after || others.length || before.includes('不受')) return valuesLike(rule);
  return valuesLike(numberIn(numeral) + after.slice(0, 2)).flatMap((value) => {
    const number = Number.parseInt(value, 10);
    return number < 100 ? before + numberAs(number, 'chinese') + after : [];
  });
}

/** 1, 2, 5, 10, 20, 50 and so on, about a fifth. */
function stepFor(value: number) {
  const power = 10 ** Math.floor(Math.log10(value / 5));
  const [step = 1] = [5, 2, 1].filter((one) => one * power <= value / 5);
  return Math.max(1, step * power);
}

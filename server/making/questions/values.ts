/** "三" in "三年", and neither in "第三年" nor in "三公九卿" */
export const NUMERAL =
  /(?<![第《])[一二两三四五六七八九十百千]+(?=个?(?:[月年日天周岁倍元米](?![的论化])|公[里尺斤顷分升]))/u;

/** "5m及以上", "不超过3%": what holds from 5 m on holds from 6 m on, too, so that no other limit is surely wrong. */
export const isLimit = (value: string) =>
  /\d/.test(value) &&
  /以[上下内]|之内|至少|至多|最[多少高低长短大小]|不[少低小短早大多高长晚]于|超过|[≥≤＞＜<>]/.test(value);

const NUMBER = /\d+(?:\.\d+)?/g;
/** "3" in "不少于3个", "110-160" in "110-160次/分" and "28周不满37" in "满28周不满37周", but no part of a formula. */
export const AMOUNT =
  /(?<![A-Za-z\d.²√/+×^(=:]|(?:^|\D)[—–-])\d+(?:\.\d+)?(?:(?:\s?[-~～—–到至、]\s?\d+(?:\.\d+)?)+|(\p{Script=Han})[^\d\s]{0,5}\d+(?=\s?\1))?(?!\.?\d|\s?[-+*/^)=²³°×:,·～~]|(?!cmH)[a-z]+[+^(=²³\d])/iu;
/** Longer values say more than their number. */
export const LONGEST_AMOUNT = 14;
/** No more than so many of these there are: "10月", "19世纪". */
const HIGHEST: Record<string, number> = { '%': 100, 时: 24, 岁: 100, 月: 12, 世: 21, c: 21 };
/** "1492美洲", "前221" and "780", but neither "1500㎡" nor "2100万银元" */
const YEAR =
  /^(?:公元)?前?(?:\d{3}|[12]\d{3})(?!\s?[\d.a-zA-Z%℃°\u3371-\u33df万亿千百元两米公里克斤吨升个人名次只件字天日月岁倍分秒小])/;
export const couldBeYear = (value: string) => YEAR.test(value);

/** Other numbers with the same words around them: "不少于4个", and "160-210次/分", which moves as a whole. */
export function valuesLike(value: string) {
  const [amount = ''] = AMOUNT.exec(value) ?? [];
  // "19c" is a century, and "50cm" none.
  const [unit = ''] = /^(?:[a-z]+|.)/i.exec(value.slice(value.indexOf(amount) + amount.length).trim()) ?? [];
  const [one = 0, other = one, last = other] = (amount.match(NUMBER) ?? []).map(Number);
  // Nothing comes closest to 2, or is divided by 3.
  const isLimit = last < 2 && !(one && /[\p{L}%℃]/u.test(unit));
  if (!amount || isLimit || value.length > LONGEST_AMOUNT) return [];
  const year = new Date().getFullYear();
  // "1916 个人", of which nobody can tell whether it counts them
  const isUneven = one > 1000 && one <= year && one % 10 > 0;
  const isDate = unit === '年' ? one > 100 : isUneven || couldBeYear(value.slice(value.indexOf(amount)));
  const highest = isDate ? year : (HIGHEST[unit] ?? Infinity);
  // "1000" may be an amount as well.
  const step = other > one ? other - one : isDate && (unit === '年' || one % 500) ? 3 : stepFor(one);
  return [1, -1, 2, -2, 3].flatMap((steps) => {
    const moved = (number: string) =>
      (Number(number) + steps * step).toFixed(number.split('.')[1]?.length ?? 0);
    const isPossible = one + steps * step > 0 && last + steps * step <= highest;
    return isPossible ? value.replace(amount, amount.replace(NUMBER, moved)) : [];
  });
}

/** 1, 2, 5, 10, 20, 50 and so on, about a fifth. */
function stepFor(value: number) {
  const power = 10 ** Math.floor(Math.log10(value / 5));
  const [step = 1] = [5, 2, 1].filter((one) => one * power <= value / 5);
  return Math.max(1, step * power);
}

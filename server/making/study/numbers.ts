const DIGITS = '零一二三四五六七八九';
const WRITTEN = /^[一二三四五六七八九十百千]+/;
const UNITS =
  '年|个?世纪|个月|月|日|天|小时|分钟|秒|周岁|岁|%|‰|℃|倍|元|万元|亿元|千米|公里|米|厘米|毫米|平方千米|平方米|千克|公斤|克|吨|升|毫升|字节|位|牛|伏|安|瓦|焦|赫兹|欧姆?';
const SYMBOLS =
  '(?:[kcmμn]?m|[mk]?g|m?s|min|h|k?N|k?J|k?W|[mk]?V|m?A|k?Ω|[kM]?Hz|k?Pa|K|°C|mol|m?L|eV)(?:/[a-z]+[²³]?)?(?![a-z])';
/** "1972年", "95%", "9.8 m/s²", "三年", "十八周岁"; no part of a range, a formula or a longer date. */
const NUMBER = new RegExp(
  `(?<![\\d.\\-–—～~×/第=＝^+(（一二三四五六七八九十百千几数月])(?!\\d{4}s)(?:公元前)?(?:\\d+年\\d+月(?:\\d+日)?|\\d+(?:,\\d{3})*(?:\\.\\d+)?\\s?(?:${UNITS}|${SYMBOLS})|(?<=\\b(?:[Ii]n|[Ss]ince|[Ff]rom|[Bb]y) )\\d{4}\\b|[一二三四五六七八九十百千]+(?:年|个月|日|天|小时|分钟|周岁|岁|倍))(?![\\d\\-–—～~×/^²³]|[月日]|[a-zA-Z]|[级代多来])`,
  'g',
);

/** Whoever is under twelve is under fourteen as well: more than one number would be right. */
const BOUND_BEFORE =
  /(?:[不未已]满|超过|多于|少于|[高低大小]于|至少|最多|不足|不[超低高少多][过于]|年\s?的?\s?)$/;
const BOUND_AFTER = /^(?:以[上下]|左右|之[前后间]|\s?的?\s?\d+\s?月)/;

/** The first number of a sentence that can be only this one. */
export function numberIn(sentence: string) {
  for (const { 0: text, index: at } of sentence.matchAll(NUMBER))
    if (
      !BOUND_BEFORE.test(sentence.slice(0, at)) &&
      !BOUND_AFTER.test(sentence.slice(at + text.length)) &&
      sentence.split(text).length === 2
    )
      return { text, at };
}

/** What may follow a number of this unit; a month has no day 40. */
const HIGHEST: Record<string, number> = { 世纪: 21, 月: 12, 日: 30, '%': 100, 小时: 24, 周岁: 100, 岁: 100 };

/** Other numbers that could stand in the place of one, with its unit and its exactness. */
export function numbersLike(number: string) {
  const [, era = '', digits = '', unit = ''] =
    /^(公元前)?([\d.,]+|[一二三四五六七八九十百千]+)(.*)$/.exec(number) ?? [];
  const isWritten = WRITTEN.test(digits);
  const value = isWritten ? amountOf(digits) : Number(digits.replaceAll(',', ''));
  const decimals = /\.(\d+)$/.exec(digits)?.[1]?.length ?? 0;
  const isDate = /^\s*(?:年|$)/.test(unit) && value > 100;
  const highest = isDate ? new Date().getFullYear() : (!isWritten && HIGHEST[unit.trim()]) || Infinity;
  // "12,104 km"
  const grouped = (text: string) =>
    digits.includes(',') ? text.replace(/\B(?=(?:\d{3})+(?!\d))/g, ',') : text;
  return stepsAround(value, decimals, isDate ? 7 : 0)
    .filter((other) => other > 0 && other !== value && (other <= highest || value > highest))
    .map((other) => `${era}${isWritten ? written(other) : grouped(other.toFixed(decimals))}${unit}`);
}

function stepsAround(value: number, decimals: number, given: number) {
  const step = given || Math.max(10 ** -decimals, roundStep(value / (decimals ? 50 : 5)));
  return [1, -1, 2, -2, 3, -3, 4, 5].map((steps) => +(value + steps * step).toFixed(decimals));
}

/** 1, 2, 5, 10, 20, 50 and so on. */
function roundStep(value: number) {
  const power = 10 ** Math.floor(Math.log10(value));
  const [step = 1] = [5, 2, 1].filter((one) => one * power <= value);
  return step * power;
}

function amountOf(digits: string) {
  let value = 0;
  let digit = 0;
  for (const letter of digits) {
    const unit = { 十: 10, 百: 100, 千: 1000 }[letter];
    if (unit) value += (digit || 1) * unit;
    digit = unit ? 0 : DIGITS.indexOf(letter);
  }
  return value + digit;
}

function written(value: number): string {
  for (const [unit, name] of [
    [1000, '千'],
    [100, '百'],
    [10, '十'],
  ] as const) {
    if (value < unit) continue;
    const rest = value % unit;
    const tail = rest && (rest < unit / 10 ? `零${written(rest)}` : written(rest).replace(/^十/, '一十'));
    return `${unit === 10 && value < 20 ? '' : DIGITS[Math.floor(value / unit)]}${name}${tail || ''}`;
  }
  return DIGITS[value] ?? '';
}

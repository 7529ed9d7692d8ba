const DIGITS = '零一二三四五六七八九';
const AMOUNT = '\\d+|[一二三四五六七八九十百]+';

/** "1972年，…": nothing else tells a year so surely. */
export const DATE = /^((?:公元前)?\s?\d{1,4}\s?年(?:\s?\d+\s?月)?(?:\s?\d+\s?日)?)，/;
/** What may follow a number of this unit; a month has no day 40. */
const HIGHEST: Record<string, number> = { '%': 100, 小时: 24, 周岁: 100, 岁: 100 };

/** Other numbers that could stand in the place of one, with its unit. */
export function numbersLike(number: string) {
  const [, era = '', digits = '', unit = ''] =
    new RegExp(`^(公元前)?\\s?(${AMOUNT})(.*)$`).exec(number) ?? [];
  const isWritten = DIGITS.includes(digits[0] ?? '') || digits.startsWith('十');
  const value = isWritten ? amountOf(digits) : Number(digits);
  const isDate = /^\s*年/.test(unit) && value > 100;
  const highest = isDate ? new Date().getFullYear() : (HIGHEST[unit.trim()] ?? (isWritten ? 999 : Infinity));
  return [1, -1, 2, -2, 3]
    .map((steps) => value + steps * (isDate ? 3 : stepFor(value)))
    .filter((other) => other > 0 && other !== value && other <= highest)
    .map((other) => `${era}${isWritten ? written(other) : other}${unit}`);
}

/** 1, 2, 5, 10, 20, 50 and so on, about a fifth. */
function stepFor(value: number) {
  const power = 10 ** Math.floor(Math.log10(value / 5));
  const [step = 1] = [5, 2, 1].filter((one) => one * power <= value / 5);
  return Math.max(1, step * power);
}

/** Up to 999, as laws write them. */
function amountOf(digits: string) {
  let value = 0;
  let digit = 0;
  for (const letter of digits) {
    const unit = { 十: 10, 百: 100 }[letter];
    if (unit) value += (digit || 1) * unit;
    digit = unit ? 0 : DIGITS.indexOf(letter);
  }
  return value + digit;
}

function written(value: number): string {
  if (value < 10) return DIGITS[value] ?? '';
  const [unit, name] = value < 100 ? [10, '十'] : [100, '百'];
  const rest = value % unit;
  const tail = rest && (rest < unit / 10 ? `零${written(rest)}` : written(rest).replace(/^十/, '一十'));
  return `${value < 20 ? '' : DIGITS[Math.floor(value / unit)]}${name}${tail || ''}`;
}

/** "1972年，…": nothing else tells a year so surely. */
export const DATE = /^((?:公元前)?\s?\d{1,4}\s?年(?:\s?\d+\s?月)?(?:\s?\d+\s?日)?)，/;
/** What may follow a number of this unit; a month has no day 40. */
const HIGHEST: Record<string, number> = { '%': 100, 小时: 24, 周岁: 100, 岁: 100 };

/** Other numbers that could stand in the place of one, with its unit. */
export function numbersLike(number: string) {
  const [, digits = '', unit = ''] = /^([\d.]+)(.*)$/.exec(number) ?? [];
  const value = Number(digits);
  const isDate = /^\s*年/.test(unit) && value > 100;
  const highest = isDate ? new Date().getFullYear() : (HIGHEST[unit.trim()] ?? Infinity);
  return [1, -1, 2, -2, 3]
    .map((steps) => value + steps * (isDate ? 3 : stepFor(value)))
    .filter((other) => other > 0 && other <= highest)
    .map((other) => `${Number(other.toFixed(2))}${unit}`);
}

/** 1, 2, 5, 10, 20, 50 and so on, about a fifth. */
function stepFor(value: number) {
  const power = 10 ** Math.floor(Math.log10(value / 5));
  const [step = 1] = [5, 2, 1].filter((one) => one * power <= value / 5);
  return Math.max(1, step * power);
}

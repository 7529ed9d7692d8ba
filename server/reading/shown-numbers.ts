import { format, getFormatFromId, isDateFormat, isValidFormat } from 'numfmt';

/** A number as its cell shows it. */
export type Shown = (number: number) => string;

/** What a Chinese workbook means by the numbers that it doesn't spell out, where others mean something else. */
const CHINESE: [string, number[]][] = [
  ['yyyy"年"m"月"', [27, 36, 50, 52, 57]],
  ['m"月"d"日"', [28, 29, 51, 53, 54, 58]],
  ['m-d-yy', [30]],
  ['yyyy"年"m"月"d"日"', [31]],
  ['h"时"mm"分"', [32]],
  ['h"时"mm"分"ss"秒"', [33]],
  ['上午/下午h"时"mm"分"', [34, 55]],
  ['上午/下午h"时"mm"分"ss"秒"', [35, 56]],
];
const LONGEST_FORMAT = 255;
/** Some programs count days from the beginning of 1904. */
const DAYS_TO_1904 = 1462;

export const plain: Shown = (number) => String(Number(number.toPrecision(15)));

/** By the number of a format, and how the workbook spells it out, if it does. */
export function shownAs(id: number, written?: string, isFrom1904 = false): Shown {
  const usual = CHINESE.find(([, ids]) => ids.includes(id))?.[0] ?? getFormatFromId(id, 'zh-CN') ?? '';
  const spelt = (written || usual).slice(0, LONGEST_FORMAT);
  const pattern = spelt.replaceAll('上午/下午', 'AM/PM');
  // "AM/PM" and "mmm" are English in a Chinese workbook, too.
  const look = { locale: /上午|aaa/.test(spelt) ? 'zh-CN' : 'en', throws: false };
  if (/^(general)?$/i.test(pattern) || !isValidFormat(pattern)) return plain;
  const later = isFrom1904 && isDateFormat(pattern) ? DAYS_TO_1904 : 0;
  // What a cell hides is still there.
  return (number) => format(pattern, number + later, look).trim() || plain(number);
}

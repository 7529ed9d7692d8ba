/** A number as its cell shows it. */
export type Shown = (number: number) => string;

/** Those that no workbook spells out. */
const USUAL_FORMATS: Record<number, string> = {
  1: '0',
  2: '0.00',
  3: '#,##0',
  4: '#,##0.00',
  9: '0%',
  10: '0.00%',
};
const isUsualDate = (id: number) =>
  (id > 13 && id < 23) || (id > 26 && id < 37) || (id > 44 && id < 48) || (id > 49 && id < 59);
const LONGEST_FORMAT = 255;

export const plain: Shown = (number) => String(Number(number.toPrecision(15)));

/** By the number of a format, and how the workbook spells it out, if it does. */
export function shownAs(id: number, written = USUAL_FORMATS[id]): Shown {
  if (written) return shownBy(written.slice(0, LONGEST_FORMAT));
  return isUsualDate(id) ? dateOf : plain;
}

/** "0.00%" makes 15.00% of 0.15, and "0"元"" makes 5元 of 5; what is written in odder ways shows plain. */
function shownBy(format: string): Shown {
  if (/[ymdhs]/i.test(format.replace(/"[^"]*"|\[[^\]]*\]/g, ''))) return dateOf;
  const [, before = '', whole, decimals = '', percent = '', after = ''] =
    /^((?:"[^"]*"|[¥$€£ ])*)([#0,]*0)(?:\.([#0]+))?(%?)((?:"[^"]*"| )*)(?:;|$)/.exec(format) ?? [];
  if (!whole) return plain;
  const digits = (text: string) => Math.min(text.replace(/[#,]/g, '').length, 20);
  const { format: written } = new Intl.NumberFormat('en-US', {
    useGrouping: whole.includes(','),
    minimumIntegerDigits: digits(whole),
    minimumFractionDigits: digits(decimals),
    maximumFractionDigits: Math.min(decimals.length, 20),
  });
  const unquoted = (text: string) => text.replaceAll('"', '');
  return (number) => {
    const exact = Number((percent ? number * 100 : number).toPrecision(15));
    return `${unquoted(before)}${written(exact)}${percent}${unquoted(after)}`.trim();
  };
}

/** Days are counted from the end of 1899, and hours are parts of them. */
function dateOf(days: number) {
  const date = new Date(Math.round((days - 25_569) * 24 * 3600) * 1000);
  if (Number.isNaN(date.getTime())) return String(days);
  const [day = '', time = ''] = date.toISOString().split('T');
  const clock = time.slice(0, 5);
  return days < 1 ? clock : clock === '00:00' ? day : `${day} ${clock}`;
}

/**
 * Turns a count into the sign that a list format asks for. The formats are tried from top to
 * bottom, and a count that none of them can show comes out in plain digits.
 */
const DIGITS = '零一二三四五六七八九';
const ROMAN: [number, string][] = [
  [100, 'C'],
  [90, 'XC'],
  [50, 'L'],
  [40, 'XL'],
  [10, 'X'],
  [9, 'IX'],
  [5, 'V'],
  [4, 'IV'],
  [1, 'I'],
];

/** A number in one of the formats in which lists count: "三", "③", "c", "iii". */
export function numberAs(count: number, format = ''): string {
  if (format === 'none') return '';
  if (/^chinese|^taiwanese|^japanese|^ideographDigital/.test(format) && count < 100) {
    // A single ten goes without its digit: 12 gives "十二", 23 "二十三", 20 "二十" and 0 "零".
    const [tens, ones] = [Math.floor(count / 10), count % 10];
    return `${tens > 1 ? DIGITS[tens] : ''}${tens ? '十' : ''}${ones || !tens ? DIGITS[ones] : ''}`;
  }
  if (format.startsWith('decimalEnclosedCircle') && count > 0 && count <= 20)
    return String.fromCodePoint(0x245f + count);
  if (format.endsWith('Letter') && count > 0) {
    // Past Z the letter is doubled, not carried: 28 gives "BB". Nine repeats are the limit.
    const letter = String.fromCharCode(65 + ((count - 1) % 26)).repeat(Math.min(Math.ceil(count / 26), 9));
    return format.startsWith('lower') ? letter.toLowerCase() : letter;
  }
  if (format.endsWith('Roman') && count > 0 && count < 200) {
    // Takes the first value that fits, so ROMAN must stay in falling order: 14 gives "X", and the
    // remaining 4 adds "IV".
    const [value, sign] = ROMAN.find(([least]) => least <= count) ?? [count, ''];
    const roman = sign + (count > value ? numberAs(count - value, 'upperRoman') : '');
    return format.startsWith('lower') ? roman.toLowerCase() : roman;
  }
  return String(count);
}

/** What is measured, by which words it is asked for, and its units, each with how many of the first it is. */
type Measure = { asks?: RegExp; units: [string, number][] };
const MEASURES: Measure[] = [
  {
    asks: /多[深高厚宽长远]/,
    units: [
      ['米|m', 1],
      ['千米|公里|km', 1e3],
      ['厘米|公分|cm', 1e-2],
      ['毫米|mm', 1e-3],
    ],
  },
  {
    asks: /多[久长]/,
    units: [
      ['[天日]|昼夜', 1],
      ['年', 365],
      ['个?月', 30],
      ['周(?!岁)|星期', 7],
      ['个?小时|h', 1 / 24],
      ['分钟?|min', 1 / 1440],
      ['秒|s', 1 / 86400],
    ],
  },
  {
    asks: /多重/,
    units: [
      ['克|g', 1],
      ['千克|公斤|kg', 1e3],
      ['斤', 500],
      ['吨|t', 1e6],
      ['毫克|mg', 1e-3],
    ],
  },
  { asks: /多少钱/, units: [['元|块', 1]] },
  { units: [['周?岁', 1]] },
  { units: [['点钟?|时', 1]] },
  { units: [['个?人|名', 1]] },
  { units: [['[度℃°]', 1]] },
  {
    units: [
      ['伏|v', 1],
      ['千伏|kv', 1e3],
    ],
  },
];
const named = MEASURES.flatMap((measure) =>
  measure.units.map(([unit, times]) => ({ measure, times, is: new RegExp(`^(?:${unit})$`) })),
);
const measureOf = (unit = '') => named.find(({ is }) => is.test(unit));
/** "m", but not the first letter of "mA" */
const UNIT = `(?:${MEASURES.flatMap(({ units }) => units.map(([unit]) => unit)).join('|')})(?![a-z])`;

const NUMBER = '\\d+(?:\\.\\d+)?[百千万亿]?|[一二两三四五六七八九十百千]+[万亿]?|半';
const DIGITS = '零一二三四五六七八九';
const TIMES: Record<string, number> = { 十: 10, 百: 100, 千: 1e3, 万: 1e4, 亿: 1e8 };
/** "两百", "十五", "1.5万" */
function countOf(number: string) {
  if (number === '半') return 0.5;
  const [digits = ''] = /^[\d.]*/.exec(number) ?? [];
  let [sum, last] = [0, Number(digits)];
  for (const sign of number.slice(digits.length).replace('两', '二')) {
    const times = TIMES[sign];
    if (!times) last = DIGITS.indexOf(sign);
    else if (times < 1e4) [sum, last] = [sum + (last || 1) * times, 0];
    else [sum, last] = [(sum + last) * times, 0];
  }
  return sum + last;
}

/** "10人以上30人以下", "不满八周岁", "3m≤深度＜5m", "18～24" */
const AMOUNT = new RegExp(
  `(不满|不足|不到|低于|小于|少于|不超过|不大于|[<＜≤])?(超过|大于|高于|满|不少于|不低于|[>＞≥])?\\s*(${NUMBER})\\s*(${UNIT})?` +
    `(?:\\s*[~～—–至到-]+\\s*(${NUMBER})\\s*(${UNIT})?)?(?:(及?以上|\\s*[≤<＜])|(及?以下|[以之]内))?`,
  'g',
);
export type Amount = { measure?: Measure; from: number; to: number; index: number; end: number };
/** So close stand both ends of what lies between them. */
const BETWEEN = 8;

/** "1岁半" and "一年半" are halves more. */
const AND_HALF = /(?<!\d)(\d{1,4}|[一二两三四五六七八九十])(个?(?:周?岁|[年月天]|小时|钟头))半(?!径)/g;
const halved = (text: string) =>
  text.replace(AND_HALF, (_, number: string, unit: string) => `${countOf(number) + 0.5}${unit}`);

export function amountsIn(text: string): Amount[] {
  const all: Amount[] = [];
  for (const found of halved(text.toLowerCase()).matchAll(AMOUNT)) {
    const [whole, below, above, first = '', unit, second, otherUnit, orMore, orLess] = found;
    const own = unit ?? otherUnit;
    // "一般" counts nothing.
    if (!own && !/^\d/.test(first)) continue;
    const { measure, times = 1 } = measureOf(own) ?? {};
    const value = times * countOf(first);
    const amount: Amount = {
      measure,
      from: below || orLess ? -Infinity : value,
      to: above || orMore ? Infinity : second ? times * countOf(second) : value,
      index: found.index,
      end: found.index + whole.length,
    };
    const last = all.at(-1);
    const goesOn = last?.to === Infinity && amount.from === -Infinity && found.index - last.end <= BETWEEN;
    if (goesOn) Object.assign(last, { to: amount.to, end: amount.end });
    else all.push(amount);
  }
  return all;
}

/** "多少公里", "几天" */
const COUNTED = new RegExp(`(?:多少|几)(${UNIT})`);
/** A number alone may count anything: its unit may head its column. So may "过半" and "每年". */
const ALONE = /\d(?![\d.]|\s*[\p{L}%℃°])|过半|[每当][天日周月年]/u;
/** Tells whether a text has what "多深" asks for, and nothing where no amount is asked for. */
export function amountAsked(asked: string) {
  const counted = COUNTED.exec(asked.toLowerCase())?.[1];
  const measures = MEASURES.filter(
    (one) => one.asks?.test(asked) || (counted && measureOf(counted)?.measure === one),
  );
  return measures.length
    ? (text: string) =>
        ALONE.test(text) || amountsIn(text).some(({ measure }) => measure && measures.includes(measure))
    : undefined;
}

/** Whether a text tells of amounts like one that is asked after: "死了15个人" is meant by "10人以上30人以下", and not by "3人以下". */
export function isWithin(asked: Amount[], text: string) {
  const told = asked.length ? amountsIn(text) : [];
  const found = asked.flatMap(({ measure, from, to }) => {
    const value = Number.isFinite(from) ? from : to;
    // Only within bounds a number alone is the same as another.
    const alike = told.filter((one) => one.measure === measure && (measure || one.from !== one.to));
    return alike.length
      ? [alike.some((one) => value >= one.from && (value < one.to || value === one.from))]
      : [];
  });
  return found.length ? found.every(Boolean) : undefined;
}

import { HELD } from './lines';
import { letterOf } from './marks';

export const ORDER = /顺序|排[列序]|\border\b/i;
/** "把下列事件排序。" without these events */
export const ORDERS_NOTHING = /(?:下列|以下|[下上]面).*排[列序][\s()（）。：:]*$/;

/** "②①③", "（2）（1）（3）", "B→A→C": nothing begins within an order. */
export const SEQUENCE = ['[①-⑧]', '[(（][1-8][)）]', '[A-H]', '[甲乙丙丁戊]', '[1-8]']
  .map((sign, at) => {
    const next = at < 2 ? '(?: ?(?:->|[→＞>—、，,-]) ?)?' : ' ?(?:->|[→＞>—-]) ?';
    return `(?<![\\w①-⑳])${sign}(?:${next}${sign}){2,}(?!\\w)`;
  })
  .join('|');

/** A thing and what follows it on its line, but neither options nor the answer. */
const THING =
  '\\s*(?![①-⑧甲乙丙丁戊])[\\p{L}\\p{N}《“"].*?(?=\\s*(?:$|[^\\S\\n]A[.．、]|[(（【]?(?:正确|参考)?答案|[(（【]\\s*[①-⑧甲乙丙丁戊]))';
const numbers = Array.from({ length: 8 }, (_, place) => place + 1);
/** Things that are counted on, a line each, or all in the first. */
const LISTS = [
  [...'①②③④⑤⑥⑦⑧'],
  [...'甲乙丙丁戊'].map((sign) => `${sign}[、.．]`),
  numbers.map((number) => `[(（]${number}[)）]`),
  numbers.map((number) => `${number}、`),
].map((signs) =>
  signs.reduceRight(
    (more, sign, at) => (at ? `(?:\\n\\s*${sign}${THING}${more})?` : sign + THING + more),
    '',
  ),
);
/** Below a heading, "（1）…" is a question itself. */
const BELOW_COUNTED = '(?<=^[^\\S\\n]*[(（]?\\d{1,3}[)）.．、\\s].{0,200})\\s*\\n\\s*';
const TO_ORDER = new RegExp(
  `(?<=(?:${ORDER.source}|先后).{0,40})(?:[^\\S\\n]*|${BELOW_COUNTED})(?:${LISTS.join('|')}|1[.．]${THING})`,
  'gmu',
);
/** "排序：①抹灰 ②砌墙 ③刷漆": what is to be put in order stays with what asks for it. */
export const withOrdered = (text: string) =>
  text.replace(TO_ORDER, (things) => HELD + things.trim().replace(/\n\s*/g, HELD));

const ONLY_SIGNS = /^(?:[A-O①-⑧甲乙丙丁戊1-8]|->|[\s→＞>—()（）、，,。.-])+$/;
const COUNTED = /[①-⑧]|[A-H甲乙丙丁戊](?=[、.．])|[1-8](?=[)）、.．])/g;
/** "BAC" for options, or "②→①→③" for what a text counts: an answer that puts all in order; empty where it may be another's. */
export function orderIn(answer: string, told: string[] | string) {
  const signs: string[] = (ONLY_SIGNS.test(answer) && answer.match(/[^\s→＞>—()（）、，,。.-]/g)) || [];
  const isText = typeof told === 'string';
  const things = new Set<string>(isText ? told.match(COUNTED) : told);
  const order = isText ? signs : signs.map(letterOf);
  const areAll = order.length === things.size && [...things].every((thing) => order.includes(thing));
  // "ABCD" may be all that is right.
  const isMoved = isText || order.some((sign, at) => sign < (order[at - 1] ?? ''));
  if (order.length > 2 && areAll && isMoved) return isText ? answer : order.join('');
  return isText && signs.length > (things.size ? 0 : 1) ? '' : undefined;
}

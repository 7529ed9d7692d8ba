import { inFigures } from '@/lib/study/answers';

const SAME: Record<string, string> = { 天: '日', 小时: 'h', 分钟: 'min', 米: 'm', 周岁: '岁', 个: '' };
const COUNTED = /[一二两三四五六七八九十百]+(?=\s*(?:个|月|年|日|天|周?岁|小时|分钟|倍|次|元|人))/g;
/** Notes have "20天" for "20日", "8周岁" for "八周岁", and "3～5" for "3-5". */
export const alike = (text: string) =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(COUNTED, inFigures)
    .replace(/[~—–]/g, '-')
    .replace(/(?<=\d)\s*(天|小时|分钟|米|周岁|个)/g, (_, unit) => SAME[unit] ?? '');
/** Amounts, foreign words and single characters: notes have "扣押" for "扣押财物". */
export function partsIn(text: string) {
  const written = alike(text);
  return [
    ...(written.match(/(?<![a-z\d.])\d+(?:\.\d+)?[\p{L}%°]?/gu) ?? []),
    ...new Set(written.match(/[a-z]+\d*|(?!的)\p{Script=Han}/gu)),
  ];
}

const isAmount = (part: string) => /^\d/.test(part);
const withoutUnit = (part: string) => part.replace(/(?<=^[\d.]+)\D$/, '');

/** Tells how much of an option is said, but for what all options share: of "泡沫灭火器" only "泡沫". */
export function namingOf(options: string[]) {
  const [first = [], ...others] = options.map(partsIn);
  const shared = others.length ? first.filter((part) => others.every((one) => one.includes(part))) : [];
  return (option: string, said: string[]) => {
    const all = partsIn(option);
    const own = all.filter((part) => (isAmount(alike(option)) ? isAmount(part) : !shared.includes(part)));
    // A character alone stands anywhere: "高" of "高热".
    const telling = /^\p{Script=Han}?$/u.test(own.join('')) ? all : own;
    const named = telling.filter((part) => said.includes(part) || said.includes(withoutUnit(part)));
    return named.length / (telling.length || 1);
  };
}

const BOUND = /(不满|不超过)?(\d+(?:\.\d+)?)(\p{L})(以上|以下|以内)?/gu;
/** Whether somebody is within all bounds that a text tells: "10岁的小红" in "8周岁以上的未成年人". */
export function isWithinBounds(option: string, text: string) {
  const [, value, unit] = /(\d+(?:\.\d+)?)(\p{L})(?=\p{L}{2})/u.exec(alike(option)) ?? [];
  const bounds = [...alike(text).matchAll(BOUND)].filter(
    ([, below, , of, side]) => of === unit && (below || side),
  );
  const isIn = ([, below, bound, , side]: string[]) => {
    const above = Number(value) - Number(bound);
    return side === '以上' ? above >= 0 : below === '不满' ? above < 0 : above <= 0;
  };
  return bounds.length > 0 && bounds.every(isIn);
}

const SAME: Record<string, string> = { 天: '日', 小时: 'h', 分钟: 'min', 个: '' };
/** Amounts, foreign words and single characters: notes have "20天" for "20日", and "扣押" for "扣押财物". */
export function partsIn(text: string) {
  const written = text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/(?<=\d)\s*(天|小时|分钟|个)/g, (_, unit) => SAME[unit] ?? '');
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
    const own = all.filter((part) => (isAmount(option) ? isAmount(part) : !shared.includes(part)));
    // A character alone stands anywhere: "高" of "高热".
    const telling = /^\p{Script=Han}?$/u.test(own.join('')) ? all : own;
    const named = telling.filter((part) => said.includes(part) || said.includes(withoutUnit(part)));
    return named.length / (telling.length || 1);
  };
}

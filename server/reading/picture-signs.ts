import { raisedDigits } from '@/lib/practice/raised';

/** What is seen in a picture, and how sure that is. */
type Seen = { sign: string; sure: number };
/** A sign of a line, what else it may be, and how far in it stands, in heights of the line. */
export type Sign = Seen & { others: Seen[]; at: number };

const HAN = /^\p{Script=Han}$/u;
/** What else is taken for each other: the brackets around names, and those around remarks. */
const BRACKETS = [/^[（《(]$/, /^[）》)]$/];
/** Large and small, these look alike: nothing tells which one stands alone, as an answer does. */
export const TWIN = /^[cosvwxz]$/i;
/** The model hardly ever takes an ordinary digit for a raised "2", and takes any raised one for it so often. */
const [RAISED, DIGITS] = [1e-2, [...'0123456789']];
/** Of signs that look alike, as "室" and "窒" do, the model takes another at least this easily. */
const MAY_BE = 5e-3;
/** It never reads the second of each two, but takes it for the first. */
const NEVER_READ = new Map(
  '卤囟 颜颏 须颏 疗疔 峭嵴 房庑 眺朓 祥袢 邀逖 晓蛲 朕胝 阙阕 擅澶 炫炷 萎蒌 抄拗 岭蛉'
    .split(' ')
    .map(([read = '', meant = '']) => [read, meant]),
);
/** How likely that is where such a sign is read. */
const MEANT = 0.1;
/** What may be an "O", as in "Fe3O4". */
export const ZERO = '０';
/** The model sees nothing between two signs, as surely as this, … */
const NOTHING = 0.95;
/** … and so far from both of them there is room for another. */
const BESIDE = 0.6;

/**
 * The signs of a line, and how sure the model is of those that it sees. It tells step by step how sure it is of each
 * sign it knows, and first of none.
 */
export function signsIn(told: Float32Array, signs: string[], steps: number, stepWidth: number) {
  const kinds = told.length / steps;
  const sureAt = (step: number, kind: number) => told[step * kinds + kind] ?? 0;
  const likeliest = (step: number, first: number) => {
    let best = first;
    for (let kind = first + 1; kind < kinds; kind++) if (sureAt(step, kind) > sureAt(step, best)) best = kind;
    return best;
  };
  const sureOf = (step: number, sign: string) => sureAt(step, signs.indexOf(sign));
  function signAt(step: number, best: number): Sign {
    const isRaised = /[\d²]/.test(signs[best] ?? '') && sureOf(step, '²') > RAISED;
    const likelier = (one: string, other: string) => (sureOf(step, other) > sureOf(step, one) ? other : one);
    const digit = isRaised ? DIGITS.reduce(likelier) : '';
    const sign = raisedDigits(digit, 'sup') || (signs[best] ?? '');
    const twins = TWIN.test(sign) ? [sign.toLowerCase(), sign.toUpperCase()] : [sign];
    const sum = (some: string[]) => some.reduce((before, one) => before + sureOf(step, one), 0);
    const kind = [HAN, ...BRACKETS].find((one) => one.test(sign));
    const others = signs.flatMap((one, place): Seen | [] => {
      const sure = sureAt(step, place);
      return sure > MAY_BE && place !== best && kind?.test(one) ? { sign: one, sure } : [];
    });
    // In place of an "一" it always makes one word fewer, and so has to be likelier than another sign.
    const dash = sign === '一' ? sum(['—', '－', '-']) / 3 : 0;
    const meant = NEVER_READ.get(sign);
    if (meant) others.push({ sign: meant, sure: MEANT * sureAt(step, best) });
    if (dash > MAY_BE) others.push({ sign: '—', sure: dash });
    return {
      sign,
      sure: sum(isRaised ? [digit, '²'] : twins),
      others,
      at: step * stepWidth,
    };
  }

  const read: Sign[] = [];
  let before = '';
  for (let step = 0; step < steps; step++) {
    const best = likeliest(step, 0);
    const one = best ? signAt(step, best) : undefined;
    const isRound = one?.sign === '0' && sureOf(step, 'O') > MAY_BE;
    if (one && one.sign !== before) read.push(isRound ? { ...one, sign: ZERO } : one);
    before = one?.sign ?? '';
  }
  /** A rare sign looks like several others: none of them is likelier than nothing, and "悖论" would be "论". */
  const overlooked = read.flatMap(({ at }, order) => {
    const from = read[order - 1]?.at ?? -BESIDE;
    const between = Array.from({ length: steps }, (_, step) => step).filter(
      (step) => step * stepWidth > from + BESIDE && step * stepWidth < at - BESIDE,
    );
    const [step] = between.sort((one, other) => sureAt(one, 0) - sureAt(other, 0));
    if (step === undefined || sureAt(step, 0) > NOTHING) return [];
    const one = signAt(step, likeliest(step, 1));
    // Something stands there, and how sure it is what that is counts among what it may be.
    const seen = 1 - sureAt(step, 0);
    const others = one.others.map(({ sign, sure }) => ({ sign, sure: sure / seen }));
    return HAN.test(one.sign) ? { ...one, sure: one.sure / seen, others } : [];
  });
  /** The ring behind a number is small, and taken for nothing, but nothing is taken for it. */
  const rings = read.flatMap(({ sign, at }, order) => {
    const next = read[order + 1] ?? { sign: '', at: at + 1 };
    if (!/[\d０]/.test(sign) || next.sign === '°') return [];
    const last = Math.min(steps, Math.ceil(next.at / stepWidth));
    for (let step = Math.round(at / stepWidth) + 1; step < last; step++)
      if (sureOf(step, '°') > RAISED) return signAt(step, signs.indexOf('°'));
    return [];
  });
  return {
    read: [...read, ...overlooked, ...rings].sort((one, other) => one.at - other.at),
    sure: read.reduce((sum, one) => sum + one.sure, 0) / (read.length || 1),
  };
}

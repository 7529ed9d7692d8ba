import { raisedDigits } from '@/lib/practice/raised';

/** What is seen in a picture, and how sure that is. */
export type Seen = { sign: string; sure: number };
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
/** So close to the last, in heights of a line, it is the same Chinese sign that is seen, and where it is surest it is that one. */
const WITHIN = 0.45;
/** It is thin, and mostly taken for nothing, which is hardly ever taken for it as surely as this. */
const [TICK, THIN] = ['√', 0.05];
/** What may be an "O", as in "Fe3O4". */
export const ZERO = '０';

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
    // Most signs are so sure that there is no room for others.
    const looked = 1 - sureAt(step, best) > MAY_BE ? signs : [];
    const others = looked.flatMap((one, place): Seen | [] => {
      const sure = sureAt(step, place);
      return sure > MAY_BE && place !== best && kind?.test(one) ? { sign: one, sure } : [];
    });
    // In place of an "一" it always makes one word fewer, and so has to be likelier than another sign.
    const dash = sign === '一' ? sum(['—', '－', '-']) / 3 : 0;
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
    const best = likeliest(step, 0) || (sureOf(step, TICK) > THIN ? signs.indexOf(TICK) : 0);
    const one = best ? signAt(step, best) : undefined;
    const isRound = one?.sign === '0' && sureOf(step, 'O') > MAY_BE;
    const last = read.at(-1);
    const isWithin =
      one && last && one.at - last.at < WITHIN && [one, last].every(({ sign }) => HAN.test(sign));
    if (isWithin) read.splice(-1, 1, one.sure > last.sure ? one : last);
    else if (one && one.sign !== before) read.push(isRound ? { ...one, sign: ZERO } : one);
    before = one?.sign ?? '';
  }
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
    read: [...read, ...rings].sort((one, other) => one.at - other.at),
    sure: read.reduce((sum, one) => sum + one.sure, 0) / (read.length || 1),
  };
}

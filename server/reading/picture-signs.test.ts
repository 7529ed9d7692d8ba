// @vitest-environment node
import { expect, test } from 'vitest';
import { inWords } from './doubtful-signs';
import { signsIn } from './picture-signs';

/** What the model tells of a line: of each step, what may stand there, as "索60素37", or nothing. */
function read(line: string) {
  const steps = line.split(' ').map((step) => {
    const seen = [...step.matchAll(/(\D)(\d+)/gu)].map(
      ([, sign = '', sure]) => [sign, Number(sure) / 100] as const,
    );
    return new Map([['', 1 - seen.reduce((sum, [, sure]) => sum + sure, 0)], ...seen]);
  });
  const signs = [...new Set(['', ...'²°O—-－', ...steps.flatMap((step) => [...step.keys()])])];
  const told = Float32Array.from(steps.flatMap((step) => signs.map((sign) => step.get(sign) ?? 0)));
  const words = inWords(signsIn(told, signs, steps.length, 0.45).read);
  return words.map(({ sign }) => sign).join('');
}

test.each([
  ['胰99 . 岛99 . 索60素37', '胰岛素'],
  ['神99 . 经99 . 一87-12 . 体99 . 液99 . 一89-10 . 免99 . 疫99', '神经—体液—免疫'],
  ['只99 . 有99 . 一99 . 个99', '只有一个'],
  ['《90（8 . 辛99 . 丑99 . 条99 . 约99 . ）50》45', '《辛丑条约》'],
])('signs that look alike are told by the words that they make: %s', (line, text) => {
  expect(read(line)).toBe(text);
});

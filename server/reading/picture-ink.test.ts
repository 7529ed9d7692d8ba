// @vitest-environment node
import { expect, test } from 'vitest';
import { seenFrom } from './picture-frames';
import { apart } from './picture-ink';

test.each([-1, 1])(
  'a sign at which two parts of a line meet, turned by %i°, is read in one of them',
  (turn) => {
    const ink = { data: new Uint8Array(400 * 60), width: 400, height: 60 };
    const signs = [30, 70, 110, 150, 190, 230, 270];
    for (const sign of signs)
      for (let y = 22; y < 38; y++) ink.data.fill(1, y * 400 + sign, y * 400 + sign + 14);
    // The first reaches from 20 to 211, the second from about 184 to 292. Both hold the sign at
    // 190, with 6 empty columns before it and 7 behind, so they are parted behind it, near 207.
    const parts = apart(ink, [
      { x: 115.5, y: 30, width: 191, height: 20, turn: 0 },
      { x: 238, y: 30 + 2 * turn, width: 108, height: 20, turn },
    ]);
    const holding = (sign: number) =>
      parts.filter((one) => Math.abs(seenFrom(one, { x: sign + 7, y: 30 }).right) < one.width / 2);
    // None would mean a sign that is lost, two one that is read twice.
    expect(signs.map((sign) => holding(sign).length)).toEqual(signs.map(() => 1));
  },
);

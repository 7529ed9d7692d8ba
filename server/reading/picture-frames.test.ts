// @vitest-environment node
import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { typeOf } from '../making/pictures/drawn-text';
import { openCv } from './open-cv';
import { framesIn, within } from './picture-frames';

test('each cell of a photographed table is closed, however near its letters stand to its thin lines', async () => {
  const canvas = createCanvas(700, 300);
  const context = canvas.getContext('2d');
  context.fillStyle = '#cbc8c0';
  context.fillRect(0, 0, 700, 300);
  context.rotate(0.03);
  context.filter = 'blur(0.6px)';
  context.font = typeOf('plain', 20);
  context.lineWidth = 1.5;
  const rows = ['胰岛素 降低血糖', '胰高血糖素 升高血糖', '甲状腺激素 促进代谢和生长发育'];
  const cells = rows.flatMap((row, down) =>
    row.split(' ').map((text, column) => {
      // Rows step by 31, the height of a cell, so neighbours share one line, and a break in it
      // would join them.
      const [left, top] = [40 + 200 * column, 60 + 31 * down];
      context.strokeStyle = '#777';
      context.strokeRect(left, top, column ? 360 : 200, 31);
      context.fillStyle = '#222';
      context.fillText(text, left + 6, top + 22);
      const [x, y] = [left + 60, top + 15];
      // The canvas turns what is drawn on it, not these numbers: the same turn by hand tells where
      // the point lies in the picture.
      return { x: x * Math.cos(0.03) - y * Math.sin(0.03), y: x * Math.sin(0.03) + y * Math.cos(0.03) };
    }),
  );
  const { cv } = await openCv();
  const { frames } = framesIn(cv, canvas);
  // Frames come smallest first, so the index found is that of the innermost one around the point.
  const around = cells.map((cell) => frames.findIndex((frame) => within(frame, cell)));
  expect(around).not.toContain(-1);
  // Two cells with a broken line between them would share an index.
  expect(new Set(around).size).toBe(cells.length);
}, 30_000);

/*
 * Checks line breaking with one unit of width per character; closing marks may overrun the limit
 * of 5.
 */
import { expect, test } from 'vitest';
import { linesOf } from './lines';

test('a line ends neither before a comma nor after an opening bracket, and in no Latin word', () => {
  const lines = linesOf('呼吸困难（最早出现）、用 NYHA 分级。', 5, (piece) => [...piece].length);
  expect(lines).toEqual(['呼吸困难', '（最早出现）、', '用', 'NYHA', '分级。']);
});

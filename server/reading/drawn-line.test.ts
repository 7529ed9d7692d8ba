import { expect, test } from 'vitest';
import { type DrawnLine, draw, EDGE } from './drawn-line';

/** What is read of pieces with their left edges, a character for every ten points, and a quote for five. */
function drawn(...pieces: [number, string][]) {
  const line: DrawnLine = { text: '', right: 0, end: pieces[0]?.[0] ?? 0, edges: [], pieces: [] };
  for (const [left, text] of pieces) {
    const width = [...text].reduce((sum, sign) => sum + (/[“” ]/.test(sign) ? 5 : 10), 0);
    draw(line, { text, left, right: left + width }, 10);
  }
  return line.text.replaceAll(EDGE, '|');
}

test('what is drawn before the words around it goes where they leave room', () => {
  expect(drawn([20, '“'], [45, '”'], [0, '叫做 胡佛 村。'])).toBe('叫做“胡佛”村。');
  // The words may come in two pieces, and some signs between and after them.
  expect(drawn([0, '他'], [30, '—'], [65, '“'], [80, '”'], [10, '甲乙 丙丁'], [55, '称 庚'])).toBe(
    '他甲乙—丙丁称“庚”',
  );
  expect(drawn([0, '甲'], [30, '乙'])).toBe('甲|乙');
  expect(drawn([0, '甲乙'], [0, '甲乙'], [20, '丙'])).toBe('甲乙丙');
  expect(drawn([0, 'caf´'], [30, 'e'])).toBe('café');
});

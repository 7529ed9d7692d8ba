import { expect, test } from 'vitest';
import { getQuizCorrectIndex, isRightAnswer } from './answers';

test('typed answers are compared without spaces and capitals', () => {
  expect(isRightAnswer(' A b\t\u3000C\n', ['abc'])).toBe(true);
});

test.each([
  [2, 2],
  ['b', 1],
  [' C ', 2],
  ['3', 3],
  ['G', 1],
  ['H', -1],
  [undefined, -1],
])('the answer %s is option %i', (answer, place) => {
  expect(getQuizCorrectIndex({ answer, options: ['F', 'G'] })).toBe(place);
});

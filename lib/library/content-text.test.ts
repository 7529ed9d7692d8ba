/*
 * Checks that written-out breaks and tabs become real ones only in a text on one line, where a
 * break at the very end doesn't count as a second.
 */
import { expect, test } from 'vitest';
import { normalizeTextContent } from './content-text';

test.each([
  [
    'line breaks and tabs that are written out',
    '# 函数\\n极限\\r\\n表\\t一\\r完',
    '# 函数\n极限\n表\t一\n完',
  ],
  [
    'formulas on one line',
    '$a \\neq b$，\\nabla、\\times\\rho\\n所以',
    '$a \\neq b$，\\nabla、\\times\\rho\n所以',
  ],
  ['whatever has real lines', '设 a\\neq b\n则 \\nN', '设 a\\neq b\n则 \\nN'],
  ['a line that only ends in a break', '一\\n二\n', '一\n二\n'],
])('%s', (_, stored, shown) => {
  expect(normalizeTextContent(stored)).toBe(shown);
});

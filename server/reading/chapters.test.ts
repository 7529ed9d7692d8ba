/*
 * Checks withChapters with a book whose numbered chapters become headings, and with a list of
 * steps that comes back as it was.
 */
import { expect, test } from 'vitest';
import { withChapters } from './chapters';

test('lines that count above those of their sections are headings', () => {
  const text = `  1.  Introduction

You wake up.

  1. Take a lamp.
  2. Take a rope.

  2.  What do you see?

  2.1.  Doors
Some are closed.

  3. Commands

  3.1.  Moving

  4. Ends

You die.`;
  const headings = withChapters(text)
    .split('\n')
    .filter((line) => line.startsWith('#'));
  expect(headings).toEqual(['# 1.  Introduction', '# 2.  What do you see?', '# 3. Commands', '# 4. Ends']);
  // Only step 2 has a section, one fewer than ENOUGH asks for.
  const steps = '1. 打开电源\n\n2. 等待\n\n2.1 灯亮\n\n3. 关闭';
  expect(withChapters(steps)).toBe(steps);
});

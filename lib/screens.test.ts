import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { SCREENS_TO_COME } from './screens';

test('a screen that is there is no longer to come', () => {
  const files = readdirSync('app', { recursive: true }).map(String);
  const built = files.map((file) => `/${file.replace(/\(\w+\)\/|(\/index)?\.tsx$/g, '')}`);
  expect(built).toContain('/question-bank/practice');
  expect(SCREENS_TO_COME.filter((screen) => built.includes(screen))).toEqual([]);
});

/*
 * Checks which phrasings drop a guitar lesson: 弹 counts because the title has it, 带 doesn't.
 */
import { expect, test } from 'vitest';
import { callsOff } from './doubts';

test.each([
  ['吉他课不去了', true],
  ['吉他不弹了', true],
  ['吉他课取消吧', true],
  ['吉他课去不了', true],
  ['如果下雨，吉他课就取消', false],
  ['吉他课不用带琴', false],
  ['吉他课老师不涨价了', false],
  ['那天不上班', false],
])('“%s” calls the lesson off: %s', (said, isOff) => {
  expect(callsOff(said, { title: '弹吉他', date: '2026-12-25' })).toBe(isOff);
});

/*
 * Checks what remains of a request's text once its author's private blocks are cut off.
 */
import { expect, test } from 'vitest';
import { headlineOf, stripPrivateBlocksFromDescription } from './private-blocks';

// A heading cuts only at the start of a line; within a sentence it stays.
test.each([
  [undefined, ''],
  ['  想要法考真题 ', '想要法考真题'],
  ['\n  【联系方式】\n微信 a', ''],
  ['想要真题\n\n\u3000【练习方式】每天\n另外要有解析', '想要真题'],
  ['请写明【联系方式】在哪里', '请写明【联系方式】在哪里'],
])('of %j everybody sees %j', (text, shown) => {
  expect(stripPrivateBlocksFromDescription(text)).toBe(shown);
});

// Here a heading cuts even mid-line.
test.each([
  ['想要真题【联系方式】微信 a\n另外', '想要真题'],
  ['【联系方式】\n微信 a\n想要真题', ''],
])('%j is headed %j', (text, headline) => {
  expect(headlineOf(text)).toBe(headline);
});

/*
 * Checks which name `nameIn` takes from a header: the encoded one first, then the plain one, then
 * the fallback.
 */
import { expect, test } from 'vitest';
import { nameIn } from './download';

// `100%.md` is malformed percent-encoding, so decoding throws and the plain name is used.
test.each([
  [`attachment; filename="x.md"; filename*=UTF-8''%E9%A2%98%20%E5%BA%93.md`, '题 库.md'],
  [`attachment; filename*=utf-8''"%E9%A2%98.md"; filename=x.md`, '题.md'],
  [`attachment; filename*=UTF-8''100%.md; filename="plain.md"`, 'plain.md'],
  ['attachment; filename=plain.md ; size=3', 'plain.md'],
  ['attachment', 'questions.md'],
  [null, 'questions.md'],
])('the name in %s', (disposition, name) => {
  expect(nameIn(disposition, 'questions.md')).toBe(name);
});

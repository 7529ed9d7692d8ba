/*
 * Checks what a fresh start makes of stored keys: entries that aren't strings are left out, and a
 * non-list or broken JSON hides nothing.
 */
import { expect, test, vi } from 'vitest';

test.each([
  ['["course:42", 7]', true],
  ['{"course:42": true}', false],
  ['["cour', false],
])('a start that finds %s stored: hidden is %s', async (stored, hidden) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  localStorage.setItem('hidden_content_ids_v1', stored);
  // The module reads the storage once, so each case needs it loaded anew.
  vi.resetModules();
  const { isContentHidden } = await import('./hidden-content');
  expect(await isContentHidden('course', 42)).toBe(hidden);
  expect(await isContentHidden('course', 7)).toBe(false);
});

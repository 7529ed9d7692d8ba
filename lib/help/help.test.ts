/*
 * Checks the merging of search results: the second 3 is dropped, and the limit of 3 then cuts off
 * 4.
 */
import { expect, test } from 'vitest';
import { mergeHelpArticleResults } from './scenes';

const article = (id: number) => ({ id, slug: `${id}`, title: `${id}` });
test('an article that two searches find stands where the first found it', () => {
  const lists = [[article(3), article(1)], [article(2), article(3)], [article(4)]];
  expect(mergeHelpArticleResults(lists, 3).map(({ id }) => id)).toEqual([3, 1, 2]);
});

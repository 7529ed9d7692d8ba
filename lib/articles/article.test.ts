import { expect, test, vi } from 'vitest';
import { snapshotIn } from './article';

test.each([
  ['{"title":"文章"}', { title: '文章', ai_tags: [] }],
  ['{"title":"文章","ai_tags":"法考,刑法"}', { title: '文章', ai_tags: [] }],
  [
    '{"title":{"a":1},"source_name":5,"ai_tags":[{"a":1},"刑法"]}',
    { title: '', source_name: '', ai_tags: ['刑法'] },
  ],
])('the article %s of an address can be shown', (data, shown) =>
  expect(snapshotIn(data)).toMatchObject(shown),
);

test.each(['', 'null', '5', '{"title'])('%j is no article', (data) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(snapshotIn(data)).toBeNull();
});

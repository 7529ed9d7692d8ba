import { expect, test } from 'vitest';
import type { ContentItem } from '@/lib/api/library';
import { MADE_SORTS, madeOptions, shownMade } from './made';

const made = (id: number, title: string, content_format: string, created_at?: string): ContentItem => ({
  id,
  title,
  content_format,
  created_at,
});
const items = [
  made(1, '乙', 'pptx', '2025-03-02T00:00:00Z'),
  made(2, '甲', 'MD'),
  made(3, '乙', 'markdown', '2025-03-03T00:00:00Z'),
  made(4, '丙', 'slides', '2025-03-01T00:00:00Z'),
  made(5, '丁', 'flashcard', '2025-03-04T00:00:00Z'),
];

test('what the learner reads as one kind is one', () => {
  expect(madeOptions(items).map(({ label }) => label)).toEqual(['全部 5', '闪卡 1', '幻灯片 2', '笔记 2']);
  expect(shownMade(items, '幻灯片', 0).map(({ id }) => id)).toEqual([1, 4]);
});

test('what has no time counts as the oldest, and equal titles keep their order', () => {
  const orders = MADE_SORTS.map((_, sort) => shownMade(items, 'all', sort).map(({ id }) => id));
  expect(orders).toEqual([
    [5, 3, 1, 4, 2],
    [2, 4, 1, 3, 5],
    [4, 5, 2, 1, 3],
    [1, 3, 2, 5, 4],
  ]);
});

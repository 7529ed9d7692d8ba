// @vitest-environment node
import { expect, test } from 'vitest';
import { openRecords, type Stored } from './records';

type Deck = Stored & {
  title: string;
  size: number;
  tags: string[];
  is_pinned: boolean;
  parent: number | null;
};

test('a record that is older than a field and its index has what the field usually is', () => {
  const { collection } = openRecords(':memory:');
  collection<Stored & { title: string; size?: null }>('decks', 'title').add({ title: '旧', size: null });
  const decks = collection<Deck>('decks', ['is_pinned', 'size']).with({
    size: 0,
    tags: () => [],
    is_pinned: false,
    parent: null,
  });
  decks.add({ title: '新', is_pinned: true });

  expect(decks.get(1)).toEqual({ id: 1, title: '旧', size: 0, tags: [], is_pinned: false, parent: null });
  expect(decks.where({ is_pinned: false }).map(({ title }) => title)).toEqual(['旧']);
  expect(decks.count({ size: [0, 5], parent: null })).toBe(2);
  expect(decks.pick({ title: '旧' }, ['size', 'tags', 'parent'])).toEqual([
    { id: 1, size: 0, tags: [], parent: null },
  ]);
  decks.add({ title: '少', size: -1, is_pinned: true });
  expect(decks.where({}, { by: 'size' }).map(({ title }) => title)).toEqual(['少', '旧', '新']);
  expect([...decks.countBy('is_pinned', {})]).toEqual([
    [0, 1],
    [1, 2],
  ]);
});

test('a title that was cut within an emoji ends nothing', () => {
  const titles = openRecords(':memory:').collection<Stored & { title: string }>('titles');
  titles.add({ title: '词\ud83d' });
  expect(titles.pick({}, ['title'])).toEqual([{ id: 1, title: expect.stringMatching(/^词�+$/) }]);
  expect(titles.countBy('title', {}).size).toBe(1);
});

import { afterEach, expect, test, vi } from 'vitest';
import { type FlashcardSet, studyItemApi } from '@/lib/api/study-items';
import { type StudyFavorite, studyRecordApi } from '@/lib/api/study-records';
import { groupByContent, starredFlashcards } from './marked-cards';

afterEach(() => vi.restoreAllMocks());

const TITLES: Record<number, string> = { 1: '甲', 2: ' ', 3: '丙' };

/** Stars for the given cards, whose decks begin with their hundreds; the decks in `lost` can't be had. */
function load(ids: number[], lost: number[] = []) {
  const stars = ids.map(
    (item_id): StudyFavorite => ({
      id: item_id + 5000,
      item_type: 'flashcard',
      item_id,
      content_id: Math.floor(item_id / 100),
    }),
  );
  vi.spyOn(studyRecordApi, 'listStudyFavorites').mockResolvedValue(stars);
  vi.spyOn(studyItemApi, 'getFlashcards').mockImplementation(async ({ content_id }) => {
    if (lost.includes(content_id)) throw new Error(`没有 ${content_id}`);
    const cards = [1, 2, 3].map((place) => ({ id: 100 * content_id + place, front: '', back: '' }));
    const content = { title: TITLES[content_id] ?? '' };
    return { content, cards, groups: [], total_count: 3 } satisfies FlashcardSet;
  });
  return starredFlashcards({}, new AbortController().signal);
}

test('cards that have gone, or whose deck can’t be had, are neither listed nor counted', async () => {
  const cards = await load([101, 199, 201, 301, 202], [3]);
  expect(cards.map(({ id, markId }) => [id, markId])).toEqual([
    [101, 5101],
    [201, 5201],
    [202, 5202],
  ]);
  expect(groupByContent(cards)).toEqual([
    { contentId: 2, title: '内容 2', count: 2 },
    { contentId: 1, title: '甲', count: 1 },
  ]);
});

test('decks with as many cards stand as their first cards do', async () => {
  const titles = groupByContent(await load([301, 101, 302, 102])).map(({ title }) => title);
  expect(titles).toEqual(['丙', '甲']);
});

test('without any deck the load has failed', async () => {
  await expect(load([101, 201], [1, 2])).rejects.toThrow('没有 1');
  expect(await load([])).toEqual([]);
});

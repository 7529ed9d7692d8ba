/*
 * Checks how starred cards are gathered and grouped by deck, with both API calls replaced by
 * in-memory ones. The helper builds stars from card ids alone, so that each id tells its deck, and
 * the tests read the results back through the real functions.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { studyItemApi } from '@/lib/api/study-items';
import { type StudyFavorite, studyRecordApi } from '@/lib/api/study-records';
import { groupByContent, starredFlashcards, starredInDeck } from './marked-cards';

afterEach(() => vi.restoreAllMocks());

const TITLES: Record<number, string> = { 1: '甲', 2: ' ', 3: '丙' };
const { signal } = new AbortController();

/** Stars on the given cards, whose decks begin with their hundreds. */
function star(...ids: number[]) {
  // Card 301 lies in deck 3 and gets the star 5301, so a star's id can't be mistaken for its
  // card's.
  const stars = ids.map((item_id): StudyFavorite => {
    const content_id = Math.floor(item_id / 100);
    return {
      id: item_id + 5000,
      item_type: 'flashcard',
      item_id,
      content_id,
      content_title: TITLES[content_id],
    };
  });
  vi.spyOn(studyRecordApi, 'listStudyFavorites').mockImplementation(async ({ content_id } = {}) =>
    stars.filter((one) => !content_id || one.content_id === content_id),
  );
  return vi.spyOn(studyItemApi, 'getFlashcards').mockImplementation(async ({ content_id }) => {
    // Each deck holds three cards: deck 1 has 101, 102 and 103.
    const cards = [1, 2, 3].map((place) => ({ id: 100 * content_id + place, front: `${place}`, back: '' }));
    return { content: { title: '' }, cards, groups: [], total_count: 3 };
  });
}

test('decks are counted from the stars alone, and those with as many stand as their first stars do', async () => {
  // Deck 3 comes before deck 1 because its star does. Deck 2's title is blank, so its number
  // stands in.
  const getFlashcards = star(301, 101, 201, 202);
  expect(groupByContent(await starredFlashcards({}, signal))).toEqual([
    { contentId: 2, title: '内容 2', count: 2 },
    { contentId: 3, title: '丙', count: 1 },
    { contentId: 1, title: '甲', count: 1 },
  ]);
  expect(getFlashcards).not.toHaveBeenCalled();
});

test('a deck shows its starred cards, as long as they are there', async () => {
  // Card 199 isn't among the deck's cards and drops out; 201 belongs to another deck.
  star(103, 199, 101, 201);
  const cards = await starredInDeck({ content_id: 1 }, signal);
  expect(cards.map(({ markId, front, contentTitle }) => [markId, front, contentTitle])).toEqual([
    [5103, '3', '甲'],
    [5101, '1', '甲'],
  ]);
  expect(await starredInDeck({ content_id: 3 }, signal)).toEqual([]);
});

/*
 * Checks the path of a recited round: pool items become cards, rated cards become one report for
 * each deck, and the chosen round size survives storage and is fitted to the deck.
 */
import { expect, test } from 'vitest';
import { reportOf } from '@/lib/study/report';
import { mapPoolItemToReviewCard, type ReviewCard } from './deck';
import { type Rated, type Rating, sessionsOf } from './round';
import { fitted, keepSize, keptSize } from './size';

test('each deck is told of its own cards, with the time that they took', () => {
  // `took` doubles as the card's id and flashcard id. Without a contentId the flashcard id is
  // undefined too, as with a sample card, which sessionsOf leaves out.
  const answer = (contentId: number | undefined, rating: Rating, took: number): Rated => {
    const card: ReviewCard = {
      kind: 'word',
      id: took,
      flashcardId: contentId && took,
      contentId,
      front: '',
      back: '',
    };
    return { card, rating, took };
  };
  const rated = [
    ...[answer(1, 'good', 4000), answer(2, 'ok', 5000), answer(undefined, 'good', 6000)],
    ...[answer(1, 'skip', 2000), answer(2, 'forgot', 1000)],
  ];
  const reports = sessionsOf(rated, { round: '', learnerId: 7, endedAt: 600_000, isCompleted: true }).map(
    reportOf,
  );
  // Deck 1 took 4000 + 2000 ms, hence 6 seconds, and one of its two cards was known, hence 50. In
  // deck 2 both "ok" and "forgot" count as wrong.
  expect(reports).toMatchObject([
    {
      content_id: 1,
      total_count: 2,
      correct_count: 1,
      wrong_count: 0,
      skip_count: 1,
      score: 50,
      duration_seconds: 6,
    },
    {
      content_id: 2,
      total_count: 2,
      correct_count: 0,
      wrong_count: 2,
      skip_count: 0,
      score: 0,
      duration_seconds: 6,
    },
  ]);
  // The index starts again at 0 in each deck, although the decks' cards were mixed in the round.
  expect(reports[1]?.flashcard_records?.map(({ card_index }) => card_index)).toEqual([0, 1]);
});

test('cards that say nothing are left out', () => {
  const items = [
    { kind: 'flashcard', question: ' ', answer: '' },
    { kind: 'flashcard', question: '', answer: '答' },
    { kind: 'word', word: ' ', meaning: '义' },
    { kind: 'word', word: 'go' },
  ] as const;
  // One filled side is enough for a flashcard; a word needs the word itself, but may lack its
  // meaning.
  expect(
    items.flatMap((item) => mapPoolItemToReviewCard({ id: 1, ...item })).map(({ back }) => back),
  ).toEqual([...['答', '']]);
});

// 350 is capped at 200, and 0 falls back to the usual size. With `all`, the 5 is never stored, so
// 20 comes back.
test('the size of a round is remembered, and never more than there is', async () => {
  for (const [kept, size] of [
    [
      { all: false, n: 350 },
      { all: false, n: 200 },
    ],
    [
      { all: false, n: 0 },
      { all: true, n: 20 },
    ],
    [
      { all: true, n: 5 },
      { all: true, n: 20 },
    ],
  ] as const) {
    await keepSize(kept);
    expect(await keptSize({})).toEqual(size);
  }
  // An empty deck gives 0, not the minimum of 1.
  expect([
    fitted({ all: true, n: 3 }, 80),
    fitted({ all: false, n: 200 }, 80),
    fitted({ all: false, n: 9 }, 0),
  ]).toEqual([80, 80, 0]);
});

// @vitest-environment node
import { expect, test } from 'vitest';
import type { PoolCard } from '@/lib/api/study-items';
import type { WordbookBook, WordbookCard, WordbookGroup } from '@/lib/api/wordbooks';
import { testServer } from '../test';

const { signIn } = await testServer({ seeded: true });

test('a book of words counts what was answered, once, and asks again for what was forgotten', async () => {
  const { ask } = await signIn();
  const { books } = (await ask<{ books: WordbookBook[] }>('GET /study/wordbook/mine')).body;
  const [{ content_id, word_count } = { content_id: 0, word_count: 0 }] = books;
  const { cards } = (await ask<{ cards: WordbookCard[] }>(`GET /study/wordbook/${content_id}/today?n=24`))
    .body;
  expect(new Set(cards.map(({ id }) => id)).size).toBe(24);
  const report = {
    content_id,
    session_type: 'flashcard',
    session_source: 'wordbook',
    is_completed: true,
    total_count: 24,
    correct_count: 20,
    wrong_count: 4,
    duration_seconds: 60,
    started_at: new Date().toISOString(),
    flashcard_records: cards.map(({ id }, card_index) => ({
      flashcard_id: id,
      card_index,
      result: card_index < 20 ? 'known' : 'unknown',
    })),
  };
  for (let time = 0; time < 2; time++) await ask('POST /study/wordbook/review/submit', report);
  expect((await ask<unknown[]>('GET /study/sessions')).body).toHaveLength(1);

  type Groups = { groups: WordbookGroup[]; studied_distinct: number };
  const { groups, studied_distinct } = (await ask<Groups>(`GET /study/wordbook/${content_id}/groups`)).body;
  expect(studied_distinct).toBe(24);
  expect(groups.reduce((sum, group) => sum + group.studied_distinct, 0)).toBe(24);
  expect(groups.reduce((sum, group) => sum + group.card_count, 0)).toBe(word_count);
  const drawn = async () =>
    (await ask<{ cards: WordbookCard[] }>(`GET /study/wordbook/${content_id}/dictate?n=12`)).body.cards;
  const sets = await Promise.all(Array.from({ length: 20 }, drawn));
  const times = (which: WordbookCard[]) =>
    sets.flat().filter((card) => which.some(({ id }) => id === card.id)).length / which.length;
  expect(times(cards.slice(20))).toBeGreaterThan(times(cards.slice(0, 20)));

  const pool = (await ask<{ cards: PoolCard[] }>('GET /study/random-recite-pool?limit=80')).body.cards;
  expect(pool).toHaveLength(24);
  expect(pool[0]).toMatchObject({ kind: 'word', contentId: content_id });
});

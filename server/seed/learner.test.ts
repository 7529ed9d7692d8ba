// @vitest-environment node
import { expect, test } from 'vitest';
import type { StudyFavorite, StudySessionRow, UnknownFlashcardRecord } from '@/lib/api/study-records';
import { testServer } from '../test';

const { signIn } = await testServer({ seeded: true });

test('somebody has been learning here, up to today', async () => {
  const { ask } = await signIn('13700000001');
  const { body: sessions } = await ask<StudySessionRow[]>('GET /study/sessions');
  const daysAgo = sessions.map(
    ({ completed_at }) => (Date.now() - Date.parse(completed_at ?? '')) / 86_400_000,
  );
  expect([Math.floor(Math.min(...daysAgo)), Math.floor(Math.max(...daysAgo))]).toEqual([0, 13]);
  const unknown = (await ask<UnknownFlashcardRecord[]>('GET /study/unknown-flashcards')).body;
  const stars = (await ask<StudyFavorite[]>('GET /study/favorites?item_type=flashcard')).body;
  const decksOf = (rows: { content_id?: number | null }[]) =>
    new Set(rows.map(({ content_id }) => content_id)).size;
  expect([decksOf(unknown), decksOf(stars)]).toEqual([5, 5]);
});

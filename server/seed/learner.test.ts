// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { PracticeResumePayload } from '@/lib/api/practice-sessions';
import type { QuestionBank, ReviewCounts } from '@/lib/api/question-banks';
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

test('a bank is half way through, with something to come back to', async () => {
  const { ask } = await signIn('13700000001');
  const { items } = (await ask<Page<QuestionBank>>('GET /question-banks')).body;
  const { id = 0 } = items.find(({ title }) => title.includes('软件设计师')) ?? {};
  const latest = await ask<PracticeResumePayload>(`GET /question-banks/${id}/practice/sessions/latest`);
  expect(latest.body.session).toMatchObject({ last_question_index: 13, total_count: 32 });
  const counts = await ask<ReviewCounts>('POST /question-banks/practice/review-counts', { bank_ids: [id] });
  expect(counts.body[id]).toEqual({ wrong: 2, favorite: 2, notes: 2 });
});

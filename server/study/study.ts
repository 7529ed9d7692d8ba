import type { FlashcardAnswerRecord, FlashcardGroupProgress } from '@/lib/api/study-records';
import { now } from '../clock';
import type { Lessons } from '../courses/lessons';
import type { Contents } from '../library/contents';
import type { Store, User } from '../store';
import type { StudySession } from './records';

/** Days until a card comes again, by how often it was known in a row. */
const PAUSES = [1, 2, 4, 7, 15, 30, 60];
const DAY = 24 * 3600_000;

export type Study = ReturnType<typeof openStudy>;

/** What learners have studied with cards and gaps, and what they know of it. */
export function openStudy(store: Store, contents: Contents, lessons: Lessons) {
  const { studySessions, cardStates, flashcards, favorites, together } = store;

  function noteCard(user_id: number, { flashcard_id, result }: FlashcardAnswerRecord) {
    const card = flashcards.get(flashcard_id);
    if (!card || result === 'skip') return [];
    const before = cardStates.first({ user_id, flashcard_id });
    const streak = result === 'known' ? (before?.streak ?? 0) + 1 : 0;
    const days = PAUSES[Math.min(streak, PAUSES.length - 1)] ?? 1;
    const next_review_at = new Date(Date.now() + days * DAY).toISOString();
    const state = {
      user_id,
      flashcard_id,
      content_id: card.content_id,
      last_result: result,
      streak,
      next_review_at,
    };
    const kept = before ? cardStates.change(before.id, state) : cardStates.add(state);
    if (kept)
      cardStates.change(kept.id, { unknown_at: result === 'known' ? null : (kept.unknown_at ?? now()) });
    return [{ flashcard_id, next_review_at }];
  }

  contents.owns({
    copy() {},
    remove({ id: content_id }) {
      cardStates.removeWhere({ content_id });
      favorites.removeWhere({ content_id });
    },
  });

  return {
    report: (user: User, round: Omit<StudySession, 'id' | 'created_at'>, cards: FlashcardAnswerRecord[]) =>
      together(() => {
        const { content_id, node_id, is_completed: isDone, total_count, score } = round;
        const session = studySessions.add({ ...round, created_at: now() });
        const flashcard_srs = cards.flatMap((card) => noteCard(user.id, card));
        const answered = round.correct_count + round.wrong_count;
        const percent = Math.round((100 * Math.min(answered, total_count)) / Math.max(total_count, 1));
        if (node_id && content_id && (isDone || answered))
          lessons.studyContent(user, node_id, content_id, { isDone, percent, score });
        return { session, flashcard_srs };
      }),

    /** The cards marked as unknown, the newest mark first. */
    unknown: (user: User, content_id: number | undefined) =>
      cardStates
        .where({ user_id: user.id, content_id, last_result: 'unknown' }, { by: 'unknown_at', newest: true })
        .map(({ id, flashcard_id, content_id, unknown_at }) => ({
          id,
          flashcard_id,
          content_id,
          created_at: unknown_at ?? undefined,
        })),

    groupProgress(user: User, content_id: number): FlashcardGroupProgress[] {
      const groups = new Map(flashcards.where({ content_id }).map(({ id, group_id }) => [id, group_id]));
      const progress = new Map<number | null, FlashcardGroupProgress>();
      for (const { flashcard_id, last_result } of cardStates.where({ user_id: user.id, content_id })) {
        const group_id = groups.get(flashcard_id) ?? null;
        const group = progress.get(group_id) ?? { group_id, studied_count: 0, mastered_count: 0 };
        group.studied_count++;
        if (last_result === 'known') group.mastered_count++;
        progress.set(group_id, group);
      }
      return [...progress.values()];
    },
  };
}

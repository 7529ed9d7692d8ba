import type { PoolCard } from '@/lib/api/study-items';
import type { FlashcardAnswerRecord, FlashcardGroupProgress } from '@/lib/api/study-records';
import { percent } from '@/lib/percent';
import { endOfDay } from '../china-time';
import { DAY, now } from '../clock';
import type { Lessons } from '../courses/lessons';
import type { Contents } from '../library/contents';
import type { Store, User } from '../store';
import type { Favorite, StudySession } from './records';

/** Days until a card comes again, by how often it was known in a row. */
const PAUSES = [1, 2, 4, 7, 15, 30, 60];
/** Such titles stand over words to learn by heart. */
const IS_VOCABULARY = /单词|词汇/;

export type Study = ReturnType<typeof openStudy>;

/** What learners have studied with cards and gaps, and what they know of it. */
export function openStudy(store: Store, contents: Contents, lessons: Lessons) {
  const { studySessions, cardStates, flashcards, favorites, together } = store;

  /** Notes the answers to cards of one deck, and tells when each of them comes again. */
  function noteCards(
    { user_id, content_id, created_at }: Omit<StudySession, 'id'>,
    answers: FlashcardAnswerRecord[],
  ) {
    const results = new Map(answers.map(({ flashcard_id, result }) => [flashcard_id, result]));
    const cards = flashcards.where({ id: [...results.keys()], content_id: content_id ?? 0 });
    const known = cardStates.where({ user_id, flashcard_id: cards.map(({ id }) => id) });
    const states = new Map(known.map((state) => [state.flashcard_id, state]));
    return cards.flatMap(({ id: flashcard_id, content_id }) => {
      const last_result = results.get(flashcard_id);
      if (!last_result || last_result === 'skip') return [];
      const before = states.get(flashcard_id);
      // A round that was studied without a connection may arrive after a later one.
      if (before?.reviewed_at && before.reviewed_at > created_at)
        return [{ flashcard_id, next_review_at: before.next_review_at }];
      const isKnown = last_result === 'known';
      // Who knows it still on the same evening needn't know it for longer.
      const early = isKnown && before && before.next_review_at > endOfDay(created_at) ? before : undefined;
      const streak = early?.streak ?? (isKnown ? (before?.streak ?? 0) + 1 : 0);
      const days = PAUSES[Math.min(streak, PAUSES.length - 1)] ?? 1;
      const next_review_at =
        early?.next_review_at ?? new Date(Date.parse(created_at) + days * DAY).toISOString();
      const unknown_at = isKnown ? null : (before?.unknown_at ?? created_at);
      const state = {
        user_id,
        flashcard_id,
        content_id,
        last_result,
        streak,
        next_review_at,
        unknown_at,
        reviewed_at: created_at,
      };
      if (before) cardStates.change(before.id, state);
      else cardStates.add(state);
      return [{ flashcard_id, next_review_at }];
    });
  }

  /** The cards of a deck as their turn comes: those to review, then new ones, then those that can wait. */
  function inTurn<Card extends { id: number }>({ id: user_id }: User, content_id: number, cards: Card[]) {
    const states = cardStates.where({ user_id, content_id });
    const reviews = new Map(states.map((state) => [state.flashcard_id, state.next_review_at]));
    const today = endOfDay(now());
    function turnOf({ id }: Card) {
      const review = reviews.get(id);
      if (!review) return 1;
      return review <= today ? 0 : 2;
    }
    return cards.toSorted((one, other) => turnOf(one) - turnOf(other));
  }

  /** How far a round has brought the learner with its content. One of cards may have been of a chapter alone. */
  function reached(round: Omit<StudySession, 'id'>, answers: FlashcardAnswerRecord[]) {
    const { user_id, content_id, total_count, correct_count, wrong_count, is_completed: isDone } = round;
    const deck = flashcards.where({ content_id: content_id ?? 0 }).map(({ id }) => id);
    if (!deck.length)
      return { isDone, percent: Math.min(100, percent(correct_count + wrong_count, total_count)) };
    const known = cardStates.where({ user_id, flashcard_id: deck }).map((state) => state.flashcard_id);
    const seen = new Set([...known, ...answers.map(({ flashcard_id }) => flashcard_id)]);
    return {
      isDone: isDone && deck.every((id) => seen.has(id)),
      percent: percent(known.length, deck.length),
    };
  }

  /** The decks with cards that are marked as unknown, and how many there are in each. */
  function unknownIn(user: User, content_id?: number) {
    const marked = { user_id: user.id, content_id, last_result: 'unknown' as const };
    const counts = cardStates.countBy('content_id', marked);
    return contents.open(user, [...counts.keys()]).map(({ id, title }) => {
      return { id, title, count: counts.get(id) ?? 0 };
    });
  }

  /** What the learner has starred, the newest first. A card whose deck can't be opened can't be shown. */
  function starred(user: User, wanted: Partial<Pick<Favorite, 'item_type' | 'content_id'>> = {}) {
    const found = favorites.where({ user_id: user.id, ...wanted }, { newest: true });
    const decks = contents.open(
      user,
      found.flatMap(({ content_id }) => content_id ?? []),
    );
    const titles = new Map<number | null, string>(decks.map(({ id, title }) => [id, title]));
    return found
      .filter(({ content_id }) => !content_id || titles.has(content_id))
      .map((favorite) => ({ ...favorite, content_title: titles.get(favorite.content_id) }));
  }

  contents.owns({
    copy() {},
    remove(content_id) {
      cardStates.removeWhere({ content_id });
      favorites.removeWhere({ content_id });
    },
  });

  return {
    inTurn,
    starred,
    /** What is told of a round later takes the place of what was told `earlier`. */
    report: (
      user: User,
      round: Omit<StudySession, 'id'>,
      cards: FlashcardAnswerRecord[],
      earlier?: StudySession,
    ) =>
      together(() => {
        const { content_id, score, is_completed, correct_count, wrong_count } = round;
        const session = (earlier && studySessions.change(earlier.id, round)) ?? studySessions.add(round);
        const flashcard_srs = noteCards(round, cards);
        if (content_id && (is_completed || correct_count + wrong_count))
          lessons.studyContent(user, content_id, { ...reached(round, cards), score, at: round.created_at });
        return { session, flashcard_srs };
      }),

    /** What a learner has answered lately, the newest first, to be asked again at random. */
    pool(user: User, limit: number): PoolCard[] {
      const states = cardStates.where(
        { user_id: user.id },
        { by: 'reviewed_at', newest: true, limit: Math.max(limit, 1) },
      );
      const cards = new Map(
        flashcards
          .where({ id: states.map(({ flashcard_id }) => flashcard_id) })
          .map((card) => [card.id, card]),
      );
      const decks = new Map(
        store.contents
          .where({ id: states.map(({ content_id }) => content_id) })
          .map((content) => [content.id, content]),
      );
      const groups = new Map(
        store.flashcardGroups.where({ content_id: [...decks.keys()] }).map(({ id, title }) => [id, title]),
      );
      return states.flatMap(({ flashcard_id }): PoolCard[] => {
        const card = cards.get(flashcard_id);
        const deck = decks.get(card?.content_id ?? 0);
        if (!card || !deck || !contents.isOpen(user, deck.id)) return [];
        const { id, content_id: contentId, group_id: groupId, front, back, hint, explanation } = card;
        const group = groupId ? groups.get(groupId) : undefined;
        const place = { id, flashcardId: id, contentId, groupId, sourceTitle: group ?? deck.title };
        const isWord =
          deck.content_format === 'wordbook' || IS_VOCABULARY.test(`${deck.title}${group ?? ''}`);
        return isWord
          ? [{ ...place, kind: 'word', word: front, phonetic: hint, meaning: back, example: explanation }]
          : [{ ...place, kind: 'flashcard', question: front, answer: back }];
      });
    },

    /** The cards marked as unknown, the newest mark first. */
    unknown(user: User, content_id: number | undefined, slice: { limit: number; offset: number }) {
      const titles = new Map(unknownIn(user, content_id).map(({ id, title }) => [id, title]));
      return cardStates
        .where(
          { user_id: user.id, content_id: [...titles.keys()], last_result: 'unknown' },
          { ...slice, by: 'unknown_at', newest: true },
        )
        .map(({ id, flashcard_id, content_id, unknown_at }) => ({
          id,
          flashcard_id,
          content_id,
          content_title: titles.get(content_id),
          created_at: unknown_at ?? undefined,
        }));
    },
    countUnknown: (user: User, content_id?: number) =>
      unknownIn(user, content_id).reduce((sum, { count }) => sum + count, 0),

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

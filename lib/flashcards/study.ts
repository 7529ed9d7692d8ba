import type { Flashcard } from '@/lib/api/study-items';
import { hiddenContent, preloadHiddenContent, targetKey } from '@/lib/hidden-content';
import { logger } from '@/lib/logger';
import { createStore } from '@/lib/store';
import { goOnWith, isOnlyLook, studiedUntilNow, studyTime } from '@/lib/study/clock';
import { keepRound } from '@/lib/study/kept-round';
import { keepStudySession, reportStudySession, type StudySessionInput } from '@/lib/study/report';
import { tracker } from '@/lib/tracking/tracker';
import { type KeptRound, keptOf, roundFrom } from './kept-round';
import {
  type AnswerResult,
  answerCard,
  answerRecords,
  beginRound,
  countAnswers,
  type FlashcardRound,
  inDeckOrder,
  leaveOut,
  moveTo,
  unknownCards,
} from './round';

/** A deck or one of its chapters, the lesson from which it was opened, and who studies it. */
export type StudySource = {
  learnerId: number | null;
  contentId: number;
  groupId: number | null;
  nodeId: number | null;
  courseId: number | null;
};

const log = (text: string, ...values: unknown[]) => logger.warn(`[FlashcardSession] ${text}`, ...values);

/** The rounds that one visit to a deck takes. Each is reported once: when it ends, or when the learner leaves it. */
export function createFlashcardStudy({ learnerId, contentId, groupId, nodeId, courseId }: StudySource) {
  const state = createStore(beginRound([], studyTime()));
  const kept = keepRound<KeptRound>({ learnerId, contentId, groupId });
  let deck: Flashcard[] = [];

  const lesson = { node_id: nodeId ?? undefined, course_id: courseId ?? undefined };
  /** What the learner does, in difference to what comes by itself. */
  function go(round: FlashcardRound) {
    state.set({ ...round, clock: goOnWith(round.clock, studyTime()) });
    kept.keep(keptOf(state.get()));
    if (isLeftUntold()) keepStudySession(sessionOf(false));
  }
  /** Whoever leaves now has studied, and the server doesn't know of it. */
  function isLeftUntold() {
    const { completed, clock, answers } = state.get();
    return !completed && !isOnlyLook(clock.took, answers.size);
  }
  const leaveOutHidden = () =>
    state.set(leaveOut(state.get(), ({ id }) => hiddenContent.get().has(targetKey('flashcard', id))));

  function sessionOf(isCompleted: boolean): StudySessionInput {
    const round = state.get();
    const { knownCount, unknownCount } = countAnswers(round);
    return {
      round: round.name,
      learnerId,
      contentId,
      nodeId,
      courseId,
      sessionType: 'flashcard',
      sessionSource: 'review',
      totalCount: isCompleted ? round.cards.length : round.answers.size,
      correctCount: knownCount,
      wrongCount: unknownCount,
      isCompleted,
      ...studiedUntilNow(round.clock.took),
      flashcardDetail: round.answers.size ? answerRecords(round) : undefined,
    };
  }
  function report(isCompleted: boolean) {
    const session = sessionOf(isCompleted);
    tracker.trackStudyEnd('flashcard', session.took, {
      content_id: contentId,
      ...lesson,
      total_count: session.totalCount,
      correct_count: session.correctCount,
      wrong_count: session.wrongCount,
      is_completed: isCompleted,
    });
    return reportStudySession(session, isCompleted ? 'Flashcard:complete' : 'Flashcard:exit');
  }

  function leave() {
    const { answers, clock, completed } = state.get();
    kept.leave(completed || !answers.size);
    const { took } = clock;
    const answered = answers.size;
    log('beforeRemove（离开闪卡页）', {
      contentId,
      completed,
      answered,
      durationSec: Math.round(took / 1000),
    });
    if (completed) log('跳过上报：本轮已上报过');
    else if (isLeftUntold()) report(false);
    else log('跳过上报：未答题且停留 <30s（不记会话）');
  }

  return {
    state,
    /** Answers what to do when the learner leaves. */
    enter() {
      preloadHiddenContent();
      const stop = hiddenContent.subscribe(leaveOutHidden);
      return () => {
        stop();
        leave();
      };
    },
    /** What is being studied stays, whatever is loaded again. Else the learner goes on with the round that they `left`. */
    open(cards: Flashcard[], left: unknown = null) {
      if (state.get().cards.length) return;
      deck = cards;
      const begun = roundFrom(kept.find(left), cards);
      state.set(begun ?? beginRound(cards, studyTime()));
      leaveOutHidden();
      if (begun) return;
      const place = { content_id: contentId, ...lesson, group_id: groupId ?? undefined };
      tracker.trackStudyStart('flashcard', { ...place, card_count: cards.length });
    },
    /** Answers when the card should come again, if it ended the round and the server says so. */
    async answer(result: AnswerResult) {
      const { cards, currentIndex, completed } = state.get();
      go(answerCard(state.get(), result));
      if (completed || !state.get().completed) return;
      const session = await report(true);
      // Begun anew meanwhile, the round on the screen is another.
      if (!state.get().completed) return;
      const reviews = session?.flashcard_srs ?? [];
      return reviews.find(({ flashcard_id }) => flashcard_id === cards[currentIndex]?.id)?.next_review_at;
    },
    goTo: (place: number) => go(moveTo(state.get(), place)),
    flip: () => go({ ...state.get(), isFlipped: !state.get().isFlipped }),
    /** As it turns by itself. */
    showBack: () => state.set({ ...state.get(), isFlipped: true }),
    showFront: () => state.set({ ...state.get(), isFlipped: false }),
    retryAll() {
      go(beginRound(inDeckOrder(deck), studyTime()));
      leaveOutHidden();
    },
    retryUnknown() {
      const cards = unknownCards(state.get());
      if (cards.length) go(beginRound(cards, studyTime()));
    },
  };
}

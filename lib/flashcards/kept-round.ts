import type { Flashcard } from '@/lib/api/study-items';
import { beginClock, studyTime } from '@/lib/study/clock';
import type { AnswerResult, FlashcardRound } from './round';

/** A round as the device keeps it, without its cards. */
export type KeptRound = Pick<FlashcardRound, 'name' | 'currentIndex' | 'completed'> & {
  ids: number[];
  answers: [place: number, result: AnswerResult][];
  /** Until the last answer, in milliseconds. */
  took: number;
};

export const keptOf = ({
  name,
  cards,
  answers,
  clock,
  currentIndex,
  completed,
}: FlashcardRound): KeptRound => ({
  name,
  ids: cards.map(({ id }) => id),
  answers: [...answers],
  took: clock.took,
  currentIndex,
  completed,
});

/** The round goes on, if all of its cards are still there. */
export function roundFrom(kept: KeptRound | null, deck: Flashcard[]): FlashcardRound | undefined {
  if (!kept) return;
  const { ids, answers, took, ...rest } = kept;
  const cardOf = new Map(deck.map((card) => [card.id, card]));
  const cards = ids.flatMap((id) => cardOf.get(id) ?? []);
  if (cards.length < ids.length) return;
  return {
    ...rest,
    cards,
    isFlipped: false,
    answers: new Map(answers),
    clock: beginClock(studyTime(), took),
  };
}

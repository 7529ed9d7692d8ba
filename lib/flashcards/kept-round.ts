import type { Flashcard } from '@/lib/api/study-items';
import { openVisit } from '@/lib/platform/visit';
import { beginClock, studyTime } from '@/lib/study/clock';
import type { AnswerResult, FlashcardRound } from './round';

type Kept = Pick<FlashcardRound, 'name' | 'currentIndex' | 'completed'> & {
  ids: number[];
  answers: [place: number, result: AnswerResult][];
  /** Until the last answer, in milliseconds. */
  took: number;
};

/** Keeps the round on a page for its reload, until the learner leaves it. */
export function keptRounds() {
  let visit: ReturnType<typeof openVisit<Kept | null>> | undefined;
  return {
    /** The round that was on the page before it was loaded anew, if all of its cards are still there. */
    find(deck: Flashcard[]): FlashcardRound | undefined {
      const earlier = openVisit<Kept | null>();
      const cardOf = new Map(deck.map((card) => [card.id, card]));
      if (!earlier.kept) return;
      const { ids, answers, took, ...rest } = earlier.kept;
      const cards = ids.flatMap((id) => cardOf.get(id) ?? []);
      if (cards.length < ids.length) return;
      visit = earlier;
      const clock = beginClock(studyTime(), took);
      return { ...rest, cards, isFlipped: false, answers: new Map(answers), clock };
    },
    keep({ name, cards, answers, clock, currentIndex, completed }: FlashcardRound) {
      // Only by now is the page surely under its own address.
      visit ??= openVisit<Kept | null>();
      const ids = cards.map(({ id }) => id);
      visit.keep({ name, ids, answers: [...answers], took: clock.took, currentIndex, completed });
    },
    forget: () => visit?.keep(null),
  };
}

import type { Flashcard } from '@/lib/api/study-items';
import type { FlashcardAnswerRecord } from '@/lib/api/study-records';
import { newName } from '@/lib/shelf';
import { beginClock, type StudyClock } from '@/lib/study/clock';

export type AnswerResult = FlashcardAnswerRecord['result'];
/** Turning cards, both sides at once, or cards read aloud. */
export type StudyMode = 'normal' | 'memorize' | 'listen';

/** A round as the learner has it before them. The functions below give the round that follows; none changes one. */
export type FlashcardRound = {
  name: string;
  cards: Flashcard[];
  currentIndex: number;
  isFlipped: boolean;
  /** The latest answer at each place; what was answered last comes last. */
  answers: ReadonlyMap<number, AnswerResult>;
  /** The card at the last place was answered, whatever happened at the others. */
  completed: boolean;
  clock: StudyClock;
};

export const beginRound = (cards: Flashcard[], now: number): FlashcardRound => ({
  name: newName(),
  cards,
  currentIndex: 0,
  isFlipped: false,
  answers: new Map(),
  completed: false,
  clock: beginClock(now),
});

/** Goes on to the next card, or ends the round. */
export function answerCard(round: FlashcardRound, result: AnswerResult): FlashcardRound {
  const { cards, currentIndex, completed } = round;
  if (completed || !cards[currentIndex]) return round;
  const others = [...round.answers].filter(([place]) => place !== currentIndex);
  const answers = new Map([...others, [currentIndex, result]]);
  if (currentIndex === cards.length - 1) return { ...round, answers, completed: true };
  return { ...round, answers, currentIndex: currentIndex + 1, isFlipped: false };
}

export const moveTo = (round: FlashcardRound, place: number): FlashcardRound =>
  round.cards[place] ? { ...round, currentIndex: place, isFlipped: false } : round;

/** Without the cards that the learner has hidden; whoever is at one goes on to the next. */
export function leaveOut(round: FlashcardRound, isHidden: (card: Flashcard) => boolean): FlashcardRound {
  const places = [...round.cards.keys()].filter((place) => !isHidden(round.cards[place] as Flashcard));
  if (places.length === round.cards.length) return round;
  const newPlaces = new Map(places.map((place, at) => [place, at]));
  const answers = [...round.answers].flatMap(([place, result]) => {
    const at = newPlaces.get(place);
    return at === undefined ? [] : [[at, result] as const];
  });
  const next = places.findIndex((place) => place >= round.currentIndex);
  return {
    ...round,
    cards: places.flatMap((place) => round.cards[place] ?? []),
    answers: new Map(answers),
    currentIndex: next < 0 ? Math.max(places.length - 1, 0) : next,
    isFlipped: round.isFlipped && places[next] === round.currentIndex,
  };
}

export function countAnswers({ answers }: FlashcardRound) {
  const results = [...answers.values()];
  const count = (wanted: AnswerResult) => results.filter((result) => result === wanted).length;
  return { knownCount: count('known'), unknownCount: count('unknown') };
}

export const unknownCards = ({ cards, answers }: FlashcardRound) =>
  [...answers].flatMap(([place, result]) => (result === 'unknown' ? (cards[place] ?? []) : []));

/** In the order in which they were given. */
export const answerRecords = ({ cards, answers }: FlashcardRound): FlashcardAnswerRecord[] =>
  [...answers].flatMap(([card_index, result]) => {
    const card = cards[card_index];
    return card ? { flashcard_id: card.id, result, card_index } : [];
  });

export const inDeckOrder = (cards: Flashcard[]) =>
  cards.toSorted((one, other) => (one.sort_order ?? 0) - (other.sort_order ?? 0));

/** What is read of a card. */
export function spokenText({ front, back }: Pick<Flashcard, 'front' | 'back'>) {
  const sides = [front, back].map((side) => side.trim()).filter(Boolean);
  return sides.join('。答案：');
}

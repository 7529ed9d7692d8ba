import type { FlashcardAnswerRecord } from '@/lib/api/study-records';
import { grouped } from '@/lib/grouped';
import { reportStudySession, type StudySessionInput } from '@/lib/study/report';
import type { ReviewCard } from './deck';

export type Rating = 'forgot' | 'ok' | 'good' | 'skip';
export type Rated = { card: ReviewCard; rating: Rating; took: number };

const RESULTS: Record<Rating, FlashcardAnswerRecord['result']> = {
  forgot: 'unknown',
  ok: 'unknown',
  good: 'known',
  skip: 'skip',
};

export const tally = (rated: Rated[], wanted: Rating) =>
  rated.filter(({ rating }) => rating === wanted).length;

type Session = StudySessionInput;
type Told = Pick<Session, 'round' | 'learnerId' | 'isCompleted'> & { endedAt: number };

/** What is told of a round, for each deck that its cards are from. Samples are from none. */
export function sessionsOf(rated: Rated[], { endedAt, ...told }: Told) {
  const real = rated.filter(({ card }) => card.flashcardId && card.contentId);
  return [...grouped(real, ({ card }) => card.contentId ?? 0)].map(([contentId, answers]): Session => {
    const records = answers.map(({ card, rating, took }, card_index) => ({
      flashcard_id: card.flashcardId ?? 0,
      result: RESULTS[rating],
      card_index,
      time_spent_ms: took,
    }));
    const took = answers.reduce((sum, { took }) => sum + took, 0);
    const countOf = (wanted: string) => records.filter(({ result }) => result === wanted).length;
    return {
      ...told,
      contentId,
      startedAt: endedAt - took,
      took,
      sessionType: 'flashcard',
      sessionSource: 'random_recite',
      totalCount: records.length,
      correctCount: countOf('known'),
      wrongCount: countOf('unknown'),
      skipCount: countOf('skip'),
      flashcardDetail: records,
    };
  });
}

/** How long anybody waits for word that a round has arrived. */
const PATIENCE = 8000;

/** One after the other. Answers those that the server doesn't have yet; they can be sent again. */
export async function reportAll(sessions: Session[]) {
  const send = async (all: Session[]) => {
    const left: Session[] = [];
    for (const session of all) if (!(await reportStudySession(session, 'RandomRecite'))) left.push(session);
    return left;
  };
  // One that got lost takes the next ones with it, and may have arrived with them after all.
  const sending = send(sessions).then((left) => (left.length ? send(left) : left));
  // What is late is sent all the same, by itself.
  const late = new Promise<Session[]>((resolve) => setTimeout(() => resolve(sessions), PATIENCE));
  return Promise.race([sending, late]);
}

import type { RecentPracticeSession } from '@/lib/api/practice-sessions';
import { type Shown, without } from '../shown';
import type { Store } from '../store';
import type { Paper, Round } from './records';

/** An exam that shows no answers tells nothing of them before it is handed in. */
export function isSecret({ papers }: Store, { practice_mode, is_completed }: Round) {
  const [, paper] = /^exam_(\d+)$/.exec(practice_mode) ?? [];
  return !is_completed && paper !== undefined && papers.get(Number(paper))?.hides_answers === true;
}

/** When the time of an exam is over; null without a time limit. */
export const endOf = ({ created_at, exam_duration_seconds }: Round) =>
  exam_duration_seconds
    ? new Date(Date.parse(created_at) + exam_duration_seconds * 1000).toISOString()
    : null;

/** Its time was over, and nobody was there to hand it in. */
export const endedByItself = (round: Round) =>
  round.is_completed && round.finished_at !== null && round.finished_at === endOf(round);

/** An exam begins with more than a look. */
export const isBegun = ({ answers }: Store, { id: round_id, duration_seconds }: Round) =>
  duration_seconds > 0 || answers.first({ round_id }) !== undefined;

/** The exam of a paper that was begun and has yet to be handed in. */
export const examOn = (store: Store, { id, user_id, bank_id }: Paper) =>
  store.rounds
    .where({ user_id, bank_id, practice_mode: `exam_${id}`, finished_at: null })
    .find((round) => isBegun(store, round));

/** It was handed in as an exam. */
export const hasResult = ({ rounds }: Store, { id, user_id, bank_id }: Paper) =>
  rounds.first({ user_id, bank_id, practice_mode: `exam_${id}`, is_completed: true }) !== undefined;

/** Rounds with what was answered in them. */
export function listedRounds(store: Store, rounds: Round[]): Shown<RecentPracticeSession>[] {
  const { answers } = store;
  const round_id = rounds.map(({ id }) => id);
  const answered = answers.countBy('round_id', { round_id });
  const correct = answers.countBy('round_id', { round_id, is_correct: true });
  const wrong = answers.countBy('round_id', { round_id, is_correct: false });
  return rounds.map((round) => {
    const { id: session_id, ...shown } = without(round, 'spent', 'user_id');
    const told = (counts: typeof correct) => (isSecret(store, round) ? 0 : (counts.get(session_id) ?? 0));
    return {
      ...shown,
      session_id,
      answered_count: answered.get(session_id) ?? 0,
      correct_count: told(correct),
      wrong_count: told(wrong),
    };
  });
}

import type { RecentPracticeSession } from '@/lib/api/practice-sessions';
import { type Shown, without } from '../shown';
import type { Store } from '../store';
import type { Paper, Round } from './records';

/** An exam that shows no answers tells nothing of them before it is handed in. */
export function isSecret({ papers }: Store, { practice_mode, is_completed }: Round) {
  const [, paper] = /^exam_(\d+)$/.exec(practice_mode) ?? [];
  return !is_completed && paper !== undefined && papers.get(Number(paper))?.hides_answers === true;
}

/** Its exam was begun, by more than a look, and has yet to be handed in. */
export const isBeingTaken = ({ rounds, answers }: Store, { id, user_id, bank_id }: Paper) =>
  rounds
    .where({ user_id, bank_id, practice_mode: `exam_${id}`, finished_at: null })
    .some((round) => round.duration_seconds > 0 || answers.first({ round_id: round.id }));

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

import type { RecentPracticeSession } from '@/lib/api/practice-sessions';
import { type Shown, without } from '../shown';
import type { Store } from '../store';
import type { Round } from './records';

/** Rounds with what was answered in them. */
export function listedRounds({ answers }: Store, rounds: Round[]): Shown<RecentPracticeSession>[] {
  const round_id = rounds.map(({ id }) => id);
  const answered = answers.countBy('round_id', { round_id });
  const correct = answers.countBy('round_id', { round_id, is_correct: true });
  return rounds.map(({ id, ...round }) => {
    const answered_count = answered.get(id) ?? 0;
    const correct_count = correct.get(id) ?? 0;
    const wrong_count = answered_count - correct_count;
    return {
      ...without(round, 'spent', 'user_id'),
      session_id: id,
      answered_count,
      correct_count,
      wrong_count,
    };
  });
}

import { now } from '../clock';
import { eachAlone, ifPossible } from '../patience';
import type { Store } from '../store';
import { studiedSeconds, timesAfter } from '../study/round-times';
import type { Marking } from './marking';
import type { Round } from './records';
import { endOf, isBegun } from './rounds';

const SECOND = 1000;
const TICK = 5 * SECOND;
/** Whoever is there at the end hands in by themselves, and their clock may be a little behind. */
const GRACE = 10 * SECOND;

/** Hands in the exams whose time is over, wherever their learners are. */
export function openExams(store: Store, marking: Marking) {
  const { rounds, users } = store;
  /** Milliseconds until it is handed in here. */
  const timeLeft = (round: Round) => Date.parse(endOf(round) ?? '') + GRACE - Date.now();

  function end(round: Round) {
    const { exam_duration_seconds, updated_at } = round;
    // Until the learner was there last.
    const studied = Math.max(studiedSeconds(round), marking.answeringSeconds(round));
    const user = users.get(round.user_id);
    // One that was only looked at is no exam.
    if (!user || !isBegun(store, round)) return rounds.change(round.id, { finished_at: updated_at });
    const finished_at = endOf(round) ?? now();
    const ended = {
      is_completed: true,
      finished_at,
      updated_at: finished_at,
      duration_seconds: exam_duration_seconds ?? 0,
      spent: timesAfter(round, studied, updated_at),
    };
    marking.handIn(user, round, ended, finished_at);
  }
  const handInOverdue = () =>
    eachAlone(
      rounds
        .where({ finished_at: null }, { by: 'practice_mode', since: 'exam', until: 'exam_~' })
        .filter((round) => timeLeft(round) <= 0),
      end,
    );
  const clock = setInterval(() => ifPossible(handInOverdue), TICK);
  clock.unref();

  return {
    handInOverdue,
    /** In how many seconds an exam has surely been handed in; null without a time limit. */
    secondsLeft: (round: Round) => (endOf(round) ? Math.max(SECOND, timeLeft(round) + TICK) / SECOND : null),
    close: () => clearInterval(clock),
  };
}

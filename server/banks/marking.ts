import { percent } from '@/lib/percent';
import { judgeAnswer } from '@/lib/practice/questions';
import { LONGEST_PAUSE } from '@/lib/study/pause';
import type { Lessons } from '../courses/lessons';
import type { Store, User } from '../store';
import type { Answer, Item, Round } from './records';
import { isSecret } from './rounds';

type Judged = Answer['is_correct'];
type Verdict = { is_correct: Judged; answered_at: string };

export type Marking = ReturnType<typeof openMarking>;

/** Judges what was answered, and notes what that tells of its learner. */
export function openMarking(store: Store, lessons: Lessons) {
  /** An exam's clock runs on while nobody is there, so the time studied is that spent on its answers. */
  const answeringSeconds = ({ id: round_id }: Round) =>
    Math.round(
      store.answers
        .where({ round_id })
        .reduce((sum, { time_spent_ms }) => sum + Math.min(time_spent_ms, LONGEST_PAUSE), 0) / 1000,
    );

  function judge(item: Item, answer: string, selfAssessed: Judged | undefined, isHandedIn: boolean): Judged {
    const verdict = judgeAnswer(item, answer, selfAssessed, isHandedIn);
    return verdict ? verdict === 'correct' : null;
  }
  function noteVerdict({ id: user_id }: User, item: Item, { is_correct, answered_at }: Verdict) {
    const { id: item_id, bank_id, group_id } = item;
    const verdict = { user_id, bank_id, group_id, item_id, is_correct, answered_at };
    const last = store.lastVerdicts.first({ item_id, user_id });
    const hasNewer = last?.is_correct !== null && (last?.answered_at ?? '') > answered_at;
    if (!last) store.lastVerdicts.add(verdict);
    else if (is_correct !== null && !hasNewer) store.lastVerdicts.change(last.id, verdict);
  }
  /** Judges what its learner hasn't, and notes this, or all verdicts of an exam that has told none before. */
  function judgeRest(user: User, round: Round, at: string) {
    const wasSecret = isSecret(store, round);
    const given = store.answers.where({ round_id: round.id });
    const items = new Map(
      store.bankItems.where({ id: given.map(({ item_id }) => item_id) }).map((item) => [item.id, item]),
    );
    for (const { id, item_id, selected_answer, is_correct, answered_at } of given) {
      const item = items.get(item_id);
      if (!item || (is_correct !== null && !wasSecret)) continue;
      const judged = is_correct ?? judge(item, selected_answer, null, true);
      if (judged !== is_correct) store.answers.change(id, { is_correct: judged });
      noteVerdict(user, item, { is_correct: judged, answered_at: answered_at ?? at });
    }
  }

  /** Notes how far the round has brought its learner with the quiz whose questions it asks. */
  function noteStudied(user: User, { bank_id, total_count, is_completed }: Round, at: string) {
    const content_id = store.banks.get(bank_id)?.content_id;
    const answered = content_id ? store.lastVerdicts.count({ user_id: user.id, bank_id }) : 0;
    if (!content_id || !answered) return;
    const count = store.bankItems.count({ bank_id });
    const isDone = is_completed && Math.max(total_count, answered) >= count;
    lessons.studyContent(user, content_id, { isDone, percent: percent(answered, count), at });
  }

  return {
    answeringSeconds,
    judge,
    noteVerdict,
    noteStudied,
    /** Ends a round with what was answered in it. */
    handIn: (user: User, round: Round, end: Partial<Round>, at: string) =>
      store.together(() => {
        judgeRest(user, round, at);
        noteStudied(user, { ...round, ...end }, at);
        return store.rounds.change(round.id, end) ?? round;
      }),
  };
}

import type { PracticeResumePayload, RecentPracticeSession } from '@/lib/api/practice-sessions';
import { judgeAnswer } from '@/lib/practice/questions';
import type { Round } from '../banks/records';
import type { Context } from '../context';
import { gone, sliceOf } from '../route';
import { now, type User } from '../store';

const idOf = (value: unknown) => Number(value) || null;
const countOf = (value: unknown) => Math.max(0, Math.floor(Number(value)) || 0);

export function practiceSessionRoutes({ route, store, banks }: Context) {
  function listed(rounds: Round[]): RecentPracticeSession[] {
    const round_id = rounds.map(({ id }) => id);
    const answered = store.answers.countBy('round_id', { round_id });
    const correct = store.answers.countBy('round_id', { round_id, is_correct: true });
    return rounds.map(({ id, user_id: _, ...round }) => {
      const answered_count = answered.get(id) ?? 0;
      const correct_count = correct.get(id) ?? 0;
      const wrong_count = answered_count - correct_count;
      return { ...round, session_id: id, answered_count, correct_count, wrong_count };
    });
  }
  const shown = (round: Round) => listed([round])[0];

  function own(user: User, bank_id: number, id: number) {
    const round = store.rounds.get(id);
    return round?.user_id === user.id && round.bank_id === bank_id ? round : gone('练习记录不存在');
  }

  /** What a learner has done since; one late message takes nothing back. */
  function progress(round: Round, sent: Record<string, unknown>) {
    return {
      duration_seconds: Math.max(round.duration_seconds, countOf(sent.duration_seconds)),
      last_question_id: idOf(sent.last_question_id) ?? round.last_question_id,
      last_question_index: countOf(sent.last_question_index ?? round.last_question_index),
      updated_at: now(),
    };
  }

  function resumed(round: Round | undefined): PracticeResumePayload | null {
    const session = round && shown(round);
    if (!session) return null;
    const answer_records = store.answers
      .where({ round_id: session.session_id })
      .map(({ question_index, selected_answer, is_correct }) => ({
        question_index,
        selected_answer,
        is_correct,
      }));
    return { session, answer_records };
  }

  route('POST /question-banks/{bank_id}/practice/sessions/start', ({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    const group_id = idOf(body.group_id);
    const practice_mode = String(body.practice_mode || 'chapter');
    const begun = {
      user_id: user.id,
      bank_id: bank.id,
      group_id,
      practice_mode,
      total_count: countOf(body.total_count),
      last_question_id: idOf(body.entry_item_id),
      last_question_index: 0,
      duration_seconds: 0,
      exam_duration_seconds: idOf(body.exam_duration_seconds),
      is_completed: false,
      created_at: now(),
      updated_at: now(),
      finished_at: null,
    };
    return store.together(() => {
      const { user_id, bank_id } = begun;
      const open = store.rounds.where({ user_id, bank_id, group_id, practice_mode, finished_at: null });
      const unused =
        body.force_new === true ? undefined : open.find(({ id }) => !store.answers.first({ round_id: id }));
      // An abandoned round ended when the learner last worked on it.
      for (const round of open)
        if (round !== unused) store.rounds.change(round.id, { finished_at: round.updated_at });
      return shown((unused && store.rounds.change(unused.id, begun)) ?? store.rounds.add(begun));
    });
  });

  route(
    'POST /question-banks/{bank_id}/practice/sessions/{session_id}/progress',
    ({ user, params, body }) => {
      const round = own(user, params.bank_id, params.session_id);
      return shown((!round.finished_at && store.rounds.change(round.id, progress(round, body))) || round);
    },
  );

  route('POST /question-banks/{bank_id}/practice/sessions/{session_id}/answers', ({ user, params, body }) => {
    const round = own(user, params.bank_id, params.session_id);
    const item = store.bankItems.get(Number(body.question_id));
    if (item?.bank_id !== round.bank_id) return gone('题目不存在或已删除');
    const selected_answer = String(body.selected_answer ?? '');
    const is_correct = judgeAnswer(item, selected_answer, body.self_assessed_correct === true) === 'correct';
    const { id: item_id, bank_id, group_id } = item;

    return store.together(() => {
      const answer = {
        round_id: round.id,
        item_id,
        question_index: countOf(body.question_index),
        selected_answer,
        is_correct,
        time_spent_ms: countOf(body.time_spent_ms),
      };
      const before = store.answers.first({ round_id: round.id, item_id });
      if (before) store.answers.change(before.id, answer);
      else store.answers.add(answer);

      const verdict = { user_id: user.id, bank_id, group_id, item_id, is_correct };
      const last = store.lastVerdicts.first({ item_id, user_id: user.id });
      if (last) store.lastVerdicts.change(last.id, verdict);
      else store.lastVerdicts.add(verdict);

      if (!round.finished_at) store.rounds.change(round.id, { updated_at: now() });
      return shown(round);
    });
  });

  route('POST /question-banks/{bank_id}/practice/sessions/{session_id}/finish', ({ user, params, body }) => {
    const round = own(user, params.bank_id, params.session_id);
    if (round.finished_at) return shown(round);
    const is_completed = body.is_completed !== false;
    const end = { ...progress(round, body), is_completed, finished_at: now() };
    return shown(store.rounds.change(round.id, end) ?? round);
  });

  route.open('GET /question-banks/{bank_id}/practice/sessions/latest', ({ user, params, query }) => {
    const [round] = store.rounds.where(
      {
        user_id: user?.id ?? 0,
        bank_id: params.bank_id,
        group_id: query.group_id === undefined ? undefined : idOf(query.group_id),
        practice_mode: String(query.practice_mode || 'chapter'),
      },
      { by: 'updated_at', newest: true, limit: 1 },
    );
    return resumed(round?.finished_at ? undefined : round);
  });
  route.open('GET /question-banks/{bank_id}/practice/sessions/last-finished', ({ user, params, query }) => {
    const [round] = store.rounds.where(
      {
        user_id: user?.id ?? 0,
        bank_id: params.bank_id,
        // Without a chapter this asks for rounds over the whole bank only.
        group_id: idOf(query.group_id),
        practice_mode: String(query.practice_mode || 'chapter'),
        is_completed: true,
      },
      { by: 'updated_at', newest: true, limit: 1 },
    );
    return resumed(round);
  });

  route.open('GET /question-banks/practice/sessions/recent', ({ user, query }) =>
    listed(
      store.rounds.where(
        { user_id: user?.id ?? 0 },
        { by: 'updated_at', newest: true, ...sliceOf(query, 20) },
      ),
    ),
  );
}

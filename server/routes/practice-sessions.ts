/*
 * Keeps the rounds in which a learner practises a question bank: begins them, takes in progress
 * and answers, ends them and finds the one to resume. Messages can arrive late or out of order, so
 * they are weighed by the time they were done against the times already stored, not by arrival. An
 * answer that comes after the hand-in mostly goes to a separate round beside the original. Changes
 * that belong together run inside store.together.
 */
import type { PracticeResumePayload, RecentPracticeSession as Session } from '@/lib/api/practice-sessions';
import { findItems } from '../banks/finding';
import type { Answer, Round } from '../banks/records';
import { endedByItself, isSecret, listedRounds } from '../banks/rounds';
import { later } from '../clock';
import type { Context } from '../context';
import { gone } from '../refusal';
import type { Sent } from '../sent';
import type { Shown } from '../shown';
import type { User } from '../store';
import { timesAfter } from '../study/round-times';

const LONGEST_ANSWER = 50_000;

export function practiceSessionRoutes({ route, store, banks, marking }: Context) {
  const { answeringSeconds, judge, noteVerdict, noteStudied } = marking;
  // A single round goes through the same listing as many do, so that each route answers with one
  // shape of session.
  const shown = (round: Round) => listedRounds(store, [round])[0] as Shown<Session>;

  // A round of another user or another bank is answered exactly like one that doesn't exist.
  function own(user: User, bank_id: number, id: number) {
    const round = store.rounds.get(id);
    return round?.user_id === user.id && round.bank_id === bank_id ? round : gone('练习记录不存在');
  }

  /** How far a round was `at` that time. A late message never shortens it, nor leads back. */
  function progress(round: Round, body: Sent, at: string) {
    // With 120 seconds stored, a message that says 90 leaves 120.
    const duration_seconds = Math.max(round.duration_seconds, body.count('duration_seconds') ?? 0);
    // In an exam the time studied is taken from answeringSeconds, not from the duration that the
    // client reports.
    const studied = round.exam_duration_seconds ? answeringSeconds(round) : duration_seconds;
    const time = { duration_seconds, spent: timesAfter(round, studied, at) };
    // A round that has ended, or a message older than the last update, still counts for the time
    // but leaves the position alone. A message of exactly the same time does move it.
    if (round.finished_at || at < round.updated_at) return time;
    return {
      ...time,
      last_question_id: body.id('last_question_id') ?? round.last_question_id,
      last_question_index: body.count('last_question_index') ?? round.last_question_index,
      updated_at: at,
    };
  }

  /** Counts questions that were added to a chapter since the round began. */
  function grown(round: Round): Round {
    // The new total is only put on a copy for the answer; nothing is stored. The limit of 0 is
    // enough because just the total is used.
    if (round.practice_mode !== 'chapter') return round;
    const chapter = { group_id: round.group_id ?? undefined };
    return { ...round, total_count: findItems(store, { id: round.bank_id }, chapter, { limit: 0 }).total };
  }

  function resumed(round: Round | undefined): PracticeResumePayload | null {
    if (!round) return null;
    const session = shown(round);
    const answer_records = store.answers
      .where({ round_id: session.session_id })
      .map(({ question_index, selected_answer, is_correct, is_draft }) => ({
        question_index,
        selected_answer,
        is_correct,
        is_draft,
      }));
    // Nobody stops an exam's clock by leaving, unless they only looked at it.
    const isRunning = session.exam_duration_seconds && !session.finished_at;
    // For an exam begun 600 seconds ago with 200 stored, the session shows 600. With no seconds
    // and no answers it stays at 0, so that merely opening an exam doesn't use up its time.
    if (isRunning && (session.duration_seconds || answer_records.length)) {
      const passed = Math.round((Date.now() - Date.parse(session.created_at)) / 1000);
      session.duration_seconds = Math.max(session.duration_seconds, passed);
    }
    return { session, answer_records };
  }

  route('POST /question-banks/{bank_id}/practice/sessions/start')<Session>(
    ({ user, params, body, doneAt }) => {
      const bank = banks.seen(user, params.bank_id);
      const group_id = body.id('group_id') ?? null;
      const practice_mode = body.text('practice_mode') || 'chapter';
      const at = doneAt(body.time('done_at'));
      // These values serve both a new round and the reuse of an empty one. An exam duration of 0
      // becomes null, which makes the round an ordinary one without a clock.
      const begun = {
        user_id: user.id,
        bank_id: bank.id,
        group_id,
        practice_mode,
        total_count: body.count('total_count') ?? 0,
        last_question_id: body.id('entry_item_id') ?? null,
        exam_duration_seconds: body.count('exam_duration_seconds') || null,
        created_at: at,
        updated_at: at,
      };
      return store.together(() => {
        const { user_id, bank_id } = begun;
        // What was begun later, as on another device, goes on.
        const open = store.rounds
          .where({ user_id, bank_id, group_id, practice_mode, finished_at: null })
          .filter(({ updated_at }) => updated_at <= at);
        // An open round without answers is taken over instead of leaving an empty one behind. With
        // force_new there is none to take over, so the loop below ends all rounds in open.
        const unused = body.flag('force_new')
          ? undefined
          : open.find(({ id }) => !store.answers.first({ round_id: id }));
        // An abandoned round ended when the learner last worked on it.
        for (const round of open)
          if (round !== unused) store.rounds.change(round.id, { finished_at: round.updated_at });
        // Taking a round over writes all of begun, created_at included, so a running exam's clock
        // counts from now and not from when the empty round was first opened.
        return shown((unused && store.rounds.change(unused.id, begun)) ?? store.rounds.add(begun));
      });
    },
  );

  route('POST /question-banks/{bank_id}/practice/sessions/{session_id}/progress')<Session>(
    ({ user, params, body, doneAt }) => {
      const round = own(user, params.bank_id, params.session_id);
      if (round.is_completed) return shown(round);
      const at = doneAt(body.time('done_at'));
      return store.together(() => {
        noteStudied(user, round, at);
        return shown(store.rounds.change(round.id, progress(round, body, at)) ?? round);
      });
    },
  );

  /** What was handed in stands. What reaches it after that was learnt all the same: it is practice of its own. */
  function practiceBeside({ id, user_id, bank_id, group_id }: Round, at: string) {
    // The mode ties this round to the one handed in: for round 42 it is late_42. Further late
    // answers to round 42 find the same one again, and a search for the mode chapter doesn't meet
    // it. It starts out completed with a total of 0, which noteBeside then brings up to date.
    const beside = { user_id, bank_id, practice_mode: `late_${id}` };
    const ended = { is_completed: true, created_at: at, updated_at: at, finished_at: at };
    return store.rounds.first(beside) ?? store.rounds.add({ ...beside, group_id, total_count: 0, ...ended });
  }
  // Has to run after the answer was written, because the total is counted from the stored answers.
  function noteBeside(user: User, round: Round, at: string) {
    const duration_seconds = answeringSeconds(round);
    const total_count = store.answers.count({ round_id: round.id });
    const updated_at = later(at, round.updated_at);
    const spent = timesAfter(round, duration_seconds, at);
    store.rounds.change(round.id, {
      duration_seconds,
      total_count,
      spent,
      updated_at,
      finished_at: updated_at,
    });
    noteStudied(user, { ...round, is_completed: false }, at);
  }

  route('POST /question-banks/{bank_id}/practice/sessions/{session_id}/answers')<Session>(
    ({ user, params, body, doneAt }) => {
      const asked = own(user, params.bank_id, params.session_id);
      const item = store.bankItems.get(body.id('question_id') ?? 0);
      // This covers a question that doesn't exist as well as one from another bank, since a
      // missing item has an undefined bank_id.
      if (item?.bank_id !== asked.bank_id) return gone('题目不存在或已删除');
      const { id: item_id } = item;
      const selected_answer = body.typed('selected_answer', LONGEST_ANSWER) ?? '';
      const isGiven = selected_answer.trim() !== '';
      const selfAssessed = body.flag('self_assessed_correct');
      const answered_at = doneAt(body.time('done_at'));
      const answerIn = ({ id: round_id }: Round) => store.answers.first({ round_id, item_id });
      // The times are compared as text, so they must share one format. A missing answer counts as
      // the empty string, which is older than any time. An equal time isn't newer, so the same
      // message sent twice is worked through again.
      const hasNewer = (answer?: Answer) => (answer?.answered_at ?? '') > answered_at;

      return store.together(() => {
        const first = answerIn(asked);
        if (hasNewer(first)) return shown(asked);
        // Without an earlier answer this is false even for a blank one, since undefined is not
        // equal to an empty string.
        const isSame = first?.selected_answer.trim() === selected_answer.trim();
        const isJudgedAnew = selfAssessed !== undefined && selfAssessed !== first?.is_correct;
        // Typed text can be judged after the hand-in, and what was wrong can turn out to be right.
        const isJudgedLate = isSame && isJudgedAnew && !first?.is_correct;
        // Nobody has handed in what ended with its time: all that was answered until then belongs to it.
        const isInTime = endedByItself(asked) && answered_at <= (asked.finished_at ?? '');
        // Take a round handed in at 10:00 and a message from 10:05. Changed text comes late. The
        // same text, so far wrong or unjudged and now self-assessed as right, still changes the
        // original. The same text that already counted as right and is now called wrong comes late
        // again, so the result handed in doesn't get worse.
        const came_late = asked.is_completed && !isJudgedLate && !isInTime;
        // A late message that is blank, or repeats the text without a new judgement, holds nothing
        // to practise, so no round is made for it.
        if (came_late && (!isGiven || (isSame && !isJudgedAnew))) return shown(asked);

        const round = came_late ? practiceBeside(asked, answered_at) : asked;
        // For a late answer the earlier one is looked up in the round beside, which may hold a
        // newer one although the original doesn't. Hence the second check.
        const before = came_late ? answerIn(round) : first;
        if (hasNewer(before)) return shown(asked);
        // A completed round takes no drafts; the flag is ignored there. A draft is stored without
        // a verdict.
        const is_draft = (!round.is_completed && body.flag('is_draft')) || false;
        const is_correct = is_draft ? null : judge(item, selected_answer, selfAssessed, round.is_completed);
        const answer = {
          round_id: round.id,
          item_id,
          question_index: body.count('question_index') ?? 0,
          selected_answer,
          is_correct,
          is_draft,
          time_spent_ms: body.count('time_spent_ms') ?? 0,
          answered_at,
        };
        // One row is kept per question: a given answer replaces the earlier one or is added, while
        // a blank one removes it, so the question counts as unanswered again. A blank without an
        // earlier answer changes nothing.
        if (before && isGiven) store.answers.change(before.id, answer);
        else if (before) store.answers.remove(before.id);
        else if (isGiven) store.answers.add(answer);

        // A short answer is held against the right one as soon as that is shown, whether or not its learner judges it.
        const found = is_draft ? null : judge(item, selected_answer, selfAssessed, true);
        // A late answer is noted even when there is no verdict, with is_correct as null. Nothing
        // is noted for a round that isSecret holds back.
        if ((found !== null || came_late) && !isSecret(store, round))
          noteVerdict(user, item, { is_correct: found, answered_at });
        if (came_late) noteBeside(user, round, answered_at);
        const updated_at = later(answered_at, round.updated_at);
        // An ended round keeps its updated_at here. If its time ran out and the answer still
        // belongs to it, only the time spent is worked out again.
        if (!round.finished_at) store.rounds.change(round.id, { updated_at });
        else if (isInTime)
          store.rounds.change(round.id, { spent: timesAfter(round, answeringSeconds(round), answered_at) });
        // The client gets the round it asked about, even when the answer was stored beside it;
        // came_late tells the two cases apart.
        return { ...shown(asked), came_late };
      });
    },
  );

  route('POST /question-banks/{bank_id}/practice/sessions/{session_id}/finish')<Session>(
    ({ user, params, body, doneAt }) => {
      const round = own(user, params.bank_id, params.session_id);
      // Without the flag, finishing means handing in. An explicit false only gives the round up,
      // which leaves it open to a later hand-in.
      const is_completed = body.flag('is_completed') ?? true;
      if (round.is_completed) return shown(round);
      const at = doneAt(body.time('done_at'));
      // A round also ends when the next one begins, as on another device, and can still be handed in after that. What
      // somebody has gone on with since isn't given up.
      const isOutdated = !is_completed && (round.finished_at || at < round.updated_at);
      const finished_at = later(at, round.updated_at);
      const total_count = body.count('total_count') ?? round.total_count;
      // The second spread must come last, so that its updated_at replaces the one from progress.
      // When outdated it spreads false, which adds nothing: giving up at 10:00 a round last
      // updated at 10:05 keeps its time spent but doesn't end it.
      const end = {
        ...progress(round, body, at),
        ...(!isOutdated && { total_count, is_completed, finished_at, updated_at: finished_at }),
      };
      return store.together(() => {
        // Handing in is left to marking.handIn, which gets the round as it was together with the
        // values to end it with. Giving up stores those values right here.
        if (is_completed) return shown(marking.handIn(user, round, end, at));
        noteStudied(user, { ...round, ...end }, at);
        return shown(store.rounds.change(round.id, end) ?? round);
      });
    },
  );

  route.open('GET /question-banks/{bank_id}/practice/sessions/latest')<PracticeResumePayload | null>(
    ({ user, params, query }) => {
      const rounds = store.rounds.where(
        {
          user_id: user?.id ?? 0,
          bank_id: params.bank_id,
          group_id: query.numberOrNone('group_id'),
          practice_mode: query.text('practice_mode') || 'chapter',
        },
        { by: 'updated_at', newest: true, limit: 20 },
      );
      // The rounds come newest first, and only those ahead of the first ended one can be resumed:
      // open, open, ended, open leaves the first two. So an old round doesn't come back once a
      // newer one has ended. With none ended, findIndex gives -1 and all of them stay.
      const firstOver = rounds.findIndex(({ finished_at }) => finished_at);
      const open = firstOver < 0 ? rounds : rounds.slice(0, firstOver);
      // Opening a question begins a round, too: one with answers comes before an empty one.
      const answered = store.answers.countBy('round_id', { round_id: open.map(({ id }) => id) });
      const round = open.find(({ id }) => answered.get(id)) ?? open[0];
      return resumed(round && grown(round));
    },
  );
  route.open('GET /question-banks/{bank_id}/practice/sessions/last-finished')<PracticeResumePayload | null>(
    ({ user, params, query }) => {
      const [round] = store.rounds.where(
        {
          user_id: user?.id ?? 0,
          bank_id: params.bank_id,
          // Without a chapter this asks for rounds over the whole bank only.
          group_id: query.id('group_id') ?? null,
          practice_mode: query.text('practice_mode') || 'chapter',
          is_completed: true,
        },
        { by: 'updated_at', newest: true, limit: 1 },
      );
      // A completed round isn't passed through grown, so it keeps the total it was stored with,
      // even if the chapter has gained questions since.
      return resumed(round);
    },
  );

  // The store is asked by user alone, so rounds of any bank and mode go on to listedRounds, ended
  // ones and those made beside a hand-in among them.
  route.open('GET /question-banks/practice/sessions/recent')<Session[]>(({ user, query }) =>
    listedRounds(
      store,
      store.rounds.where({ user_id: user?.id ?? 0 }, { by: 'updated_at', newest: true, ...query.slice(20) }),
    ),
  );
}

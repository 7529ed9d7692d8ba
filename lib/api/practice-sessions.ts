import { call, orElse } from './call';
import { list, type Reading, record } from './complete';
import { SHORT_TIMEOUT } from './http';

/** One practice round, as the server keeps it. */
export type PracticeSession = {
  session_id: number;
  group_id?: number | null;
  practice_mode: string;
  total_count?: number | null;
  last_question_index?: number | null;
  last_question_id?: number | null;
  /** Seconds spent so far. */
  duration_seconds?: number | null;
  exam_duration_seconds?: number | null;
  finished_at?: string | null;
  /** Handed in, and not given up. */
  is_completed?: boolean;
  answered_count?: number;
  correct_count?: number;
  /** The answer that was just sent found it handed in, and counts as practice of its own. */
  came_late?: boolean;
};

/** A round among those of all banks; what was answered and is neither right nor wrong has no verdict yet. */
export type RecentPracticeSession = PracticeSession & {
  bank_id: number;
  total_count: number;
  duration_seconds: number;
  answered_count: number;
  correct_count: number;
  wrong_count: number;
  is_completed: boolean;
  updated_at: string;
  created_at: string;
};

export type PracticeAnswerRecord = {
  question_index: number;
  selected_answer?: string | null;
  /** null as long as nobody has judged it. */
  is_correct?: boolean | null;
  is_draft?: boolean;
};

export type PracticeResumePayload = { session: PracticeSession; answer_records: PracticeAnswerRecord[] };

/** It may arrive much later than it was done, by the device's clock. */
type Done = { done_at?: string };
export type PracticeSessionStart = Done & {
  group_id?: number;
  practice_mode: string;
  total_count: number;
  entry_item_id?: number;
  /** Also in place of an open round that has no answers yet. */
  force_new: boolean;
  exam_duration_seconds?: number;
};

export type PracticeProgressUpdate = Done & {
  duration_seconds: number;
  last_question_id?: number;
  last_question_index: number;
};

export type PracticeEnd = PracticeProgressUpdate & {
  is_completed: boolean;
  /** With what has come into the bank since the round began; one that was given up names none. */
  total_count?: number;
};

export type PracticeAnswerCommit = Done & {
  question_id: number;
  question_index: number;
  question_type: string;
  selected_answer: string;
  time_spent_ms: number;
  /** Free text is judged by the learner. */
  self_assessed_correct?: boolean;
  /** Still being typed or ticked: it has no verdict before its learner confirms it, or hands the round in. */
  is_draft?: boolean;
};

/** Stands for the bank itself where a chapter could be asked for. */
export const WHOLE_BANK = 0;
type Query = { group_id?: number; practice_mode?: string };

const recentSession = record<RecentPracticeSession>({
  total_count: 0,
  duration_seconds: 0,
  answered_count: 0,
  correct_count: 0,
  wrong_count: 0,
});
/** An answer without a round tells that there is none. */
const round: Reading<PracticeResumePayload | null> = (sent) =>
  (sent as Partial<PracticeResumePayload> | null)?.session
    ? record<PracticeResumePayload>({ answer_records: list() })(sent)
    : null;

const timeout = SHORT_TIMEOUT;

export const practiceApi = {
  start: call('POST /question-banks/{bank_id}/practice/sessions/start', { timeout })<
    PracticeSession,
    PracticeSessionStart
  >,
  commitAnswer: call('POST /question-banks/{bank_id}/practice/sessions/{session_id}/answers', {
    timeout,
  })<PracticeSession, PracticeAnswerCommit>,
  saveProgress: call('POST /question-banks/{bank_id}/practice/sessions/{session_id}/progress', {
    timeout,
  })<PracticeSession, PracticeProgressUpdate>,
  finish: call('POST /question-banks/{bank_id}/practice/sessions/{session_id}/finish', {
    timeout,
  })<PracticeSession, PracticeEnd>,
  /** The newest round of the query, unless it is finished; without a group, that of any chapter or of the bank. */
  latest: call('GET /question-banks/{bank_id}/practice/sessions/latest', { answer: round, timeout })<
    PracticeResumePayload | null,
    Query
  >,
  lastFinished: call('GET /question-banks/{bank_id}/practice/sessions/last-finished', {
    answer: round,
    timeout,
  })<PracticeResumePayload | null, Query>,
};

export const getRecentQuestionPracticeSessionsForUser = orElse(
  'getRecentQuestionPracticeSessionsForUser',
  [],
  call('GET /question-banks/practice/sessions/recent', { answer: list(recentSession), timeout })<
    RecentPracticeSession[],
    { limit?: number }
  >,
);
const latest = orElse('getLatestQuestionPracticeSession', null, practiceApi.latest);
/** The newest round of each bank, by its id; null where there is none. */
export const batchGetLatestPracticeSessions = async ({ bank_ids }: { bank_ids: number[] }) =>
  Object.fromEntries(
    await Promise.all(
      bank_ids.map(
        async (bank_id) => [bank_id, (await latest.quietly({ bank_id }))?.session ?? null] as const,
      ),
    ),
  );

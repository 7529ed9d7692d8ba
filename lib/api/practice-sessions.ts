import { call } from './call';

/** One practice round, as the server keeps it. */
export type PracticeSession = {
  session_id: number;
  group_id?: number | null;
  practice_mode: string;
  total_count: number;
  last_question_index?: number | null;
  last_question_id?: number | null;
  /** Seconds spent so far. */
  duration_seconds: number;
  exam_duration_seconds?: number | null;
  finished_at?: string | null;
};

export type PracticeAnswerRecord = {
  question_index: number;
  selected_answer?: string | null;
  is_correct?: boolean | null;
};

export type PracticeResumePayload = { session: PracticeSession; answer_records: PracticeAnswerRecord[] };

export type PracticeSessionStart = {
  group_id?: number;
  practice_mode: string;
  total_count: number;
  entry_item_id?: number;
  /** Also in place of an open round that has no answers yet. */
  force_new: boolean;
  exam_duration_seconds?: number;
};

export type PracticeProgressUpdate = {
  duration_seconds: number;
  last_question_id?: number;
  last_question_index: number;
};

export type PracticeEnd = PracticeProgressUpdate & { is_completed: boolean };

export type PracticeAnswerCommit = {
  question_id: number;
  question_index: number;
  question_type: string;
  selected_answer: string;
  time_spent_ms: number;
  /** Free text is judged by the learner. */
  self_assessed_correct?: boolean;
};

type Query = { group_id?: number; practice_mode?: string };

export const practiceApi = {
  start: call('POST /question-banks/{bank_id}/practice/sessions/start')<
    PracticeSession,
    PracticeSessionStart
  >,
  commitAnswer: call('POST /question-banks/{bank_id}/practice/sessions/{session_id}/answers')<
    PracticeSession,
    PracticeAnswerCommit
  >,
  saveProgress: call('POST /question-banks/{bank_id}/practice/sessions/{session_id}/progress')<
    PracticeSession,
    PracticeProgressUpdate
  >,
  finish: call('POST /question-banks/{bank_id}/practice/sessions/{session_id}/finish')<
    PracticeSession,
    PracticeEnd
  >,
  /** The newest round of the query, unless it is finished. */
  latest: call('GET /question-banks/{bank_id}/practice/sessions/latest')<PracticeResumePayload | null, Query>,
  lastFinished: call('GET /question-banks/{bank_id}/practice/sessions/last-finished')<
    PracticeResumePayload | null,
    Query
  >,
};

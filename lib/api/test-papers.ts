import { call, EMPTY_PAGE, orElse, type Page, page, pick } from './call';
import { list, record, workedOut } from './complete';
import { download } from './download';
import { LONG_TIMEOUT, SHORT_TIMEOUT } from './http';
import type { QuestionBankItem } from './question-banks';

export type TestPaperItem = {
  id: number;
  question_bank_item_id: number;
  section?: string | null;
  score: number;
  /** null once the question has gone from its bank. */
  question: QuestionBankItem | null;
};

export type TestPaper = {
  id: number;
  title: string;
  description?: string | null;
  status?: string;
  bank_id?: number | null;
  bank_ids?: number[];
  question_count: number;
  total_score: number;
  duration_minutes?: number | null;
  /** 0 where nobody can fail. */
  pass_score?: number;
  compose_mode: 'rules' | 'manual';
  /** Whether each answer is judged at once, or all of them when the paper is handed in. */
  show_answer_inline?: boolean;
  /** The learner is sitting it, and has yet to hand it in. */
  is_being_taken?: boolean;
  /** Until the server will have handed it in, if nobody does; null without a time limit. */
  seconds_left?: number | null;
  /** The learner has handed it in before. */
  has_result?: boolean;
  created_at?: string;
  items?: TestPaperItem[];
};

export type ComposeRule = {
  question_type?: string;
  difficulty?: string;
  count: number;
  /** Of each question. */
  score: number;
};

export type ComposePaperRequest = {
  title: string;
  description?: string;
  bank_id: number;
  duration_minutes?: number;
  total_score?: number;
} & ({ mode: 'rules'; rules: ComposeRule[] } | { mode: 'manual'; item_ids: number[] });
type PaperChanges = Partial<Pick<TestPaper, 'title' | 'description' | 'status' | 'duration_minutes'>>;

/** A paper that was made from a bank, or null where no question was fit for it. */
export type GeneratedPaper = { test_paper_id: number | null; item_count: number };
export type ErrorPronePaper = GeneratedPaper & { cold_start: boolean };
const NO_PAPER = { test_paper_id: null, item_count: 0 };

const paper = record<TestPaper>({
  items: list(record<TestPaperItem>({ question: null, score: 0 })),
  question_count: workedOut(({ items = [] }) => items.length),
  total_score: workedOut(({ items = [] }) => items.reduce((sum, { score }) => sum + score, 0)),
});

export const listMyTestPapers = orElse(
  'listMyTestPapers',
  EMPTY_PAGE,
  call('GET /question-banks/papers', { answer: page(paper), timeout: SHORT_TIMEOUT })<
    Page<TestPaper>,
    { bank_id?: number; status?: string; limit?: number; offset?: number }
  >,
);
export const composeTestPaper = call('POST /question-banks/papers', { timeout: LONG_TIMEOUT })<
  TestPaper,
  ComposePaperRequest
>;
export const getTestPaper = call('GET /question-banks/papers/{paper_id}', {
  answer: paper,
  defaults: { include_items: true },
  timeout: SHORT_TIMEOUT,
})<TestPaper, { include_items?: boolean }>;
export const updateTestPaper = call('PUT /question-banks/papers/{paper_id}')<TestPaper, PaperChanges>;
export const deleteTestPaper = call('DELETE /question-banks/papers/{paper_id}')<unknown>;
/** Draws other questions by the same rules. */
export const regenerateTestPaper = call('POST /question-banks/papers/{paper_id}/regenerate', {
  timeout: LONG_TIMEOUT,
})<TestPaper>;
/** The teacher's copy has the answers. */
export const downloadTestPaper = download('GET /question-banks/papers/{paper_id}/export', 'paper.{format}')<{
  format: string;
  mode?: 'student' | 'teacher';
}>;

export const generateHighFreqQuestionPaper = orElse(
  'generateHighFreqQuestionPaper',
  null,
  pick(
    'test_paper_id',
    null,
    call('POST /question-banks/{bank_id}/papers/generate-high-freq', { defaults: { ratio: 0.35 } })<
      GeneratedPaper,
      { ratio?: number }
    >,
  ),
);
export const generateSlimQuestionPaper = orElse(
  'generateSlimQuestionPaper',
  NO_PAPER,
  call('POST /question-banks/{bank_id}/papers/generate-slim', { defaults: { target_count: 50 } })<
    GeneratedPaper,
    { target_count?: number }
  >,
);
/** `cold_start`: too few answers yet to tell where mistakes are made. */
export const generateErrorProneQuestionPaper = orElse(
  'generateErrorProneQuestionPaper',
  { ...NO_PAPER, cold_start: false },
  call('POST /question-banks/{bank_id}/papers/generate-error-prone', { defaults: { target_count: 50 } })<
    ErrorPronePaper,
    { target_count?: number }
  >,
);
type MockSettings = { duration_minutes: number; pass_score: number; show_answer_inline: boolean };
export type MockPaper = GeneratedPaper & MockSettings;
type MockCounts = {
  question_type_counts: Record<string, number>;
  /** Of one question, where it isn't the usual. */
  question_type_scores?: Record<string, number>;
};
export const generateMockQuestionPaper = orElse(
  'generateMockQuestionPaper',
  { ...NO_PAPER, duration_minutes: 0, pass_score: 0, show_answer_inline: false },
  call('POST /question-banks/{bank_id}/papers/generate-mock', {
    defaults: { duration_minutes: 45, pass_score: 0, show_answer_inline: false },
  })<MockPaper, MockCounts & Partial<MockSettings>>,
);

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
  compose_mode: 'rules' | 'manual';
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

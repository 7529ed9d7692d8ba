export type QuestionOption = { label: string; text?: string | null; image_url?: string | null };

/** A question as its bank holds it; stem, explanation and the answer to free text are HTML. */
export type QuestionBankItem = {
  id: number;
  bank_id: number;
  group_id?: number | null;
  question_type: string;
  difficulty?: string | null;
  question: string;
  question_image_url?: string | null;
  options?: QuestionOption[] | null;
  answer?: string | null;
  explanation?: string | null;
  category_label?: string | null;
  tags?: string[] | null;
};

/** What another learner lets everyone read about a question. */
export type PublicQuestionNote = {
  id: number;
  body: string;
  updated_at?: string | null;
  author: { id: number; nickname?: string | null; user_displayid?: string | null };
};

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

export type QuestionBank = {
  id: number;
  title: string;
  description?: string | null;
  /** An emoji. */
  icon?: string | null;
  category?: string | null;
  category_name?: string | null;
  subcategory_name?: string | null;
  question_count?: number;
  /** How many learners have practised it. */
  usage_count?: number;
  user_id?: number;
  creator_user_id?: number | null;
  creator_nickname?: string | null;
  creator_avatar?: string | null;
  /** "owner" for whoever made it. */
  viewer_relationship?: string;
  is_public?: boolean;
  created_at?: string;
};

/** A chapter; its count holds the questions of the chapters below it too. */
export type QuestionBankGroup = {
  id: number;
  parent_id: number | null;
  title: string;
  question_count: number;
  children?: QuestionBankGroup[];
};

/** The learner's answers in one chapter, without the chapters below it. */
export type GroupProgress = { group_id: number; answered_count: number; correct_count: number };
export type QuestionTypeStat = { question_type: string; count: number };

export type KnowledgePointCount = { id: number; title: string; question_count: number };
export type PointsOfQuestions = {
  knowledge_points: KnowledgePointCount[];
  no_knowledge_point_count: number;
};
export type KnowledgeDistribution = {
  groups: (PointsOfQuestions & {
    group_id: number;
    parent_id: number | null;
    group_title: string;
    question_count: number;
  })[];
  ungrouped: PointsOfQuestions;
};

/** By bank id. */
export type ReviewCounts = Record<string, { wrong: number; favorite: number; notes: number }>;

export type QuestionItemNote = { id: number; body: string; is_public: boolean; updated_at: string };
export type NotedQuestionItem = { item: QuestionBankItem; note: QuestionItemNote };

export type QuestionBankImportResult = {
  count: number;
  /** `row` is the row in the sheet, its heading included. */
  errors: { row?: number | null; message: string }[];
};

import type { QuestionBank } from '@/lib/api/question-banks';

const CATEGORIES: Record<string, string> = {
  graduate_interview: '考研',
  job_interview: '面试',
  subject_practice: '练习',
  certification: '考证',
  custom: '自定义',
};

export const getQuestionBankCategoryLabel = (category: string | null | undefined) =>
  CATEGORIES[category?.toLowerCase() ?? ''] ?? '题库';

type Categorised = Pick<QuestionBank, 'category_name' | 'subcategory_name' | 'category'>;

/** "考研 · 数学", or nothing for a bank that was given neither. */
export const categoryNames = ({ category_name, subcategory_name }: Categorised) =>
  [category_name, subcategory_name]
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' · ');

/** The same, with the broad kind where there are no names. */
export const formatQuestionBankCardTaxonomy = (bank: Categorised) =>
  categoryNames(bank) || getQuestionBankCategoryLabel(bank.category);

import type { QuestionBankItem } from '@/lib/api/question-banks';
import type { PracticeInput } from './filters';
import type { PracticeMode } from './round';

/** Says where in a practice the learner is, so that they need only say what is wrong there. */
export const feedbackDraft = (
  { bankId, selectedGroupId, filterMode }: PracticeInput,
  practiceMode: PracticeMode,
  item?: QuestionBankItem,
) =>
  [
    '【题库练习】',
    `bank_id=${bankId}`,
    selectedGroupId && `group_id=${selectedGroupId}`,
    item && `question_id=${item.id} 类型=${item.question_type}`,
    filterMode && `filter=${filterMode}`,
    `mode=${practiceMode}`,
    '请描述题目题干 / 选项 / 解析等具体问题：',
  ]
    .filter(Boolean)
    .join('\n');

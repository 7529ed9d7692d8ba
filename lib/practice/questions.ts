import type { PracticeAnswerRecord } from '@/lib/api/practice-sessions';
import type { QuestionBankItem } from '@/lib/api/question-banks';

/** What judging and labelling read of a question. */
export type Question = Partial<Pick<QuestionBankItem, 'question_type' | 'difficulty' | 'options' | 'answer'>>;
export type Verdict = 'correct' | 'wrong';

/** In the order in which they are listed; a question of a mock exam brings its points. */
export const QUESTION_TYPES: Record<string, { label: string; short: string; points: number }> = {
  single_choice: { label: '单选题', short: '单选', points: 1 },
  multiple_choice: { label: '多选题', short: '多选', points: 2 },
  true_false: { label: '判断题', short: '判断', points: 0.5 },
  fill_blank: { label: '填空题', short: '填空', points: 1 },
  open_ended: { label: '问答题', short: '问答', points: 2 },
  case_study: { label: '案例分析', short: '案例', points: 3 },
  coding: { label: '编程题', short: '编程', points: 5 },
  scenario: { label: '情景题', short: '情景', points: 3 },
};
export const DIFFICULTIES: Record<string, string> = { easy: '简单', medium: '中等', hard: '困难' };
const FREE_TEXT = ['essay', 'short_answer', 'open_ended', 'fill_blank'];
const SEPARATORS = /[\s,，;；/、]+/;

export const questionTypeLabel = (type: string) => QUESTION_TYPES[type]?.label ?? type;
export const shortTypeLabel = (type: string) => QUESTION_TYPES[type]?.short ?? type;
export const questionPoints = (type: string) => QUESTION_TYPES[type]?.points ?? 1;
export const difficultyLabel = (difficulty: string) => DIFFICULTIES[difficulty] ?? difficulty;

/** "单选 · 中等", as rows of questions show it. */
export const questionMeta = ({ question_type, difficulty }: Question) =>
  [shortTypeLabel(question_type ?? ''), difficultyLabel(difficulty ?? '')].filter(Boolean).join(' · ');

export const isMultipleChoice = (item?: Question | null) => item?.question_type === 'multiple_choice';
/** Answered by typing, and judged by the learner. */
export const isEssayQuestionItem = (item?: Question | null) =>
  FREE_TEXT.includes(item?.question_type?.toLowerCase() ?? '');

export function typeTag(item: Question) {
  if (isMultipleChoice(item)) return '多选题';
  if (isEssayQuestionItem(item)) return '问答题';
  return (item.options?.length ?? 0) > 1 ? '单选题' : '题目';
}

export const normalizeAnswer = (text?: string | null) => (text ?? '').trim().toUpperCase();

/** The labels that an answer names, each once, whatever stands between them. */
export const splitLabels = (answer?: string | null) =>
  new Set(normalizeAnswer(answer).split(SEPARATORS).filter(Boolean));

/** Ticks an option of a multiple choice, or takes the tick away: "A,C" and "B" give "A,B,C". */
export function toggleLabel(selection: string, label: string) {
  const labels = splitLabels(selection);
  const toggled = normalizeAnswer(label);
  if (!labels.delete(toggled)) labels.add(toggled);
  return [...labels].sort().join(',');
}

/** Free text is never compared: there the learner's own word counts. Nothing chosen gives no verdict. */
export function judgeAnswer(
  item: Question,
  answer: string,
  selfAssessedCorrect?: boolean | null,
): Verdict | undefined {
  if (!answer.trim()) return;
  if (isEssayQuestionItem(item)) return selfAssessedCorrect ? 'correct' : 'wrong';
  if (!isMultipleChoice(item))
    return normalizeAnswer(answer) === normalizeAnswer(item.answer) ? 'correct' : 'wrong';
  const [picked, right] = [splitLabels(answer), splitLabels(item.answer)];
  return picked.size === right.size && [...picked].every((label) => right.has(label)) ? 'correct' : 'wrong';
}

/** Answers and verdicts by the question's place in the list, as the server recorded them. */
export function restoreAnswersFromRecords(records: PracticeAnswerRecord[]) {
  const selectedAnswers: Record<number, string> = {};
  const questionResults: Record<number, Verdict> = {};
  for (const { question_index, selected_answer, is_correct } of records) {
    if (question_index < 0) continue;
    selectedAnswers[question_index] = (selected_answer ?? '').trim();
    questionResults[question_index] = is_correct ? 'correct' : 'wrong';
  }
  return { selectedAnswers, questionResults };
}

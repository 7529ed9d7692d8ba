import type { PracticeAnswerRecord } from '@/lib/api/practice-sessions';
import type { QuestionBankItem, QuestionOption } from '@/lib/api/question-banks';
import { grouped } from '@/lib/grouped';
import { isNearAnswer, isRightAnswer } from '@/lib/study/answers';
import { stripHtmlForPreview } from './preview-text';
import { withRaisedDigits } from './raised';

/** What judging and labelling read of a question. */
export type Question = Partial<
  Pick<QuestionBankItem, 'question_type' | 'difficulty' | 'question' | 'options' | 'answer'>
>;
export type Verdict = 'correct' | 'wrong';

export const RIGHT_OR_WRONG = [
  { label: 'A', text: '正确' },
  { label: 'B', text: '错误' },
];
type QuestionType = {
  label: string;
  short: string;
  /** What a question of a mock exam brings. */
  points: number;
  /** By one option, by several, or by typing; without a word here, by one of its options if it has any. */
  answered?: 'one' | 'several' | 'text';
  /** Typed in a few words, which can be held against the answer. */
  isShort?: boolean;
  /** Stand where a question is written without options. */
  options?: QuestionOption[];
};
/** In the order in which they are listed. */
export const QUESTION_TYPES: Record<string, QuestionType> = {
  single_choice: { label: '单选题', short: '单选', points: 1, answered: 'one' },
  multiple_choice: { label: '多选题', short: '多选', points: 2, answered: 'several' },
  true_false: { label: '判断题', short: '判断', points: 0.5, answered: 'one', options: RIGHT_OR_WRONG },
  fill_blank: { label: '填空题', short: '填空', points: 1, answered: 'text', isShort: true },
  open_ended: { label: '问答题', short: '问答', points: 2, answered: 'text' },
  case_study: { label: '案例分析', short: '案例', points: 3 },
  coding: { label: '编程题', short: '编程', points: 5 },
  scenario: { label: '情景题', short: '情景', points: 3 },
};
/** What open questions are called in some banks. */
const OPEN = ['essay', 'short_answer'];
export const DIFFICULTIES: Record<string, string> = { easy: '简单', medium: '中等', hard: '困难' };
const SEPARATORS = /[\s,，;；/、]+/;

export const questionTypeLabel = (type: string) => QUESTION_TYPES[type]?.label ?? type;
export const shortTypeLabel = (type: string) => QUESTION_TYPES[type]?.short ?? type;
export const questionPoints = (type: string) => QUESTION_TYPES[type]?.points ?? 1;
export const difficultyLabel = (difficulty: string) => DIFFICULTIES[difficulty] ?? difficulty;

/** "单选 · 中等", as rows of questions show it. */
export const questionMeta = ({ question_type, difficulty }: Question) =>
  [shortTypeLabel(question_type ?? ''), difficultyLabel(difficulty ?? '')].filter(Boolean).join(' · ');

const typeOf = (item?: Question | null) => item?.question_type?.toLowerCase() ?? '';
const answeredBy = (item?: Question | null) =>
  OPEN.includes(typeOf(item)) ? 'text' : QUESTION_TYPES[typeOf(item)]?.answered;
export const isMultipleChoice = (item?: Question | null) => answeredBy(item) === 'several';
/** Answered by typing, and judged by the learner. */
export const isEssayQuestionItem = (item?: Question | null) => answeredBy(item) === 'text';
export const isShortAnswer = (item?: Question | null) => QUESTION_TYPES[typeOf(item)]?.isShort ?? false;

export function typeTag(item: Question) {
  if (isMultipleChoice(item)) return '多选题';
  if (isEssayQuestionItem(item)) return '问答题';
  return (item.options?.length ?? 0) > 1 ? '单选题' : '题目';
}

export const normalizeAnswer = (text?: string | null) => (text ?? '').trim().toUpperCase();

/** The labels that an answer names, each once, whatever stands between them. */
export const splitLabels = (answer?: string | null) =>
  new Set(normalizeAnswer(answer).split(SEPARATORS).filter(Boolean));

/** The options that its answer names; none where that is written in words. */
export function rightOptions({ answer, options }: Question) {
  const labels = splitLabels(answer);
  return (options ?? []).filter(({ label }) => labels.has(normalizeAnswer(label)));
}

const stemOf = ({ question }: Question) => stripHtmlForPreview(question);
const optionInWords = ({ label, text }: QuestionOption) => `${label} ${stripHtmlForPreview(text)}`;
/** What each question of a list is called there. Where several ask in the same words, their options tell them apart. */
export function calledIn(list: Question[]) {
  const alike = grouped(list, stemOf);
  return (question: Question) => {
    const stem = stemOf(question);
    const options = (alike.get(stem)?.length ?? 0) > 1 ? (question.options ?? []) : [];
    return [stem, ...options.map(optionInWords)].join(' ');
  };
}

/** The right answer in words, for where the options don't stand beside it. */
export const answerInWords = (question: Question) =>
  rightOptions(question).map(optionInWords).join('；') || stripHtmlForPreview(question.answer);

/** Ticks an option of a multiple choice, or takes the tick away: "A,C" and "B" give "A,B,C". */
export function toggleLabel(selection: string, label: string) {
  const labels = splitLabels(selection);
  const toggled = normalizeAnswer(label);
  if (!labels.delete(toggled)) labels.add(toggled);
  return [...labels].sort().join(',');
}

const wordsOf = (html?: string | null) => stripHtmlForPreview(withRaisedDigits(html ?? ''));
/**
 * Whether a short answer says what is asked for. Nobody but the learner tells this of a long one, nor of "计入管理费用" for
 * "管理费用".
 */
export function saysAnswer(item: Question, typed: string) {
  if (!isShortAnswer(item)) return;
  const answers = [wordsOf(item.answer)];
  return (
    isRightAnswer(typed, answers, wordsOf(item.question)) ||
    (isNearAnswer(typed, answers) ? undefined : false)
  );
}

/**
 * Typed text has no verdict before its learner gives one. Only where they haven't by the time the round is handed in,
 * a short answer is compared. Nothing chosen gives no verdict.
 */
export function judgeAnswer(
  item: Question,
  answer: string,
  selfAssessedCorrect?: boolean | null,
  isHandedIn = false,
): Verdict | undefined {
  if (!answer.trim()) return;
  if (isEssayQuestionItem(item)) {
    const isRight = selfAssessedCorrect ?? (isHandedIn ? saysAnswer(item, answer) : undefined);
    return isRight === undefined ? undefined : isRight ? 'correct' : 'wrong';
  }
  if (!isMultipleChoice(item))
    return normalizeAnswer(answer) === normalizeAnswer(item.answer) ? 'correct' : 'wrong';
  const [picked, right] = [splitLabels(answer), splitLabels(item.answer)];
  return picked.size === right.size && [...picked].every((label) => right.has(label)) ? 'correct' : 'wrong';
}

/** Answers and verdicts by the question's place in the list, as the server recorded them. */
export function restoreAnswersFromRecords(records: PracticeAnswerRecord[]) {
  const selectedAnswers: Record<number, string> = {};
  const questionResults: Record<number, Verdict> = {};
  const revealed: Record<number, boolean> = {};
  for (const { question_index, selected_answer, is_correct, is_draft } of records) {
    if (question_index < 0) continue;
    selectedAnswers[question_index] = (selected_answer ?? '').trim();
    if (is_correct === null) revealed[question_index] = !is_draft;
    else questionResults[question_index] = is_correct ? 'correct' : 'wrong';
  }
  return { selectedAnswers, questionResults, revealed };
}

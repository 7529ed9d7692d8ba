import type { QuestionBankItem } from '@/lib/api/question-banks';
import {
  isEssayQuestionItem,
  isMultipleChoice,
  judgeAnswer,
  normalizeAnswer,
  toggleLabel,
} from './questions';
import type { PracticeMode, QuestionResults, RoundBadge, SelectedAnswers } from './round';

/** A round as the learner has it before them. The functions below give the round that follows; none changes one. */
export type Round = {
  items: QuestionBankItem[];
  roundBadge: RoundBadge;
  /** The learner reads the explanations of a round that is handed in. */
  reviewing: boolean;
  currentIndex: number;
  /** What is picked, ticked or typed on the question shown. */
  selectedLabel: string;
  selectedAnswers: SelectedAnswers;
  questionResults: QuestionResults;
  /** Where the clock counts from, in milliseconds: a resumed round began earlier by the time it had taken. */
  startedAt: number;
  /** Since when the question shown waits for an answer. */
  askedAt: number;
  /** 0 without a time limit. */
  examSeconds: number;
};

export const emptyRound: Round = {
  items: [],
  roundBadge: 'none',
  reviewing: false,
  currentIndex: 0,
  selectedLabel: '',
  selectedAnswers: {},
  questionResults: {},
  startedAt: 0,
  askedAt: 0,
  examSeconds: 0,
};

const isAnswering = ({ roundBadge }: Round) => roundBadge === 'current_in_progress';

export const moveTo = (round: Round, currentIndex: number, now: number): Round => ({
  ...round,
  currentIndex,
  selectedLabel: round.selectedAnswers[currentIndex] ?? '',
  askedAt: now,
});

const keepAnswer = (round: Round, answer: string): Round => ({
  ...round,
  selectedLabel: answer,
  selectedAnswers: { ...round.selectedAnswers, [round.currentIndex]: answer },
});

/** Ticks an option of a multiple choice, or takes the tick away, as long as it has no verdict. */
export function tickOption(round: Round, label: string) {
  const { items, currentIndex, questionResults, selectedLabel } = round;
  const isOpen =
    isAnswering(round) && isMultipleChoice(items[currentIndex]) && !questionResults[currentIndex];
  return isOpen ? keepAnswer(round, toggleLabel(selectedLabel, label)) : round;
}

/** Confirms a typed answer, so that the reference answer shows; the learner has yet to judge it. */
export function revealReference(round: Round) {
  const text = round.selectedLabel.trim();
  return text && isAnswering(round) ? keepAnswer(round, text) : round;
}

/**
 * Judges an answer to the question shown: the round with its verdict, and what the server is told of it.
 * Gives nothing where no answer is taken.
 */
export function answerQuestion(round: Round, text: string, now: number, selfAssessed?: boolean) {
  const { items, currentIndex, questionResults, askedAt } = round;
  const item = items[currentIndex];
  if (!item || !isAnswering(round)) return null;
  if (isMultipleChoice(item) && questionResults[currentIndex]) return null;
  const isText = isEssayQuestionItem(item);
  // The learner judges typed text and nothing else.
  if (isText !== (selfAssessed !== undefined)) return null;
  const verdict = judgeAnswer(item, text, selfAssessed);
  if (!verdict) return null;

  const answer = isText ? text.trim() : normalizeAnswer(text);
  return {
    round: {
      ...keepAnswer(round, answer),
      questionResults: { ...questionResults, [currentIndex]: verdict },
      askedAt: now,
    },
    commit: {
      question_id: item.id,
      question_index: currentIndex,
      question_type: item.question_type,
      selected_answer: answer,
      time_spent_ms: Math.max(0, now - askedAt),
      ...(isText && { self_assessed_correct: selfAssessed }),
    },
  };
}

type Settings = { autoNextEnabled: boolean; practiceMode: PracticeMode };

/** Whether the next question follows `from` by itself, once it was answered or has been read aloud. */
export function movesOn(
  { currentIndex, items, questionResults }: Round,
  from: number,
  after: 'answer' | 'reading',
  { autoNextEnabled, practiceMode }: Settings,
) {
  if (!autoNextEnabled || currentIndex !== from || from >= items.length - 1) return false;
  return after === 'reading'
    ? practiceMode === 'listen'
    : practiceMode === 'normal' && questionResults[from] === 'correct';
}

/** The same questions from the first, unanswered. */
export const restart = (round: Round, now: number): Round => ({
  ...emptyRound,
  items: round.items,
  examSeconds: round.examSeconds,
  roundBadge: 'current_in_progress',
  startedAt: now,
  askedAt: now,
});

export const review = (round: Round): Round => ({
  ...round,
  reviewing: round.roundBadge === 'current_submitted' || round.roundBadge === 'last_submitted_summary',
});

export const elapsedSeconds = ({ startedAt }: Round, now: number) =>
  Math.max(0, Math.floor((now - startedAt) / 1000));

/** Null without a time limit. */
export const remainingSeconds = (round: Round, now: number) =>
  round.examSeconds > 0 ? Math.max(0, round.examSeconds - elapsedSeconds(round, now)) : null;

export const isTimeUp = (round: Round, now: number) =>
  isAnswering(round) && remainingSeconds(round, now) === 0;

export function countResults(results: QuestionResults) {
  const verdicts = Object.values(results).filter(Boolean);
  const correctCount = verdicts.filter((verdict) => verdict === 'correct').length;
  return { answeredCount: verdicts.length, correctCount, wrongCount: verdicts.length - correctCount };
}

/** What the question shown tells already, and what it still asks. */
export function questionState(round: Round, practiceMode: PracticeMode) {
  const { items, currentIndex, selectedLabel, selectedAnswers, questionResults, reviewing } = round;
  const result = questionResults[currentIndex];
  const isEssay = isEssayQuestionItem(items[currentIndex]);
  const kept = selectedAnswers[currentIndex]?.trim();
  const submitted = Boolean(result) || reviewing;
  const showAnswer = submitted || practiceMode === 'memorize';
  return {
    submitted,
    showAnswer,
    isCorrect: showAnswer && result === 'correct',
    essayGraded: isEssay && Boolean(result),
    showEssayReference: practiceMode !== 'normal' || (isEssay && Boolean(result || kept || reviewing)),
    reviewSlotUnanswered: reviewing && !result && !(isEssay && (kept || selectedLabel.trim())),
  };
}

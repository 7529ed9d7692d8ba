import type { QuestionBankItem } from '@/lib/api/question-banks';
import {
  isEssayQuestionItem,
  isMultipleChoice,
  judgeAnswer,
  normalizeAnswer,
  toggleLabel,
  type Verdict,
} from './questions';

/** Where a round stands: none, being answered, handed in just now, or an earlier one shown again. */
export type RoundBadge = 'none' | 'current_in_progress' | 'current_submitted' | 'last_submitted_summary';

/** Answering, answers shown at once, or questions read aloud. */
export type PracticeMode = 'normal' | 'memorize' | 'listen';

/** A round as the learner has it before them. The functions below give the round that follows; none changes one. */
export type Round = {
  items: QuestionBankItem[];
  roundBadge: RoundBadge;
  /** What a round took that is handed in, in seconds. */
  lastSettledDurationSec: number | null;
  /** The learner reads the explanations of a round that is handed in; otherwise its summary shows. */
  explainReviewMode: boolean;
  currentIndex: number;
  /** One label, the ticked labels joined by commas, or the text being typed on the question shown. */
  selectedLabel: string;
  /** Answers and verdicts go by the place of a question in the round, not by its id. */
  selectedAnswers: Record<number, string | undefined>;
  questionResults: Record<number, Verdict | undefined>;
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
  lastSettledDurationSec: null,
  explainReviewMode: false,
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

type Practising = Round & { autoNextEnabled: boolean; practiceMode: PracticeMode };

/** Whether the next question follows `from` by itself, once it was answered or has been read aloud. */
export function movesOn(
  { currentIndex, items, questionResults, autoNextEnabled, practiceMode }: Practising,
  from: number,
  after: 'answer' | 'reading',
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

/** How long the round took whose summary shows; null while there is none to show. */
export const settlementShown = ({ lastSettledDurationSec, explainReviewMode }: Round) =>
  explainReviewMode ? null : lastSettledDurationSec;

/** Seconds; what is handed in takes no more. */
export const elapsedSeconds = ({ startedAt, lastSettledDurationSec }: Round, now: number) =>
  lastSettledDurationSec ?? Math.max(0, Math.floor((now - startedAt) / 1000));

/** Null without a time limit, and once the round is handed in. */
export const remainingSeconds = (round: Round, now: number) =>
  round.examSeconds > 0 && isAnswering(round)
    ? Math.max(0, round.examSeconds - elapsedSeconds(round, now))
    : null;

export function countResults({ questionResults }: Round) {
  const verdicts = Object.values(questionResults).filter(Boolean);
  const correctCount = verdicts.filter((verdict) => verdict === 'correct').length;
  return { answeredCount: verdicts.length, correctCount, wrongCount: verdicts.length - correctCount };
}

/** What the question shown tells already, and what it still asks. */
export function questionState(round: Round, practiceMode: PracticeMode) {
  const { items, currentIndex, selectedLabel, selectedAnswers, questionResults, explainReviewMode } = round;
  const result = questionResults[currentIndex];
  const isEssay = isEssayQuestionItem(items[currentIndex]);
  const kept = selectedAnswers[currentIndex]?.trim();
  const submitted = Boolean(result) || explainReviewMode;
  const showAnswer = submitted || practiceMode === 'memorize';
  return {
    /** It has a verdict, or the round is being reviewed. */
    submitted,
    showAnswer,
    isCorrect: showAnswer && result === 'correct',
    essayGraded: isEssay && Boolean(result),
    showEssayReference: practiceMode !== 'normal' || (isEssay && Boolean(kept || submitted)),
    reviewSlotUnanswered: explainReviewMode && !result && !(isEssay && (kept || selectedLabel.trim())),
  };
}

import type { PracticeAnswerCommit } from '@/lib/api/practice-sessions';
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

/** By place: undefined until it is read, null where the bank has it no longer. */
export type RoundItems = (QuestionBankItem | null | undefined)[];

/** What was typed or ticked and has no verdict yet, by place; `revealed` once it was held against the reference. */
export type Drafts = Record<number, { text: string; revealed?: boolean } | undefined>;

/** A round as the learner has it before them. The functions below give the round that follows; none changes one. */
export type Round = {
  items: RoundItems;
  /** The places of questions that the learner doesn't want to see, or that are gone. */
  leftOut: number[];
  roundBadge: RoundBadge;
  /** What a round took that is handed in, in seconds. */
  lastSettledDurationSec: number | null;
  /** The learner reads the explanations of a round that is handed in; otherwise its summary shows. */
  explainReviewMode: boolean;
  currentIndex: number;
  /**
   * One label, the ticked labels joined by commas, or typed text. What has no verdict yet can still change.
   * Answers and verdicts go by the place of a question in the round, not by its id.
   */
  selectedAnswers: Record<number, string | undefined>;
  questionResults: Record<number, Verdict | undefined>;
  /** Where typed text was held against the reference answer. */
  revealed: Record<number, boolean | undefined>;
  /** Where the clock counts from, in milliseconds: a resumed round began earlier by the time it had taken. */
  startedAt: number;
  /** Since when the question shown waits for an answer. */
  askedAt: number;
  /** 0 without a time limit. */
  examSeconds: number;
  /** The exam takes no more answers, whether or not it could be handed in yet. */
  timeIsOver: boolean;
};

export const emptyRound: Round = {
  items: [],
  leftOut: [],
  roundBadge: 'none',
  lastSettledDurationSec: null,
  explainReviewMode: false,
  currentIndex: 0,
  selectedAnswers: {},
  questionResults: {},
  revealed: {},
  startedAt: 0,
  askedAt: 0,
  examSeconds: 0,
  timeIsOver: false,
};

const isAnswering = ({ roundBadge, timeIsOver }: Round) =>
  roundBadge === 'current_in_progress' && !timeIsOver;

/** The places of the round's questions, in their order. */
export const shownPlaces = ({ items, leftOut }: Pick<Round, 'items' | 'leftOut'>) =>
  leftOut.length ? [...items.keys()].filter((place) => !leftOut.includes(place)) : [...items.keys()];

/** Leaves out what `isHidden` tells; whoever was there goes on to the next question, or back from the last. */
export function leaveOut(round: Round, isHidden: (item: QuestionBankItem) => boolean, now: number): Round {
  const leftOut = round.items.flatMap((item, place) =>
    item === null || (item && isHidden(item)) ? [place] : [],
  );
  const left = { ...round, leftOut };
  if (!leftOut.includes(round.currentIndex)) return left;
  const places = shownPlaces(left);
  const next = places.find((place) => place > round.currentIndex) ?? places.at(-1);
  return next === undefined ? left : moveTo(left, next, now);
}

export const moveTo = (round: Round, currentIndex: number, now: number): Round => ({
  ...round,
  currentIndex,
  askedAt: now,
});

export const answerHere = ({ selectedAnswers, currentIndex }: Round) => selectedAnswers[currentIndex] ?? '';
const isOpen = (round: Round) => isAnswering(round) && !round.questionResults[round.currentIndex];
const keepAnswer = (round: Round, answer: string): Round => ({
  ...round,
  selectedAnswers: { ...round.selectedAnswers, [round.currentIndex]: answer },
});

/** Ticks an option of a multiple choice, or takes the tick away, as long as it has no verdict. */
export const tickOption = (round: Round, label: string) =>
  isOpen(round) && isMultipleChoice(round.items[round.currentIndex])
    ? keepAnswer(round, toggleLabel(answerHere(round), label))
    : round;

export const typeAnswer = (round: Round, text: string) => (isOpen(round) ? keepAnswer(round, text) : round);

/** Confirms a typed answer, so that the reference answer shows; the learner has yet to judge it. */
export function revealReference(round: Round): Round {
  const text = answerHere(round).trim();
  if (!text || !isOpen(round)) return round;
  return { ...keepAnswer(round, text), revealed: { ...round.revealed, [round.currentIndex]: true } };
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

export const draftsOf = ({ selectedAnswers, questionResults, revealed }: Round): Drafts =>
  Object.fromEntries(
    Object.entries(selectedAnswers).flatMap(([place, text]) =>
      text && !questionResults[Number(place)] ? [[place, { text, revealed: revealed[Number(place)] }]] : [],
    ),
  );

/** What an earlier visit has left on the device. */
type Kept = { answers: PracticeAnswerCommit[]; drafts: Drafts };

/** Shows answers that the server doesn't have yet, and drafts where there is no answer. */
export function withKept(round: Round, { answers, drafts }: Kept): Round {
  const selectedAnswers = { ...round.selectedAnswers };
  const questionResults = { ...round.questionResults };
  const revealed: Round['revealed'] = {};
  for (const { question_index: place, selected_answer, self_assessed_correct } of answers) {
    const item = round.items[place];
    // Far from where the learner goes on, it shows once the server has it.
    if (!item) continue;
    selectedAnswers[place] = selected_answer;
    questionResults[place] = judgeAnswer(item, selected_answer, self_assessed_correct);
  }
  for (const [key, draft] of Object.entries(drafts)) {
    const place = Number(key);
    if (questionResults[place]) continue;
    selectedAnswers[place] = draft?.text;
    revealed[place] = draft?.revealed;
  }
  return { ...round, selectedAnswers, questionResults, revealed };
}

type Practising = Round & { autoNextEnabled: boolean; practiceMode: PracticeMode };

/** The place that follows `from` by itself, once that question was answered or has been read aloud. */
export function nextByItself(round: Practising, from: number, after: 'answer' | 'reading') {
  const { currentIndex, questionResults, autoNextEnabled, practiceMode } = round;
  const follows =
    after === 'reading'
      ? practiceMode === 'listen'
      : practiceMode === 'normal' && questionResults[from] === 'correct';
  if (!follows || !autoNextEnabled || currentIndex !== from) return;
  return shownPlaces(round).find((place) => place > from);
}

/** The same questions from the first, unanswered. */
export const restart = (round: Round, now: number): Round => ({
  ...emptyRound,
  items: round.items,
  leftOut: round.leftOut,
  currentIndex: shownPlaces(round)[0] ?? 0,
  examSeconds: round.examSeconds,
  roundBadge: 'current_in_progress',
  startedAt: now,
  askedAt: now,
});

/** How long the round took whose summary shows; null while there is none to show. */
export const settlementShown = ({ lastSettledDurationSec, explainReviewMode }: Round) =>
  explainReviewMode ? null : lastSettledDurationSec;

/** Seconds; what is handed in takes no more, and an exam never more than its time. */
export function elapsedSeconds({ startedAt, lastSettledDurationSec, examSeconds }: Round, now: number) {
  const spent = Math.max(0, Math.floor((now - startedAt) / 1000));
  return lastSettledDurationSec ?? (examSeconds ? Math.min(spent, examSeconds) : spent);
}

/** Null without a time limit, and once the round is handed in. */
export const remainingSeconds = (round: Round, now: number) =>
  round.examSeconds > 0 && round.roundBadge === 'current_in_progress'
    ? round.examSeconds - elapsedSeconds(round, now)
    : null;

export function countResults({ questionResults, leftOut }: Round) {
  const verdicts = Object.entries(questionResults).flatMap(([place, verdict]) =>
    verdict && !leftOut.includes(Number(place)) ? [verdict] : [],
  );
  const correctCount = verdicts.filter((verdict) => verdict === 'correct').length;
  return { answeredCount: verdicts.length, correctCount, wrongCount: verdicts.length - correctCount };
}

/** What the question shown tells already, and what it still asks. */
export function questionState(round: Round, practiceMode: PracticeMode) {
  const { items, currentIndex, revealed, questionResults, explainReviewMode } = round;
  const result = questionResults[currentIndex];
  const isEssay = isEssayQuestionItem(items[currentIndex]);
  const answer = answerHere(round);
  const submitted = Boolean(result) || explainReviewMode;
  const showAnswer = submitted || practiceMode === 'memorize';
  return {
    selectedLabel: isEssay ? answer : normalizeAnswer(answer),
    /** It has a verdict, or the round is being reviewed. */
    submitted,
    showAnswer,
    isCorrect: showAnswer && result === 'correct',
    essayGraded: isEssay && Boolean(result),
    showEssayReference:
      practiceMode !== 'normal' || (isEssay && Boolean(revealed[currentIndex] || submitted)),
    reviewSlotUnanswered: explainReviewMode && !result && !(isEssay && answer.trim()),
  };
}

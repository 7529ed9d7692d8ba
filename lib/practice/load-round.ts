import {
  type PracticeResumePayload,
  type PracticeSessionStart,
  practiceApi,
  WHOLE_BANK,
} from '@/lib/api/practice-sessions';
import { getQuestionBankItemsByIds, type QuestionBankItem } from '@/lib/api/question-banks';
import { filterOf, loadQuestions, type PracticeInput, type Questions, storedModeOf } from './filters';
import { restoreAnswersFromRecords } from './questions';
import { emptyRound, type Round } from './round';

/** The server's round that this visit to the page began, and its questions. */
export type BegunRound = { session_id: number; item_ids: number[] };

export type LoadedRound = {
  round: Round;
  /** How the server is told of a new round over these questions. */
  start: PracticeSessionStart;
  /** The server's round that goes on, if there is one. */
  sessionId: number | null;
};

/** The questions to practise, and how far the learner has come with them. */
export async function loadRound(input: PracticeInput, begun: BegunRound | null): Promise<LoadedRound> {
  const { bankId: bank_id, selectedGroupId, filterMode, targetItemId } = input;
  const filter = filterOf(filterMode);
  const practice_mode = storedModeOf(input);
  const chosenGroup = (filterMode !== 'exam' && selectedGroupId) || undefined;
  const [chosen, rounds] = await Promise.all([
    // Answering changes what is wrong or starred: a reload keeps the questions that the round began with.
    begun && !filter.resumes ? questionsOf(bank_id, begun) : filter.load(input),
    begun || filter.resumes ? findRounds({ bank_id, group_id: chosenGroup, practice_mode }) : [],
  ]);
  const isBegun = ({ session }: PracticeResumePayload) => session.session_id === begun?.session_id;
  const earlier = rounds.find((round) => filter.resumes || isBegun(round));
  const open = earlier?.session.finished_at ? undefined : earlier?.session;

  // Opened as a whole, a bank goes on with the chapter of its last round: places count in that chapter's list.
  const group_id = chosenGroup ?? ((practice_mode === 'chapter' && earlier?.session.group_id) || undefined);
  const { items } = group_id === chosenGroup ? chosen : await loadQuestions(bank_id, { group_id });
  const examSeconds = open?.exam_duration_seconds || chosen.examSeconds || 0;
  // The question that the visit was for has been seen by now.
  const target = earlier && isBegun(earlier) ? null : targetItemId;
  return {
    round: { ...roundOver(items, earlier, target), examSeconds },
    start: {
      group_id,
      practice_mode,
      total_count: items.length,
      force_new: false,
      exam_duration_seconds: examSeconds || undefined,
    },
    sessionId: open?.session_id ?? null,
  };
}

const questionsOf = (bank_id: number, { item_ids: ids }: BegunRound): Promise<Questions> =>
  getQuestionBankItemsByIds.orThrow({ bank_id, ids });

/** The rounds that can go on, the newest first, then the one handed in last. */
async function findRounds(query: { bank_id: number; group_id?: number; practice_mode: string }) {
  const [latest, ofBank, finished] = await Promise.all([
    practiceApi.latest(query),
    // Hidden from the first call once a chapter that was begun later is finished.
    query.group_id ? null : practiceApi.latest({ ...query, group_id: WHOLE_BANK }),
    practiceApi.lastFinished(query),
  ]);
  return [...[latest, ofBank].filter(isOpen), finished].filter((round) => round !== null);
}

/** What was begun over no questions stands for nothing. */
const isOpen = (round: PracticeResumePayload | null) =>
  round && !round.session.finished_at && (round.session.total_count > 0 || round.answer_records.length > 0);

/** Goes on with an earlier round over `items`, shows it again if it is handed in, or begins a new one. */
function roundOver(
  items: QuestionBankItem[],
  earlier?: PracticeResumePayload,
  targetItemId?: number | null,
): Round {
  if (!items.length) return emptyRound;
  const { session, answer_records = [] } = earlier ?? {};
  const isFinished = Boolean(session?.finished_at);
  const spent = session?.duration_seconds ?? 0;
  const target = items.findIndex(({ id }) => id === targetItemId);
  const left = isFinished ? 0 : (session?.last_question_index ?? 0);
  const currentIndex = target < 0 ? Math.min(Math.max(left, 0), items.length - 1) : target;
  const answered = restoreAnswersFromRecords(items, answer_records);
  const now = Date.now();
  return {
    ...emptyRound,
    ...answered,
    items,
    roundBadge: isFinished ? 'last_submitted_summary' : 'current_in_progress',
    lastSettledDurationSec: isFinished ? spent : null,
    // Who opens one question of a finished round wants to read it.
    explainReviewMode: isFinished && target >= 0,
    currentIndex,
    selectedLabel: answered.selectedAnswers[currentIndex] ?? '',
    startedAt: now - spent * 1000,
    askedAt: now,
  };
}

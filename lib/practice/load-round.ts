import {
  type PracticeResumePayload,
  type PracticeSessionStart,
  practiceApi,
} from '@/lib/api/practice-sessions';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { emptyRound, type Round } from './answering';
import { filterOf, loadQuestions, type PracticeInput, storedModeOf } from './filters';
import { restoreAnswersFromRecords } from './questions';

export type LoadedRound = {
  round: Round;
  /** How the server is told of a new round over these questions. */
  start: PracticeSessionStart;
  /** The server's round that goes on, if there is one. */
  sessionId: number | null;
  /** What the finished round took that is shown in place of a new one. */
  settledSeconds: number | null;
};

/** The questions to practise, and how far the learner has come with them. */
export async function loadRound(input: PracticeInput): Promise<LoadedRound> {
  const { bankId, selectedGroupId, filterMode, targetItemId } = input;
  const filter = filterOf(filterMode);
  const practice_mode = storedModeOf(input);
  const chosenGroup = (filterMode !== 'exam' && selectedGroupId) || undefined;
  const query = { bank_id: bankId, group_id: chosenGroup, practice_mode };
  const [chosen, latest, finished] = await Promise.all([
    filter.load(input),
    filter.resumes ? practiceApi.latest(query) : null,
    filter.resumes ? practiceApi.lastFinished(query) : null,
  ]);
  const live = latest && isOpen(latest) ? latest : null;
  const earlier = live ?? finished;

  // Opened as a whole, a bank goes on with the chapter of its last round: places count in that chapter's list.
  const group_id = chosenGroup ?? ((practice_mode === 'chapter' && earlier?.session.group_id) || undefined);
  const { items } = group_id === chosenGroup ? chosen : await loadQuestions(bankId, { group_id });
  const examSeconds = live?.session.exam_duration_seconds || chosen.examSeconds || 0;

  const round = roundOver(items, { live, finished, targetItemId, now: Date.now() });
  return {
    round: { ...round, examSeconds },
    start: {
      group_id,
      practice_mode,
      total_count: items.length,
      force_new: false,
      exam_duration_seconds: examSeconds || undefined,
    },
    sessionId: live?.session.session_id ?? null,
    settledSeconds:
      round.roundBadge === 'last_submitted_summary' ? (finished?.session.duration_seconds ?? 0) : null,
  };
}

/** A round that was opened and never answered stands for nothing. */
const isOpen = ({ session, answer_records }: PracticeResumePayload) =>
  !session.finished_at && (session.total_count > 0 || answer_records.length > 0);

type Earlier = {
  live: PracticeResumePayload | null;
  finished: PracticeResumePayload | null;
  targetItemId: number | null;
  now: number;
};

/** A round over `items`: the one that is open, else the one handed in last, else a new one. */
export function roundOver(items: QuestionBankItem[], { live, finished, targetItemId, now }: Earlier): Round {
  if (!items.length) return emptyRound;
  const target = items.findIndex(({ id }) => id === targetItemId);
  const left = Math.min(Math.max(live?.session.last_question_index ?? 0, 0), items.length - 1);
  const currentIndex = target < 0 ? left : target;
  const answered = restoreAnswersFromRecords(items, (live ?? finished)?.answer_records ?? []);
  const isFinished = !live && finished !== null;
  return {
    ...emptyRound,
    ...answered,
    items,
    roundBadge: isFinished ? 'last_submitted_summary' : 'current_in_progress',
    // Who opens one question of a finished round wants to read it.
    reviewing: isFinished && target >= 0,
    currentIndex,
    selectedLabel: answered.selectedAnswers[currentIndex] ?? '',
    startedAt: now - (live?.session.duration_seconds ?? 0) * 1000,
    askedAt: now,
  };
}

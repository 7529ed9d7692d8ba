import {
  type PracticeResumePayload,
  type PracticeSession,
  type PracticeSessionStart,
  practiceApi,
  WHOLE_BANK,
} from '@/lib/api/practice-sessions';
import { getQuestionBankItemsByIds } from '@/lib/api/question-banks';
import { beginClock } from '@/lib/study/clock';
import { filterOf, type PracticeInput, storedModeOf } from './filters';
import { bankList, type QuestionList, wholeList, withPage } from './question-list';
import { restoreAnswersFromRecords } from './questions';
import { emptyRound, type Round, type RoundItems, roundTime } from './round';

/** The server's round that this visit to the page began, and its questions where the next loading gives others. */
export type BegunRound = {
  session_id: number;
  item_ids?: number[];
  /** What its clock showed last, in milliseconds: who loads the page anew hasn't been away. */
  took?: number;
};

export type LoadedRound = {
  round: Round;
  questions: QuestionList;
  /** How the server is told of a new round over these questions. */
  start: PracticeSessionStart;
  /** The server's round that goes on or shows again, if there is one. */
  session?: PracticeSession;
};

/** The questions to practise, and how far the learner has come with them. */
export async function loadRound(input: PracticeInput, begun: BegunRound | null): Promise<LoadedRound> {
  const { bankId: bank_id, selectedGroupId, filterMode, targetItemId } = input;
  const filter = filterOf(filterMode);
  const practice_mode = storedModeOf(input);
  const chosenGroup = (filterMode !== 'exam' && selectedGroupId) || undefined;
  // One question of the bank may lie outside the chapter of its last round.
  const searched = chosenGroup ?? (targetItemId === null ? undefined : WHOLE_BANK);
  const ids = begun?.item_ids;
  const chosen = ids
    ? wholeList(() => getQuestionBankItemsByIds.orThrow({ bank_id, ids }))
    : filter.questions(input);
  const [page, rounds] = await Promise.all([
    chosen.pageAt(0),
    begun || filter.resumes ? findRounds({ bank_id, group_id: searched, practice_mode }) : [],
  ]);
  const { examSeconds: examTime = 0, hidesVerdicts = false, points = [], passMark = 0 } = page;
  const isBegun = ({ session }: PracticeResumePayload) => session.session_id === begun?.session_id;
  const last = rounds.find((round) => filter.resumes || isBegun(round));

  // Opened as a whole, a bank goes on with the chapter of its last round: places count in that chapter's list.
  const group_id = chosenGroup ?? ((practice_mode === 'chapter' && last?.session.group_id) || undefined);
  const questions = group_id === chosenGroup ? chosen : bankList(bank_id, { group_id });
  // The question that the visit was for has been seen by now.
  const target = last && isBegun(last) ? null : targetItemId;
  const { items, currentIndex, isTarget } = await openAt(questions, last?.session, target);
  const ownCount = last?.session.finished_at ? countOf(last) : Number.POSITIVE_INFINITY;
  // Who asks for a question that has come into the bank since the last round begins another.
  const earlier = isTarget && currentIndex >= ownCount ? undefined : last;
  const session = earlier?.session;
  const isFinished = Boolean(session?.finished_at);
  const examSeconds = (!isFinished && session?.exam_duration_seconds) || examTime;
  const spent = session?.duration_seconds ?? 0;
  const took = Math.max(spent * 1000, (last && isBegun(last) && begun?.took) || 0);
  const round: Round = {
    ...emptyRound,
    ...restoreAnswersFromRecords(earlier?.answer_records ?? []),
    items,
    ownCount: isFinished ? ownCount : Number.POSITIVE_INFINITY,
    roundBadge: isFinished ? 'last_submitted_summary' : 'current_in_progress',
    lastSettledDurationSec: isFinished ? spent : null,
    // Who opens one question of a finished round wants to read it.
    explainReviewMode: isFinished && isTarget,
    currentIndex,
    clock: beginClock(roundTime({ examSeconds }), took),
    askedAfter: took,
    examSeconds,
    hidesVerdicts,
    points,
    passMark,
  };
  return {
    round: items.length ? round : emptyRound,
    questions,
    start: {
      group_id,
      practice_mode,
      total_count: items.length,
      force_new: false,
      exam_duration_seconds: examSeconds || undefined,
    },
    session,
  };
}

/** How many questions a finished round had, of which older ones only know with how many they began. */
const countOf = ({ session, answer_records }: PracticeResumePayload) =>
  answer_records.reduce(
    (count, { question_index }) => Math.max(count, question_index + 1),
    session.total_count ?? Number.POSITIVE_INFINITY,
  );

/** Where the learner begins: at the question asked for, else where the round was left. */
async function openAt(questions: QuestionList, session: PracticeSession | undefined, target: number | null) {
  const left = session?.finished_at ? 0 : Math.max(session?.last_question_index ?? 0, 0);
  const found = target === null ? undefined : await questions.placeOf(target, left);
  const { total } = await questions.pageAt(0);
  const currentIndex = Math.min(found ?? left, Math.max(total - 1, 0));
  const unread: RoundItems = Array.from({ length: total });
  const items = withPage(unread, await questions.pageAt(currentIndex));
  return { items, currentIndex, isTarget: found !== undefined };
}

/** The rounds that can go on, the newest first, then the one handed in last. */
async function findRounds(query: { bank_id: number; group_id?: number; practice_mode: string }) {
  const [latest, ofBank, finished] = await Promise.all([
    practiceApi.latest(query),
    // Hidden from the first call once a chapter that was begun later is finished.
    query.group_id === undefined ? practiceApi.latest({ ...query, group_id: WHOLE_BANK }) : null,
    practiceApi.lastFinished(query),
  ]);
  return [...[latest, ofBank].filter(isOpen), finished].filter((round) => round !== null);
}

/** What the server has of a round by now. */
export async function findRound(bank_id: number, { session_id, group_id, practice_mode }: PracticeSession) {
  const rounds = await findRounds({ bank_id, group_id: group_id ?? WHOLE_BANK, practice_mode });
  return rounds.find(({ session }) => session.session_id === session_id);
}

/** What was begun over no questions stands for nothing, nor does an exam that was only looked at: its time is still to begin. */
const isOpen = (round: PracticeResumePayload | null) =>
  round &&
  !round.session.finished_at &&
  (round.answer_records.length > 0 ||
    (round.session.exam_duration_seconds ? round.session.duration_seconds : round.session.total_count) !== 0);

import type {
  FlashcardAnswerRecord,
  StudyAnswerRecord,
  StudySessionReport,
  StudySessionResult,
} from '@/lib/api/study-records';
import { logger } from '@/lib/logger';
import { percent } from '@/lib/percent';
import { deliverReport, keepReport } from './kept-reports';

export type StudySessionInput = {
  /** Names the round, however often it is told of: what is told later takes the place of what was told before. */
  round: string;
  /** Null for a guest, of whom nothing is told. */
  learnerId: number | null;
  contentId: number;
  /** The lesson and its course, where the round was opened from one. */
  nodeId?: number | null;
  courseId?: number | null;
  sessionType: StudySessionReport['session_type'];
  sessionSource?: string;
  totalCount: number;
  correctCount: number;
  wrongCount: number;
  /** Whatever is neither right nor wrong, unless it was counted. */
  skipCount?: number;
  isCompleted: boolean;
  /** In milliseconds, like `Date.now()`. */
  startedAt: number;
  /** In milliseconds. */
  took: number;
  flashcardDetail?: FlashcardAnswerRecord[];
  answerDetail?: StudyAnswerRecord[];
};

/**
 * Tells the server of a round that was studied. It never fails: where there is no answer the log keeps why, the
 * report is sent again later, and the learner goes on. `tag` names the caller in the log.
 */
export async function reportStudySession(
  input: StudySessionInput,
  tag = 'StudySession',
): Promise<StudySessionResult | undefined> {
  if (!input.learnerId) return;
  const report = reportOf(input);
  const { session_id, started_at, score, is_retry, flashcard_records, answer_records, ...summary } = report;
  logger.warn(`[${tag}] POST /study/sessions/report →`, {
    ...summary,
    flashcard_records: flashcard_records?.length ?? 0,
    answer_records: answer_records?.length ?? 0,
  });
  try {
    const session = await deliverReport(input.learnerId, report);
    const { id, user_id, completed_at = null } = session;
    logger.warn(`[${tag}] OK session_id=${id} user_id=${user_id} completed_at=${completed_at}`);
    return session;
  } catch (error) {
    logger.warn(`[${tag}] FAIL`, error);
  }
}

/**
 * Keeps what would be told of a round that isn't over: its learner may close the tab, or the phone end the app. It is
 * sent when the app is opened next, unless the round itself goes on.
 */
export function keepStudySession(input: StudySessionInput) {
  if (input.learnerId) keepReport(input.learnerId, reportOf(input));
}

export function reportOf(input: StudySessionInput): StudySessionReport {
  const { totalCount, correctCount, wrongCount, startedAt, took } = input;
  return {
    session_id: `${input.round} ${input.contentId}`,
    content_id: input.contentId,
    node_id: input.nodeId,
    course_id: input.courseId,
    session_type: input.sessionType,
    session_source: input.sessionSource ?? 'normal',
    total_count: totalCount,
    correct_count: correctCount,
    wrong_count: wrongCount,
    skip_count: input.skipCount ?? Math.max(0, totalCount - correctCount - wrongCount),
    score: percent(correctCount, totalCount),
    duration_seconds: Math.max(1, Math.round(took / 1000)),
    is_completed: input.isCompleted,
    is_retry: false,
    started_at: new Date(startedAt).toISOString(),
    flashcard_records: input.flashcardDetail,
    answer_records: input.answerDetail,
  };
}

import { call, orElse, type Page, page } from './call';
import { ifAny, list, type Reading, record } from './complete';
import { SHORT_TIMEOUT } from './http';
import type { RecentPracticeSession } from './practice-sessions';

export type FlashcardAnswerRecord = {
  flashcard_id: number;
  result: 'known' | 'unknown' | 'skip';
  card_index: number;
  time_spent_ms?: number;
};
export type StudyAnswerRecord = {
  question_id: number;
  is_correct: boolean;
  /** Both as JSON text. */
  selected_answer: string;
  correct_answer: string;
  question_type: string;
  question_index: number;
};
type Counts = { total_count: number; correct_count: number; wrong_count: number; skip_count: number };

/** A round that was studied; the server works out from it what is known, and when to review. */
export type StudySessionReport = Counts & {
  /** The round's own name. */
  session_id: string;
  content_id: number;
  node_id?: number | null;
  course_id?: number | null;
  session_type: 'flashcard' | 'cloze';
  /** "review", "random_recite", "wordbook" or "normal". */
  session_source: string;
  /** 0 to 100. */
  score: number;
  duration_seconds: number;
  is_completed: boolean;
  is_retry?: boolean;
  started_at: string;
  flashcard_records?: FlashcardAnswerRecord[];
  answer_records?: StudyAnswerRecord[];
};
export type StudySessionRow = Partial<Counts> & {
  id: number;
  user_id?: number;
  session_type: 'flashcard' | 'quiz' | 'cloze';
  content_id?: number | null;
  course_id?: number | null;
  duration_seconds: number;
  score?: number | null;
  is_completed: boolean;
  started_at?: string | null;
  completed_at?: string | null;
  created_at?: string | null;
};
export type StudySessionResult = StudySessionRow & {
  flashcard_srs?: { flashcard_id: number; next_review_at?: string | null }[];
};

/** How a gap text was filled in last, on whichever device. */
export type LastCloze = Pick<StudySessionReport, 'session_id' | 'duration_seconds' | 'is_completed'> & {
  /** Only of a round that is yet to end. */
  answer_records: StudyAnswerRecord[];
  created_at: string;
};

export type UnknownFlashcardRecord = {
  id: number;
  flashcard_id: number;
  content_id: number;
  /** Of the deck. */
  content_title?: string;
  created_at?: string;
};
/** Without an id for the cards that stand in no chapter. */
export type FlashcardGroupProgress = {
  group_id?: number | null;
  mastered_count: number;
  studied_count: number;
};
/** A card with its deck, or a course. */
export type StudyFavorite = {
  id: number;
  item_type: 'flashcard' | 'course';
  item_id: number;
  content_id?: number | null;
  course_id?: number | null;
  title?: string | null;
  /** Of the deck that a card belongs to. */
  content_title?: string;
};

/** What was studied within an hour of a day, of one course or bank, or of neither. */
export type StudyCount = {
  /** "2026-03-06", by the calendar of the device. */
  day: string;
  hour: number;
  type: StudySessionRow['session_type'] | 'question_bank';
  /** The number of the course or bank. */
  id: number | null;
  title: string | null;
  count: number;
  seconds: number;
};
/** What the learner has done lately, and what waits to be reviewed. */
export type StudyOverview = {
  studied: StudyCount[];
  /** Of today's calendar. */
  schedule: { total: number; completed: number };
  /** At any time. */
  has_studied: boolean;
  has_courses: boolean;
  banks: { id: number; title: string; wrong: number; notes: number }[];
  unknown_cards: number;
  /** Questions, cards and courses. */
  favorites: number;
};

/** One thing that was studied, of either kind. */
export type StudyTimelineEntry =
  | { kind: 'study'; data: StudySessionRow & { content_title?: string; course_title?: string } }
  | { kind: 'question_bank'; data: RecentPracticeSession & { bank_title?: string } };

type Slice = { limit?: number; offset?: number };

const overview = record<StudyOverview>({
  studied: list(record<StudyCount>({ count: 0, seconds: 0 })),
  schedule: record({ total: 0, completed: 0 }),
  banks: list(record<StudyOverview['banks'][number]>({ wrong: 0, notes: 0 })),
  unknown_cards: 0,
  favorites: 0,
});
const counts = { duration_seconds: 0, total_count: 0, correct_count: 0, wrong_count: 0 };
const studied = record<StudySessionRow>(counts);
const practised = record<RecentPracticeSession>({ ...counts, answered_count: 0 });
const timelineEntry: Reading<StudyTimelineEntry> = (sent) => {
  const entry = sent as StudyTimelineEntry;
  return entry.kind === 'study'
    ? { kind: entry.kind, data: studied(entry.data) }
    : { kind: entry.kind, data: practised(entry.data) };
};
const lastCloze = record<LastCloze>({ answer_records: list() });
const groupProgress = record<FlashcardGroupProgress>({ mastered_count: 0, studied_count: 0 });

export const studyRecordApi = {
  /** Counted from the day `since` to `today`, by a clock that is so many minutes ahead of UTC. */
  getOverview: call('GET /study/overview', { answer: overview })<
    StudyOverview,
    { since: string; today: string; ahead: number }
  >,
  getTimeline: call('GET /study/timeline', { answer: page(timelineEntry) })<Page<StudyTimelineEntry>, Slice>,
  reportSession: call('POST /study/sessions/report')<StudySessionResult, StudySessionReport>,
  listSessions: call('GET /study/sessions')<
    StudySessionRow[],
    Slice & { session_type?: string; content_id?: number; course_id?: number }
  >,
  getLastCloze: orElse(
    'getLastCloze',
    null,
    call('GET /study/contents/{content_id}/cloze/last', {
      answer: ifAny(lastCloze),
      timeout: SHORT_TIMEOUT,
    })<LastCloze | null>,
  ),
  getWrongAnswers: call('GET /study/wrong-answers')<
    unknown,
    Slice & { item_type?: string; content_id?: number }
  >,
  getUnknownFlashcards: call('GET /study/unknown-flashcards')<
    UnknownFlashcardRecord[],
    Slice & { content_id?: number }
  >,
  getUnknownFlashcardsCount: call('GET /study/unknown-flashcards/count', {
    answer: record<{ count: number }>({ count: 0 }),
  })<{ count: number }, { content_id?: number }>,
  getFlashcardGroupProgress: call('GET /study/flashcard-group-progress', { answer: list(groupProgress) })<
    FlashcardGroupProgress[],
    { content_id: number }
  >,
  listStudyFavorites: call('GET /study/favorites')<
    StudyFavorite[],
    Slice & { item_type?: StudyFavorite['item_type']; content_id?: number }
  >,
  addStudyFavorite: call('POST /study/favorites')<StudyFavorite, Omit<StudyFavorite, 'id' | 'content_title'>>,
  removeStudyFavorite: call('DELETE /study/favorites/{favorite_id}')<unknown>,
};

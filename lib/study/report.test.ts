/*
 * Checks how a round becomes a report, and what happens to a report that could not be sent. The
 * first tests call `reportOf` alone. The others go through `reportStudySession` and
 * `deliverKeptReports`, with `reportSession` replaced by a spy that throws the shared `failure`
 * while there is one and otherwise notes the course in `reached`.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/error';
import { type StudySessionResult, studyRecordApi } from '@/lib/api/study-records';
import { deliverKeptReports } from './kept-reports';
import { reportOf, reportStudySession, type StudySessionInput } from './report';

/**
 * Months count from 0, so 4 is May and the expected text begins with 2026-05-06.
 */
const startedAt = Date.UTC(2026, 4, 6, 7, 8, 9, 10);
/**
 * Of 8 items 1 is right and 2 are wrong, which leaves 5 skipped. The score is 1/8, 12.5 percent,
 * told as 13.
 */
const round: StudySessionInput = {
  round: '1',
  learnerId: 1,
  contentId: 7,
  sessionType: 'flashcard',
  totalCount: 8,
  correctCount: 1,
  wrongCount: 2,
  isCompleted: true,
  startedAt,
  took: 0,
};
afterEach(() => vi.restoreAllMocks());

test.each<[string, Partial<StudySessionInput>, number, object]>([
  ['a plain round', {}, 90_000, { session_source: 'normal', skip_count: 5, score: 13, duration_seconds: 90 }],
  ['a short one counts a second', {}, 300, { duration_seconds: 1 }],
  ['half seconds count up', {}, 1500, { duration_seconds: 2 }],
  ['an empty one', { totalCount: 0, correctCount: 0, wrongCount: 0 }, 2000, { skip_count: 0, score: 0 }],
  ['more answers than items', { totalCount: 2 }, 2000, { skip_count: 0 }],
  ['counted skips stand', { skipCount: 0 }, 2000, { skip_count: 0 }],
])('%s', (_, more, took, expected) => {
  // Matches a part of the report only, so that a row names just the fields it is about.
  expect(reportOf({ ...round, ...more, took })).toMatchObject(expected);
});

test('a lesson that is known to be none is told, one that nobody gave is left out', () => {
  // JSON drops fields that are undefined but keeps null, and that difference is what the server
  // gets to see.
  const sent = (input: StudySessionInput) => JSON.parse(JSON.stringify(reportOf(input)));
  expect(sent({ ...round, nodeId: null })).toMatchObject({
    node_id: null,
    started_at: '2026-05-06T07:08:09.010Z',
  });
  expect(sent(round)).not.toHaveProperty('node_id');
  expect(sent(round)).not.toHaveProperty('flashcard_records');
});

describe('a report that can’t be sent', () => {
  /** The courses of the rounds that the server has, in the order in which they came. */
  let reached: unknown[] = [];
  // Read at each call, so a test can mend the connection midway by setting it to undefined.
  let failure: Error | undefined;
  const signIn = (id: number) => localStorage.setItem('user_info', JSON.stringify({ id }));
  // The course doubles as the round's name, which gives each report its own `session_id` and makes
  // it recognisable in `reached`.
  const study = (courseId: number) =>
    reportStudySession({ ...round, round: `${courseId}`, courseId }, 'Cloze');

  beforeEach(() => {
    localStorage.clear();
    // Has to follow the clearing, which wipes `user_info` too.
    signIn(1);
    reached = [];
    failure = new ApiError('断开');
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(studyRecordApi, 'reportSession').mockImplementation(async ({ course_id }) => {
      if (failure) throw failure;
      reached.push(course_id);
      return { id: 1 } as StudySessionResult;
    });
  });

  test('is told to the log only, and goes out before the next one, once', async () => {
    expect(await study(1)).toBeUndefined();
    expect(console.warn).toHaveBeenLastCalledWith('[Cloze] FAIL', failure);
    failure = undefined;
    // Both calls run at once, and both could send the kept report of course 1. It must still
    // arrive a single time, and before course 2.
    await Promise.all([study(2), deliverKeptReports(1)]);
    await deliverKeptReports(1);
    expect(reached).toEqual([1, 2]);
  });

  test('waits for its own learner', async () => {
    await study(1);
    failure = undefined;
    signIn(2);
    await deliverKeptReports(2);
    // The round belongs to learner 1 while learner 2 is signed in, so it is kept as well.
    await study(3);
    expect(reached).toEqual([]);
    signIn(1);
    await deliverKeptReports(1);
    expect(reached).toEqual([1, 3]);
  });

  test('is given up once the server has refused it', async () => {
    // With a status the error is an answer from the server. The one set in `beforeEach` has none,
    // and its report is tried again.
    failure = new ApiError('内容不存在', 404);
    await study(1);
    failure = undefined;
    await deliverKeptReports(1);
    expect(reached).toEqual([]);
  });
});

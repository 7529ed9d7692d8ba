import { afterEach, expect, test, vi } from 'vitest';
import { studyRecordApi } from '@/lib/api/study-records';
import { reportOf, reportStudySession, type StudySessionInput } from './report';

const startedAt = Date.UTC(2026, 4, 6, 7, 8, 9, 10);
const round: StudySessionInput = {
  contentId: 7,
  sessionType: 'flashcard',
  totalCount: 8,
  correctCount: 1,
  wrongCount: 2,
  isCompleted: true,
  startedAt,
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
  expect(reportOf({ ...round, ...more }, startedAt + took)).toMatchObject(expected);
});

test('a lesson that is known to be none is told, one that nobody gave is left out', () => {
  const sent = (input: StudySessionInput) => JSON.parse(JSON.stringify(reportOf(input, startedAt)));
  expect(sent({ ...round, nodeId: null })).toMatchObject({
    node_id: null,
    started_at: '2026-05-06T07:08:09.010Z',
  });
  expect(sent(round)).not.toHaveProperty('node_id');
  expect(sent(round)).not.toHaveProperty('flashcard_records');
});

test('a report that fails is told to nobody but the log', async () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(studyRecordApi, 'reportSession').mockRejectedValue(new Error('断开'));
  expect(await reportStudySession(round, 'Cloze')).toBeUndefined();
  expect(log).toHaveBeenLastCalledWith('[Cloze] FAIL', new Error('断开'));
});

/*
 * Follows whole visits to a deck, from entering to leaving, and looks at what gets reported. Time
 * is faked and the report call is replaced by one that collects its input, so each test can set
 * how long a learner stays. Since reports run asynchronously, a test lets them settle before it
 * counts them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Flashcard } from '@/lib/api/study-items';
import { type StudySessionReport, type StudySessionResult, studyRecordApi } from '@/lib/api/study-records';
import { createFlashcardStudy } from './study';

/**
 * The deck arrives as 3, 1, 2 while `sort_order` says 1, 2, 3, which tells the two orders apart.
 */
const cards = [3, 1, 2].map((id): Flashcard => ({ id, front: `问${id}`, back: '', sort_order: id }));
const source = { learnerId: 1, contentId: 7, groupId: null, nodeId: null, courseId: 5 };
let reports: Partial<StudySessionReport>[] = [];
/**
 * Runs the timers already due and the pending promises without moving the clock on.
 */
const settled = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.setItem('user_info', '{"id":1}');
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  reports = [];
  vi.spyOn(studyRecordApi, 'reportSession').mockImplementation(async (report) => {
    reports.push(report);
    const flashcard_srs = cards.map(({ id }) => ({ flashcard_id: id, next_review_at: `day ${id}` }));
    return { id: 1, flashcard_srs } as StudySessionResult;
  });
});
afterEach(async () => {
  // Work still pending must finish under the fake timers and mocks, before both are taken away.
  await settled();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function visit(deck = cards) {
  const study = createFlashcardStudy(source);
  const leave = study.enter();
  study.open(deck);
  return { ...study, leave };
}

test('a round that ends is reported once, and tells when its last card comes again', async () => {
  const { answer, leave } = visit();
  await answer('known');
  await answer('skip');
  // The third card has the id 2. Leaving afterwards adds no report, as the round is completed.
  expect(await answer('unknown')).toBe('day 2');
  leave();
  await settled();
  expect(reports).toMatchObject([
    { content_id: 7, course_id: 5, total_count: 3, correct_count: 1, wrong_count: 1, skip_count: 1 },
  ]);
});

test('who begins anew while the last round is reported has an unreported one', async () => {
  const { answer, retryAll, flip, state, leave } = visit([cards[0] as Flashcard]);
  const reported = answer('known');
  // `answer` has already ended the round and sent its report by its first `await`, so this begins
  // a new round before the reply is in.
  retryAll();
  expect(await reported).toBeUndefined();
  expect(state.get().completed).toBe(false);
  vi.advanceTimersByTime(30_000);
  // Time counts only up to the learner's last action; without the flip the 30 seconds would be
  // lost and the new round be a mere look.
  flip();
  leave();
  await settled();
  expect(reports.map(({ is_completed }) => is_completed)).toEqual([true, false]);
});

const records = [{ card_index: 0 }, { card_index: 1 }];
// Three seconds without an answer leave no report, 30 seconds do. Two answers are enough at once,
// and are expected to last one second at least.
test.each([
  [3000, 0, []],
  [30_000, 0, [{ total_count: 0, score: 0, is_completed: false, duration_seconds: 30 }]],
  [0, 2, [{ total_count: 2, correct_count: 2, flashcard_records: records, duration_seconds: 1 }]],
])(
  'who turns a card after %i ms, with %i answers, has studied until then, or only looked',
  async (ms, count, expected) => {
    const { answer, flip, leave } = visit();
    // No need to await: two answers to three cards don't end the round, and the state changes at
    // once.
    for (let answered = 0; answered < count; answered++) answer('known');
    vi.advanceTimersByTime(ms);
    flip();
    // Ten idle minutes before leaving must not appear in the duration.
    vi.advanceTimersByTime(600_000);
    leave();
    await settled();
    expect(reports).toMatchObject(expected);
  },
);

test('the unknown cards are taken again and again, and all of them in the order of the deck', () => {
  const { answer, retryUnknown, retryAll, state } = visit();
  const ids = () => state.get().cards.map(({ id }) => id);
  answer('unknown');
  answer('known');
  answer('unknown');
  // Places 0 and 2 were unknown, which are the cards 3 and 2. The next retry draws on this smaller
  // round, but `retryAll` goes back to the full deck.
  retryUnknown();
  expect(ids()).toEqual([3, 2]);
  answer('known');
  answer('unknown');
  retryUnknown();
  expect(ids()).toEqual([2]);
  retryAll();
  expect(ids()).toEqual([1, 2, 3]);
});

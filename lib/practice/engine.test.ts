import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { practiceApi } from '@/lib/api/practice-sessions';
import { getQuestionBankItems } from '@/lib/api/question-banks';
import { getTestPaper } from '@/lib/api/test-papers';
import { clearAllHidden, markHidden } from '@/lib/hidden-content';
import { questions as asked } from '@/lib/platform/questions';
import { beginClock } from '@/lib/study/clock';
import { createPractice, type Practice } from './engine';
import type { PracticeInput } from './filters';
import { deliverKeptRounds } from './outbox';
import { elapsedSeconds, scoreOf, shownPlaces } from './round';
import { LOST, practiceServer, question, session } from './test';

vi.mock('@/lib/api/test-papers', () => ({ getTestPaper: vi.fn() }));

const server = practiceServer();
const items = [question(11), question(12), question(13)];
const settled = () => vi.advanceTimersByTimeAsync(0);
const left: Practice[] = [];
let person = 0;

beforeEach(() => {
  vi.useFakeTimers();
  person++;
  localStorage.setItem('user_info', JSON.stringify({ id: person }));
  vi.spyOn(getQuestionBankItems, 'orThrow').mockResolvedValue({ items, total: 3 });
});
afterEach(() => {
  for (const practice of left.splice(0)) practice.leave();
  vi.useRealTimers();
});

async function open(input: Partial<PracticeInput> = {}) {
  const practice = createPractice(
    {
      bankId: 7,
      selectedGroupId: 0,
      targetItemId: null,
      filterMode: '',
      randomCount: 30,
      questionType: '',
      questionTypeLabel: '',
      examPaperId: null,
      ...input,
    },
    person,
  );
  left.push(practice);
  practice.load();
  await vi.advanceTimersByTimeAsync(0);
  return practice;
}

test('a round whose start was lost can be answered, handed in and begun anew', async () => {
  server.fail = () => undefined;
  const lost = vi.spyOn(practiceApi, 'start').mockRejectedValueOnce(LOST).mockRejectedValueOnce(LOST);
  const practice = await open();
  expect(practice.state.get()).toMatchObject({ loading: false, items, roundBadge: 'current_in_progress' });
  practice.onSelectOption('B');
  expect(practice.state.get().questionResults).toEqual({ 0: 'wrong' });
  await settled();
  expect(practice.state.get().unsyncedAnswerCount).toBe(1);
  expect(await practice.submitPractice()).toMatchObject({
    success: true,
    completed: true,
    durationSeconds: 9,
  });
  expect(server.reached).toEqual(['start', '1: 0 B', '1: done']);
  expect(lost).toHaveBeenCalledTimes(3);

  server.lastFinished = { session: session({ finished_at: '2026-01-01T00:00:00Z' }), answer_records: [] };
  practice.onRestartPractice();
  await settled();
  practice.onSelectOption('A');
  await settled();
  expect(server.reached.slice(3)).toEqual(['start anew', '2: 0 A']);
});

test('whatever is still on its way when a round starts over stays with the old one', async () => {
  const practice = await open();
  practice.onSelectOption('A');
  practice.onRestartPractice();
  practice.onSelectOption('C');
  practice.goTo(1);
  await settled();
  expect(server.reached).toEqual(['start', '1: 0 A', '1: given up', 'start anew', '2: 0 C', '2: at 1']);
  expect(practice.state.get()).toMatchObject({ questionResults: { 0: 'wrong' }, currentIndex: 1 });
});

test('a bank goes on with the chapter of its open round, and starts over in that chapter', async () => {
  server.latest = {
    session: session({ session_id: 40, group_id: 5, last_question_index: 1, duration_seconds: 60 }),
    answer_records: [{ question_index: 0, selected_answer: 'a', is_correct: true }],
  };
  const practice = await open();
  expect(getQuestionBankItems.orThrow).toHaveBeenLastCalledWith(expect.objectContaining({ group_id: 5 }));
  expect(practice.state.get()).toMatchObject({
    currentIndex: 1,
    selectedAnswers: { 0: 'a' },
    questionResults: { 0: 'correct' },
    clock: beginClock(Date.now(), 60_000),
  });
  practice.onSelectOption('B');
  await settled();
  practice.onRestartPractice();
  await settled();
  expect(server.reached).toEqual(['40: 1 B', '40: given up', 'start 5 anew']);
});

test('a chapter that was finished later hides no open round over the whole bank', async () => {
  const whole = { session: session({ session_id: 40, last_question_index: 2 }), answer_records: [] };
  vi.spyOn(practiceApi, 'latest').mockImplementation(async ({ group_id }) => (group_id === 0 ? whole : null));
  server.lastFinished = { session: session({ finished_at: '2026-01-01T00:00:00Z' }), answer_records: [] };
  const practice = await open();
  expect(practice.state.get()).toMatchObject({ roundBadge: 'current_in_progress', currentIndex: 2 });
  expect(server.reached).toEqual([]);
});

test('a question outside the chapter of the last round is opened all the same', async () => {
  const chapter = { session: session({ session_id: 40, group_id: 5 }), answer_records: [] };
  vi.spyOn(practiceApi, 'latest').mockImplementation(async ({ group_id }) =>
    group_id === 0 ? null : chapter,
  );
  vi.spyOn(getQuestionBankItems, 'orThrow').mockImplementation(async ({ group_id }) =>
    group_id === 5 ? { items: [question(21), question(22)], total: 2 } : { items, total: 3 },
  );
  expect((await open({ targetItemId: 12 })).state.get()).toMatchObject({ items, currentIndex: 1 });
  expect((await open()).state.get().items).toHaveLength(2);
});

test('an open round is not closed because asking for it failed', async () => {
  server.fail = (call) => (call === 'latest' ? LOST : undefined);
  const practice = await open();
  expect(practice.state.get()).toMatchObject({ loading: false, error: LOST, items: [] });
  server.fail = () => undefined;
  await practice.load();
  expect(practice.state.get()).toMatchObject({ error: null, items });
  await settled();
  expect(server.reached).toEqual(['start']);
});

test('a finished round shows its summary, or the one question that was asked for', async () => {
  server.lastFinished = { session: session({ finished_at: '2026-01-01T00:00:00Z' }), answer_records: [] };
  const whole = await open();
  expect(whole.state.get()).toMatchObject({
    roundBadge: 'last_submitted_summary',
    explainReviewMode: false,
    lastSettledDurationSec: 9,
  });
  whole.onSelectOption('A');
  whole.goTo(1);
  const one = await open({ targetItemId: 13 });
  expect(one.state.get()).toMatchObject({
    currentIndex: 2,
    explainReviewMode: true,
    lastSettledDurationSec: 9,
  });
  await settled();
  expect(server.reached).toEqual([]);
});

test('a finished round keeps its result when its chapter grows, and the next one takes what is new', async () => {
  const answer = { question_index: 0, selected_answer: 'A', is_correct: true };
  const finished = session({ total_count: 2, finished_at: '2026-01-01T00:00:00Z' });
  server.lastFinished = { session: finished, answer_records: [answer, { ...answer, question_index: 1 }] };
  const practice = await open();
  expect(shownPlaces(practice.state.get())).toEqual([0, 1]);
  practice.onRestartPractice();
  expect(shownPlaces(practice.state.get())).toEqual([0, 1, 2]);
  expect((await open({ targetItemId: 13 })).state.get()).toMatchObject({
    roundBadge: 'current_in_progress',
    currentIndex: 2,
  });
});

test('who comes back at once finds the answer that was still on its way', async () => {
  const practice = await open();
  practice.onSelectOption('B');
  practice.leave();
  const latest = vi.spyOn(practiceApi, 'latest').mockImplementation(async () => {
    server.reached.push('asked');
    return null;
  });
  await open();
  expect(latest).toHaveBeenCalled();
  expect(server.reached.slice(0, 4)).toEqual(['start', '1: 0 B', '1: at 0', 'asked']);
});

test('the clock of a round goes on where the page is loaded anew', async () => {
  window.history.replaceState({ id: 'page' }, '');
  const practice = await open();
  practice.onSelectOption('A');
  await pass(practice, 20);
  practice.savePosition();
  const answer_records = [{ question_index: 0, selected_answer: 'A', is_correct: true }];
  server.latest = { session: session({ duration_seconds: 0 }), answer_records };
  const again = await open();
  expect(elapsedSeconds(again.state.get(), again.now())).toBe(20);
  window.history.replaceState(null, '');
});

test('a round that went on, and was handed in, on another device shows so at the next answer', async () => {
  const practice = await open();
  practice.onSelectOption('A');
  await settled();
  const answer_records = [
    { question_index: 0, selected_answer: 'A', is_correct: true },
    { question_index: 2, selected_answer: 'B', is_correct: false },
  ];
  server.told = { answered_count: 2 };
  server.latest = { session: session(server.told), answer_records };
  practice.goTo(1);
  await settled();
  expect(practice.state.get()).toMatchObject({ currentIndex: 1, selectedAnswers: { 0: 'A', 2: 'B' } });
  practice.goTo(0);
  practice.onAnswerAnew();
  practice.goTo(1);
  await settled();
  expect(practice.state.get().selectedAnswers).toEqual({ 0: undefined, 2: 'B' });

  server.told = { answered_count: 2, is_completed: true, finished_at: '2026-01-01T00:00:00Z' };
  server.latest = null;
  server.lastFinished = { session: session(server.told), answer_records };
  practice.goTo(2);
  await settled();
  expect(practice.state.get()).toMatchObject({
    roundBadge: 'current_submitted',
    lastSettledDurationSec: 9,
    questionResults: { 0: 'correct', 2: 'wrong' },
  });
});

test('who hands in what another device has handed in sees what stands there', async () => {
  const practice = await open();
  practice.onSelectOption('B');
  await settled();
  server.told = { correct_count: 1, is_completed: true, finished_at: '2026-01-01T00:00:00Z' };
  const answer_records = [{ question_index: 0, selected_answer: 'A', is_correct: true }];
  server.lastFinished = { session: session(server.told), answer_records };
  await practice.submitPractice();
  expect(practice.state.get()).toMatchObject({
    roundBadge: 'current_submitted',
    selectedAnswers: { 0: 'A' },
    questionResults: { 0: 'correct' },
  });
});

test('what is typed goes along with the next move, or after a while', async () => {
  vi.mocked(getQuestionBankItems.orThrow).mockResolvedValue({
    items: [question(11, { question_type: 'open_ended' }), question(12, { question_type: 'open_ended' })],
    total: 2,
  });
  const practice = await open();
  for (const text of ['欧', '欧姆', '欧姆定律']) practice.setSelectedLabel(text);
  await settled();
  expect(server.reached).toEqual(['start']);
  practice.goTo(1);
  await settled();
  practice.setSelectedLabel('牛顿');
  await pass(practice, 6);
  expect(server.reached).toEqual(['start', '1: 0 欧姆定律', '1: at 1', '1: 1 牛顿']);
});

test('who hands in and goes has handed in', async () => {
  const practice = await open();
  practice.submitPractice();
  practice.leave();
  await settled();
  expect(server.reached).toEqual(['start', '1: done']);
});

test('the next question follows a right answer, unless the learner has moved', async () => {
  const practice = await open();
  practice.setAutoNextEnabled(true);
  practice.onSelectOption('A');
  await vi.advanceTimersByTimeAsync(340);
  expect(practice.state.get().currentIndex).toBe(0);
  await vi.advanceTimersByTimeAsync(10);
  expect(practice.state.get().currentIndex).toBe(1);
  practice.onSelectOption('A');
  practice.goTo(0);
  await vi.advanceTimersByTimeAsync(1000);
  expect(practice.state.get().currentIndex).toBe(0);
});

async function openExam() {
  vi.mocked(getTestPaper).mockResolvedValue({
    id: 3,
    title: '模考',
    bank_id: 7,
    question_count: 3,
    total_score: 9,
    pass_score: 5.4,
    duration_minutes: 1,
    compose_mode: 'manual',
    items: items.map((item) => ({ id: item.id, question_bank_item_id: item.id, score: 3, question: item })),
  });
  return open({ filterMode: 'exam', examPaperId: 3, selectedGroupId: 5 });
}
/** Lets the time pass as the screen does, which looks at the clock once a second. */
async function pass(practice: Practice, seconds: number) {
  for (let second = 0; second < seconds; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    practice.tick();
  }
}

test('an exam whose time is over takes no more answers, and is handed in once the server can be reached', async () => {
  const practice = await openExam();
  practice.onSelectOption('A');
  await settled();
  server.fail = () => LOST;
  practice.goTo(1);
  await pass(practice, 61);
  practice.onSelectOption('A');
  expect(practice.state.get()).toMatchObject({
    roundBadge: 'current_in_progress',
    timeIsOver: true,
    questionResults: { 0: 'correct' },
  });
  server.fail = () => undefined;
  await pass(practice, 5);
  await settled();
  expect(practice.state.get()).toMatchObject({ roundBadge: 'current_submitted', lastSettledDurationSec: 9 });
  expect(scoreOf(practice.state.get()).score).toBe('3/9 分，未及格');
  expect(asked.get().map(({ message }) => message)).toEqual(['考试时间已到，已自动交卷']);
  expect(new Set(server.reached)).toEqual(new Set(['start', '1: 0 A', '1: done']));
});

test('an exam that could not be handed in waits on the device for the next start of the app', async () => {
  const practice = await openExam();
  await settled();
  server.fail = () => LOST;
  await pass(practice, 61);
  practice.leave();
  await settled();
  server.fail = () => undefined;
  await deliverKeptRounds(person);
  expect(server.reached).toEqual(['start', '1: done']);
});

test('an exam that was only looked at begins when it is opened again, any other goes on', async () => {
  const round = { exam_duration_seconds: 60, duration_seconds: 0 };
  server.latest = { session: session({ session_id: 40, ...round }), answer_records: [] };
  await openExam();
  expect(server.reached).toEqual(['start']);
  server.latest.session.duration_seconds = 50;
  await pass(await openExam(), 11);
  expect(server.reached).toContain('40: done');
});

const many = Array.from({ length: 450 }, (_, place) => question(100 + place));
function longBank() {
  const read = vi.spyOn(getQuestionBankItems, 'orThrow').mockClear();
  return read.mockImplementation(async ({ offset, limit }) => ({
    items: many.slice(offset ?? 0, (offset ?? 0) + (limit ?? 0)),
    total: many.length,
  }));
}

test('a long bank is read as far as the learner comes, and opens at any of its questions', async () => {
  const read = longBank();
  const practice = await open();
  expect([practice.state.get().items.length, read.mock.calls.length]).toEqual([450, 1]);
  practice.goTo(185);
  await settled();
  expect(practice.state.get().items[399]?.id).toBe(499);
  read.mockRejectedValueOnce(LOST);
  practice.goTo(449);
  await settled();
  expect(practice.state.get()).toMatchObject({ error: LOST, currentIndex: 449 });
  await practice.retry();
  expect(practice.state.get()).toMatchObject({ error: null });
  expect(practice.state.get().items[449]?.id).toBe(549);

  const noted = await open({ targetItemId: 410 });
  expect(noted.state.get()).toMatchObject({ currentIndex: 310 });
});

test('a question that the learner hides is left out from then on', async () => {
  const practice = await open();
  practice.onSelectOption('A');
  practice.goTo(1);
  await markHidden('quiz_question', 12);
  expect(practice.state.get()).toMatchObject({ currentIndex: 2, leftOut: [1] });
  practice.onSelectOption('A');
  await settled();
  expect(server.reached).toContain('1: 2 A');
  expect((await open({ selectedGroupId: 4, targetItemId: 12 })).state.get().currentIndex).toBe(2);
  await clearAllHidden();
});

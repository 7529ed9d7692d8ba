/*
 * Runs an outbox against a simulated practice server and checks which calls arrive, in what order,
 * and what stays in `localStorage`. `server.fail` gets each call and returns the error to raise,
 * or undefined to let it through; `server.reached` lists the calls that got through. Several tests
 * queue answers while calls fail, expect the delivery to reject, then lift the failure and deliver
 * again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/error';
import * as dialog from '@/lib/platform/dialog';
import { shelfFor } from './kept-rounds';
import { countUnsynced, createOutbox } from './outbox';
import { LOST, practiceServer } from './test';

const server = practiceServer();
/**
 * The outboxes read this through a closure before each call they send, so a test can change it
 * halfway through a delivery.
 */
let isSignedIn = true;
beforeEach(() => {
  isSignedIn = true;
  localStorage.clear();
});

/**
 * Each outbox starts with empty memory but shares the one `localStorage`, so a second one can play
 * a restarted app or another tab.
 */
const newOutbox = () => createOutbox(7, shelfFor(1, 7), async () => isSignedIn);
const kept = () => Object.values({ ...localStorage }).map((round) => JSON.parse(round));
const start = { practice_mode: 'chapter', total_count: 3, force_new: false };
const answer = (question_index: number, selected_answer: string) => ({
  question_id: 100 + question_index,
  question_index,
  question_type: 'single_choice',
  selected_answer,
  time_spent_ms: 5,
});
const at = (last_question_index: number) => ({ duration_seconds: 9, last_question_index });

test('what could not be sent goes out in its order once the server is back, each once', async () => {
  const outbox = newOutbox();
  server.fail = () => LOST;
  const round = outbox.open(start);
  outbox.addAnswer(round, answer(0, 'A'));
  await expect(outbox.deliver()).rejects.toThrow();
  outbox.addAnswer(round, answer(1, 'B'));
  await expect(outbox.deliver()).rejects.toThrow();
  expect(countUnsynced(outbox.state.get(), round)).toBe(2);

  server.fail = () => undefined;
  outbox.addAnswer(round, answer(2, 'C'));
  outbox.saveProgress(round, at(2));
  // The second call finds the first still running and waits for it, so nothing is sent twice.
  await Promise.all([outbox.deliver(), outbox.deliver()]);
  await outbox.finish(round, { ...at(2), is_completed: true });
  // The round must open first, since the other calls need its id: in "1: 0 A" round 1 gets answer
  // A to question 0.
  expect(server.reached).toEqual(['start', '1: 0 A', '1: 1 B', '1: 2 C', '1: at 2', '1: done']);
  expect([countUnsynced(outbox.state.get(), round), kept()]).toEqual([0, []]);
});

test('the last answer to a question stands, also when the one before is still on its way', async () => {
  const outbox = newOutbox();
  const round = outbox.open(start, 5);
  outbox.addAnswer(round, answer(0, 'A'));
  const sent = outbox.deliver();
  // B waits in the queue and C replaces it there. A is already on its way, and its arrival removes
  // only A, so C still goes out.
  outbox.addAnswer(round, answer(0, 'B'));
  outbox.addAnswer(round, answer(0, 'C'));
  await sent;
  expect(server.reached).toEqual(['5: 0 A', '5: 0 C']);
});

test('who joins a call that set out before the connection came back is not told of its failure', async () => {
  const outbox = newOutbox();
  const round = outbox.open(start, 5);
  outbox.addAnswer(round, answer(0, 'A'));
  // Fails just once: the first call swaps in a function that lets the later ones through.
  server.fail = () => {
    server.fail = () => undefined;
    return LOST;
  };
  outbox.deliver().catch(() => {});
  await outbox.finish(round, { ...at(0), is_completed: true });
  expect(server.reached).toEqual(['5: 0 A', '5: done']);
});

test('an answer that the server refuses or stumbles over holds up no other, only the end of its round', async () => {
  const outbox = newOutbox();
  const round = outbox.open(start, 5);
  const status = ['404', '500'];
  server.fail = (call) => {
    // The second word of "5: 0 A" is the question's index, so question 0 meets a 404, question 1 a
    // 500, and question 2 gets through.
    const code = status[Number(call.split(' ')[1])];
    return code ? new ApiError('不行', Number(code)) : undefined;
  };
  for (const place of [0, 1, 2]) outbox.addAnswer(round, answer(place, 'A'));
  await expect(outbox.finish(round, { ...at(2), is_completed: true })).rejects.toThrow();
  expect(server.reached).toEqual(['5: 2 A']);
  // The refused answer 0 is given up, while answer 1 stays for another try and holds back the end
  // of the round.
  expect(countUnsynced(outbox.state.get(), round)).toBe(1);
  server.fail = () => undefined;
  await outbox.deliver();
  expect(server.reached.slice(1)).toEqual(['5: 1 A', '5: done']);
});

test('a round given up keeps its own answers, and the next one its own', async () => {
  const outbox = newOutbox();
  server.fail = () => LOST;
  const first = outbox.open(start, 5);
  outbox.addAnswer(first, answer(0, 'A'));
  outbox.saveProgress(first, { ...at(0), is_completed: false });
  outbox.leave(first);
  const unanswered = outbox.open(start);
  // Never opened by the server and without answers, this round is dropped on leaving, so no plain
  // "start" shows up below.
  outbox.leave(unanswered);
  const second = outbox.open({ ...start, force_new: true });
  outbox.addAnswer(second, answer(0, 'B'));
  await expect(outbox.deliver()).rejects.toThrow();
  expect(countUnsynced(outbox.state.get(), second)).toBe(1);
  server.fail = () => undefined;
  await outbox.deliver();
  expect(server.reached).toEqual(['5: 0 A', '5: given up', 'start anew', '1: 0 B']);
});

test('answers outlive the app, unless their bank is gone', async () => {
  const before = newOutbox();
  server.fail = () => LOST;
  before.addAnswer(before.open(start), answer(0, 'A'));
  await expect(before.deliver()).rejects.toThrow();
  const left = { ...localStorage };

  // A refused start drops the whole round, as no screen of the new outbox shows it.
  server.fail = (call) => (call === 'start' ? new ApiError('题库不存在或已删除', 404) : undefined);
  const visit = async () => {
    const outbox = newOutbox();
    await outbox.enter();
    await outbox.exit();
  };
  await visit();
  expect([server.reached, kept()]).toEqual([[], []]);

  server.fail = () => undefined;
  Object.assign(localStorage, left);
  await visit();
  expect([server.reached, kept()]).toEqual([['start', '1: 0 A'], []]);
});

test('two tabs on one bank keep their answers apart', async () => {
  server.fail = () => LOST;
  for (const [place, tab] of [newOutbox(), newOutbox()].entries())
    tab.addAnswer(tab.open(start, 5), answer(place, 'A'));
  expect(kept().map(({ answers }) => answers[0].question_index)).toEqual([0, 1]);
});

test('nothing of one learner goes out while another is signed in', async () => {
  const outbox = newOutbox();
  const round = outbox.open(start, 5);
  outbox.addAnswer(round, answer(0, 'A'));
  outbox.addAnswer(round, answer(1, 'B'));
  // The learner signs out while the first answer is under way: that one still arrives, but the
  // check before the second throws and leaves it on the shelf.
  server.fail = () => {
    isSignedIn = false;
    return undefined;
  };
  await expect(outbox.deliver()).rejects.toThrow();
  expect(server.reached).toEqual(['5: 0 A']);
  expect(kept()[0].answers).toHaveLength(1);
  isSignedIn = true;
  server.fail = () => undefined;
  await outbox.deliver();
  expect(server.reached).toEqual(['5: 0 A', '5: 1 B']);
});

test('who answered after the hand-in elsewhere is told once how many answers came too late', async () => {
  const told = vi.spyOn(dialog, 'alert').mockReturnValue();
  const outbox = newOutbox();
  server.fail = () => LOST;
  const round = outbox.open(start, 5);
  for (const place of [0, 1]) outbox.addAnswer(round, answer(place, 'A'));
  await expect(outbox.deliver()).rejects.toThrow();
  server.fail = () => undefined;
  server.told = { is_completed: true, came_late: true };
  await outbox.deliver();
  // Nothing is due any more and the late questions were cleared after the first delivery, so no
  // second message appears.
  await outbox.deliver();
  expect(told.mock.calls.map(([title]) => title)).toEqual(['有 2 题没赶上交卷']);
});

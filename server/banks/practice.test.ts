// @vitest-environment node
import { expect, test } from 'vitest';
import type { Page } from '@/lib/api/call';
import type { CourseNode } from '@/lib/api/courses';
import type {
  PracticeResumePayload,
  PracticeSession,
  RecentPracticeSession,
} from '@/lib/api/practice-sessions';
import type { GroupProgress, QuestionBank, QuestionBankItem } from '@/lib/api/question-banks';
import type { TestPaper } from '@/lib/api/test-papers';
import { testServer } from '../test';
import type { QuestionDraft } from './records';

/**
 * The whole file shares one server and one store, so whatever a test adds is still there for the
 * tests after it. That is why each test signs in learners and builds banks of its own, and looks
 * results up by its own ids or titles.
 */
const { banks, contents, courses, exams, store, signIn, guest } = await testServer();

/**
 * The right answer is B for whatever is made here, so a test that sends A or C means a wrong
 * answer. The chapter is a path from the outermost title inwards; with an empty path the question
 * has no chapter.
 */
const choice = (question: string, chapter: string[] = []): QuestionDraft => ({
  question_type: 'single_choice',
  difficulty: 'easy',
  question,
  options: ['甲', '乙', '丙'].map((text, place) => ({ label: 'ABC'[place] ?? '', text })),
  answer: 'B',
  chapter,
});

/** A learner with a bank of four questions in two chapters, and the ways to practise it. */
async function learner() {
  const { ask, user } = await signIn();
  // Tests refer to these by place: 0 and 1 are answered by B, 2 by A and C together, 3 by the text
  // 丁. Places 0 and 1 lie in the first chapter, 2 and 3 in the second. Changing the order changes
  // what nearly all the tests below mean.
  const drafts = [
    choice('一', ['上篇']),
    choice('二', ['上篇']),
    { ...choice('三', ['下篇']), question_type: 'multiple_choice', answer: 'A、C' },
    { ...choice('四', ['下篇']), question_type: 'fill_blank', options: [], answer: '丁' },
  ];
  const { id } = banks.add({ user_id: user.id, title: '练习' }, drafts);
  const path = `/question-banks/${id}`;
  // The ids come from the API in the order of the bank, which lets a place in the drafts serve as
  // an index into the items.
  const { items } = (await ask<{ items: QuestionBankItem[] }>(`GET ${path}/items`)).body;
  const wrongIds = async () =>
    (await ask<{ items: QuestionBankItem[] }>(`GET ${path}/practice/wrong-items`)).body.items.map(
      ({ id }) => id,
    );
  return {
    id,
    ask,
    items,
    path,
    wrongIds,
    // What is passed in comes last in the spread, so it can replace the count of 4 as well as add
    // a mode, a chapter or a time.
    start: async (more = {}) =>
      (await ask<PracticeSession>(`POST ${path}/practice/sessions/start`, { total_count: 4, ...more })).body,
    // The place picks the question and is also sent as its index, so the two cannot disagree
    // within a call.
    answer: (session: PracticeSession, place: number, selected_answer: string, more = {}) =>
      ask<RecentPracticeSession>(`POST ${path}/practice/sessions/${session.session_id}/answers`, {
        question_id: items[place]?.id,
        question_index: place,
        selected_answer,
        ...more,
      }),
    // The defaults hand the round in as completed. A test that wants to leave a round without
    // completing it has to send that request by itself or override the flag.
    finish: async (session: PracticeSession, duration_seconds = 60, more = {}) =>
      (
        await ask<RecentPracticeSession>(`POST ${path}/practice/sessions/${session.session_id}/finish`, {
          duration_seconds,
          is_completed: true,
          last_question_index: 3,
          ...more,
        })
      ).body,
    // Gives null when there is no open round to go on with, which tests rely on as much as on the
    // session itself.
    latest: async (query = '') =>
      (await ask<PracticeResumePayload | null>(`GET ${path}/practice/sessions/latest${query}`)).body,
    lastFinished: async (query = '') =>
      (await ask<PracticeResumePayload | null>(`GET ${path}/practice/sessions/last-finished${query}`)).body,
  };
}

test('a round goes on where it stopped, with one answer for each question', async () => {
  const { ask, path, start, answer, finish, latest, lastFinished } = await learner();
  // Two questions have come into the bank since.
  const round = await start({ total_count: 2 });
  // The second answer to the same question replaces the first: A would be wrong, while b counts as
  // B, so case does not matter.
  await answer(round, 0, 'A');
  await answer(round, 0, 'b');
  // The stored answer is A、C. Neither the order of the letters nor the separator matters in the
  // comparison.
  await answer(round, 2, 'C,A');
  // The text equals the stored answer, yet the learner calls it wrong, and the learner's word
  // decides.
  const { body } = await answer(round, 3, '丁', { self_assessed_correct: false });
  // Places 0, 2 and 3 are answered, 0 and 2 of them rightly. The first try at place 0 is not
  // counted beside the second.
  expect(body).toMatchObject({ answered_count: 3, correct_count: 2, wrong_count: 1 });
  await ask(`POST ${path}/practice/sessions/${round.session_id}/progress`, {
    duration_seconds: 90,
    last_question_index: 3,
  });
  // The round was started with a count of 2 and now reports 4. The records come by question index
  // and leave out place 1, which nobody answered; the array has to match in length, so a record
  // for it would fail here.
  expect(await latest()).toMatchObject({
    session: {
      session_id: round.session_id,
      total_count: 4,
      duration_seconds: 90,
      last_question_index: 3,
      finished_at: null,
    },
    answer_records: [
      { question_index: 0, selected_answer: 'b', is_correct: true },
      { question_index: 2, selected_answer: 'C,A', is_correct: true },
      { question_index: 3, selected_answer: '丁', is_correct: false },
    ],
  });

  const finished = await finish(round, 120);
  expect(finished).toMatchObject({ duration_seconds: 120, is_completed: true });
  // Handing in twice gives the first result again: the 500 seconds are ignored and 120 stay. A
  // client may therefore repeat the request after losing a reply.
  expect(await finish(round, 500)).toEqual(finished);
  expect(await latest()).toBeNull();
  // Another device shows the round as it was before.
  await answer(round, 0, 'A');
  // Place 1 had no answer when the round ended, so this would be a new record. It must not get
  // into the finished round, just as the changed answers at 0 and 3 must not.
  await answer(round, 1, 'B');
  // An empty answer holds nothing to keep, so the late round below counts three answers from these
  // four requests: places 0, 1 and 3.
  await answer(round, 2, '');
  await answer(round, 3, '丙', { self_assessed_correct: true });
  expect((await lastFinished())?.answer_records).toMatchObject([
    { selected_answer: 'b', is_correct: true },
    { selected_answer: 'C,A', is_correct: true },
    { selected_answer: '丁', is_correct: false },
  ]);
  // The late answers are gathered in a round of their own, whose mode carries the id of the
  // finished one. The finished round keeps its 3 answers and 1 wrong.
  const recent = await ask<RecentPracticeSession[]>('GET /question-banks/practice/sessions/recent');
  expect(recent.body).toMatchObject([
    { practice_mode: `late_${round.session_id}`, answered_count: 3 },
    { session_id: round.session_id, answered_count: 3, wrong_count: 1 },
  ]);
});

test('an exam that shows no answers keeps them to itself until it is handed in, and counts no absence', async () => {
  const { id, ask, items, path, wrongIds, start, answer, finish } = await learner();
  const { body: paper } = await ask<{ test_paper_id: number }>(`POST ${path}/papers/generate-mock`, {
    question_type_counts: { single_choice: 2 },
  });
  // The mode with the id of the paper is what ties this round to it; the state of the paper
  // further down follows from this round.
  const exam = await start({
    practice_mode: `exam_${paper.test_paper_id}`,
    exam_duration_seconds: 3600,
  });
  // A is wrong, but the reply counts it as answered and gives neither a right nor a wrong one.
  // Even a wrong count of 1 would tell the learner the verdict during the exam.
  const { body } = await answer(exam, 0, 'A', { time_spent_ms: 20_000 });
  expect(body).toMatchObject({ answered_count: 1, correct_count: 0, wrong_count: 0 });
  expect(await wrongIds()).toEqual([]);
  const isBeingTaken = async () =>
    (await ask<TestPaper>(`GET /question-banks/papers/${paper.test_paper_id}`)).body.is_being_taken;
  // The teacher's export is refused with 409 while the exam is being taken, even to the owner of
  // the bank, who is the learner here.
  const forTeachers = `GET /question-banks/papers/${paper.test_paper_id}/export?format=txt&mode=teacher`;
  expect([await isBeingTaken(), (await ask(forTeachers)).status]).toEqual([true, 409]);
  // One wrong answer, not more: questions left open do not count as wrong. The verdict held back
  // until now shows up here and in the list of wrong questions.
  expect(await finish(exam, 3600)).toMatchObject({ wrong_count: 1, duration_seconds: 3600 });
  expect((await ask<TestPaper>(`GET /question-banks/papers/${paper.test_paper_id}`)).body).toMatchObject({
    is_being_taken: false,
    has_result: true,
  });
  expect(await wrongIds()).toEqual([items[0]?.id]);
  // The round lasted 3600 seconds by the clock, but the time credited as practice is the 20,000 ms
  // reported with the answer, that is 20 seconds.
  expect(store.rounds.first({ bank_id: id })?.spent).toMatchObject([{ seconds: 20 }]);
});

test('typed text is an answer without a verdict until its learner judges it', async () => {
  const { ask, path, items, wrongIds, start, answer, finish, latest, lastFinished } = await learner();
  // The type is changed in the store after the bank was made, because an open question cannot be
  // judged by comparing text and the helper has none.
  store.bankItems.change(items[0]?.id ?? 0, { question_type: 'open_ended' });
  const round = await start();
  await answer(round, 0, '还没写完', { is_draft: true });
  await answer(round, 2, 'A', { is_draft: true });
  await answer(round, 3, '错', { is_draft: true });
  // This draft is taken back by the empty answer that follows. Four places were filled and one is
  // cleared, which leaves 3 answered; drafts get no verdict, so both other counts stay 0.
  await answer(round, 1, 'A', { is_draft: true });
  expect((await answer(round, 1, '')).body).toMatchObject({
    answered_count: 3,
    correct_count: 0,
    wrong_count: 0,
  });
  expect((await latest())?.answer_records[0]).toMatchObject({
    selected_answer: '还没写完',
    is_correct: null,
  });
  // What can be compared is judged at the end.
  expect(await finish(round)).toMatchObject({ answered_count: 3, correct_count: 0, wrong_count: 2 });
  // A alone does not match A、C, and 错 does not match 丁, so places 2 and 3 are wrong. Place 0 has
  // no verdict and is not listed for review.
  expect(await wrongIds()).toEqual([items[2]?.id, items[3]?.id]);
  // The first entry is the chapter with places 0 and 1. Place 1 was cleared, so one question is
  // answered there, and without a verdict it is not correct either.
  const progress = await ask<GroupProgress[]>(`GET ${path}/practice/group-progress`);
  expect(progress.body[0]).toMatchObject({ answered_count: 1, correct_count: 0 });
  // The round is finished, but this question still waits for its verdict and the text is the same,
  // so the judgement is taken into the finished round: correct goes from 0 to 1, wrong stays at 2.
  const { body } = await answer(round, 0, '还没写完', { self_assessed_correct: true });
  expect(body).toMatchObject({ answered_count: 3, correct_count: 1, wrong_count: 2 });
  expect((await lastFinished())?.answer_records[0]).toMatchObject({ is_correct: true });
});

test('a short answer that is wrong is there to be reviewed before its round ends, until its learner accepts it', async () => {
  const { items, wrongIds, start, answer, latest } = await learner();
  store.bankItems.change(items[0]?.id ?? 0, { question_type: 'fill_blank', answer: '秦始皇' });
  const round = await start();
  // A draft may be half typed, so it does not put the question up for review although it differs
  // from the stored answer.
  await answer(round, 0, '嬴', { is_draft: true });
  expect(await wrongIds()).toEqual([]);
  await answer(round, 0, '嬴政');
  expect(await wrongIds()).toEqual([items[0]?.id]);
  // The question is already listed as wrong, yet the record has no verdict: a mismatch in typed
  // text stays open until the learner has judged it.
  expect((await latest())?.answer_records[0]).toMatchObject({ is_correct: null });
  await answer(round, 0, '嬴政', { self_assessed_correct: true });
  expect(await wrongIds()).toEqual([]);
});

test('an exam’s clock runs on while nobody is there, from when it was more than looked at', async () => {
  const { start, answer, latest } = await learner();
  const practice_mode = 'exam_0';
  const exam = await start({ practice_mode, exam_duration_seconds: 3600 });
  // Moving the start ten minutes back in the store stands in for waiting that long.
  const created_at = new Date(Date.now() - 600_000).toISOString();
  store.rounds.change(exam.session_id, { created_at });
  const spent = async () => (await latest(`?practice_mode=${practice_mode}`))?.session.duration_seconds;
  // Nothing is answered yet, so the ten minutes since the start do not count.
  expect(await spent()).toBe(0);
  await answer(exam, 0, 'A');
  // Once there is an answer, the time runs from the start of the round and not from that answer.
  // The test checks a lower bound because real time passes while it runs.
  expect(await spent()).toBeGreaterThanOrEqual(600);
});

test('an exam is handed in when its time is over, with all that was answered until then', async () => {
  const { ask, items, path, wrongIds, start, answer, finish, lastFinished } = await learner();
  const { body: paper } = await ask<{ test_paper_id: number }>(`POST ${path}/papers/generate-mock`, {
    question_type_counts: { single_choice: 2 },
  });
  const practice_mode = `exam_${paper.test_paper_id}`;
  // Gives the pair of being taken and having a result, so [false, true] means that an attempt was
  // handed in and can be looked at.
  const stands = async () => {
    const { body } = await ask<TestPaper>(`GET /question-banks/papers/${paper.test_paper_id}`);
    return [body.is_being_taken, body.has_result];
  };
  // Negative seconds lie in the past: at(-65) says that something was done 65 seconds ago.
  // Requests carry this time as the one that counts instead of their arrival.
  const at = (seconds: number) => ({ done_at: new Date(Date.now() + seconds * 1000).toISOString() });
  // Started 300 seconds ago with 60 allowed, so it is long overdue, but without an answer it is
  // neither handed in nor shown as being taken.
  const lookedAt = await start({ practice_mode, exam_duration_seconds: 60, ...at(-300) });
  exams.handInOverdue();
  expect([await stands(), store.rounds.get(lookedAt.session_id)?.is_completed]).toEqual([
    [false, false],
    false,
  ]);

  // Begun 65 seconds ago with 60 allowed, this one is 5 seconds over. That is too little for the
  // server to step in, which leaves the learner's own device time to hand in.
  const exam = await start({ practice_mode, exam_duration_seconds: 60, ...at(-65) });
  await answer(exam, 0, 'A', at(-60));
  exams.handInOverdue();
  expect(await stands(), 'whoever is there hands in by themselves').toEqual([true, false]);
  // Now the start lies 80 seconds back and the round is 20 seconds over, enough for the next call
  // to hand it in with its one wrong answer.
  store.rounds.change(exam.session_id, { created_at: at(-80).done_at });
  exams.handInOverdue();
  expect([await stands(), await wrongIds()]).toEqual([[false, true], [items[0]?.id]]);

  // A device without a connection tells later.
  const offline = await answer(exam, 1, 'B', { ...at(-30), time_spent_ms: 20_000 });
  // The exam ran from 80 to 20 seconds ago. An answer given 30 seconds ago falls inside, so it
  // still counts although the round was already handed in.
  expect(offline.body).toMatchObject({ came_late: false, correct_count: 1 });
  expect(store.rounds.get(exam.session_id)?.spent).toMatchObject([{ seconds: 20 }]);
  // Five seconds ago is past the end, so this C does not replace the B from before, and the count
  // of right answers stays 1.
  expect((await answer(exam, 1, 'C', at(-5))).body).toMatchObject({ came_late: true, correct_count: 1 });
  // The device reports 70 seconds, but the round keeps the 60 that were allowed.
  await finish(exam, 70);
  expect((await lastFinished(`?practice_mode=${practice_mode}`))?.session).toMatchObject({
    duration_seconds: 60,
    answered_count: 2,
    correct_count: 1,
    wrong_count: 1,
  });
});

test('a new start takes an unused round over and closes one with answers', async () => {
  const { items, start, answer, latest, lastFinished } = await learner();
  const first = await start();
  // Nobody has answered in the first round, so starting again gives the same session, even with
  // another question to begin at. Forcing a new one is what gets past this.
  expect((await start({ entry_item_id: items[1]?.id })).session_id).toBe(first.session_id);
  expect((await start({ force_new: true })).session_id).not.toBe(first.session_id);
  const used = await start();
  await answer(used, 0, 'B');
  // The round before it has an answer, so it is closed and not reused. Closing is not completing:
  // there is still no finished round at the end.
  const next = await start();
  expect(next.session_id).not.toBe(used.session_id);
  expect((await latest())?.session.session_id).toBe(next.session_id);
  expect(await lastFinished()).toBeNull();
});

test('a round that was begun anew elsewhere can still be handed in', async () => {
  const { ask, path, start, answer, finish, lastFinished } = await learner();
  const round = await start();
  await answer(round, 0, 'B');
  await start({ force_new: true });
  // Leaving without completing keeps the round open to a later finish, unlike a completed round,
  // which ignores further calls.
  const leave = await ask(`POST ${path}/practice/sessions/${round.session_id}/finish`, {
    is_completed: false,
  });
  expect(leave.body).toMatchObject({ is_completed: false });
  expect(await finish(round, 90)).toMatchObject({ is_completed: true, duration_seconds: 90 });
  expect((await lastFinished())?.session.session_id).toBe(round.session_id);
});

test('chapters keep rounds of their own, and the whole bank stays within reach', async () => {
  const { items, start, answer, finish, latest, lastFinished } = await learner();
  // Place 2 is the first question of the second chapter.
  const chapter = items[2]?.group_id ?? 0;
  const whole = await start();
  await finish(whole);
  const inChapter = await start({ group_id: chapter, total_count: 2 });
  // Without a filter, the newest open round is found even if it belongs to a chapter.
  expect((await latest())?.session).toMatchObject({ session_id: inChapter.session_id, group_id: chapter });
  expect(await latest(`?group_id=${chapter + 1000}`)).toBeNull();
  expect(await latest('?practice_mode=exam_1')).toBeNull();
  const again = await start();
  await answer(again, 0, 'B');
  await finish(inChapter);
  // The round over the whole bank is still open, but the unfiltered request gives null once the
  // chapter's round is finished. Asking for group 0 means rounds over the whole bank, and finds
  // it.
  expect([await latest(), (await latest('?group_id=0'))?.session.session_id]).toEqual([
    null,
    again.session_id,
  ]);
  // The chapter was finished later than the whole bank, yet without a filter the round over the
  // whole bank is given. The chapter's round has to be asked for by its id.
  expect((await lastFinished())?.session.session_id).toBe(whole.session_id);
  expect((await lastFinished(`?group_id=${chapter}`))?.session.session_id).toBe(inChapter.session_id);
});

test('questions without a chapter are found beside those that get one', async () => {
  const { ask, user } = await signIn();
  const bank = banks.add({ user_id: user.id, title: '错题' }, [choice('一'), choice('二')]);
  // Puts each chapter directly before its children, so the lists below show the nesting by order
  // alone.
  const chapters = () =>
    banks
      .chapters(bank)
      .flatMap((group) => [group, ...(group.children ?? [])])
      .map(({ title, question_count }) => `${title} ${question_count}`);
  expect(chapters()).toEqual([]);
  banks.grow(bank, [choice('三', ['刑法'])]);
  expect(chapters()).toEqual(['刑法 1', '其他题目 2']);
  banks.grow(bank, [choice('四', ['刑法', '总则']), choice('五')]);
  // 刑法 has 2 questions: one in 总则 and one of its own, which moves into a group for the rest inside
  // it. The last group is the one at the top, with 一, 二 and 五.
  expect(chapters()).toEqual(['刑法 2', '总则 1', '其他题目 1', '其他题目 3']);
  const path = `/question-banks/${bank.id}`;
  // Index 1 is the top-level group for the rest, since the children of 刑法 are not in this list.
  const others = banks.chapters(bank)[1]?.id;
  const { body } = await ask<{ total: number }>(`GET ${path}/items?group_id=${others}`);
  expect(body.total).toBe(3);
});

test('the newest verdict over all rounds decides what is to be reviewed', async () => {
  const { id, ask, items, path, start, answer, wrongIds } = await learner();
  const first = await start();
  await answer(first, 1, 'C');
  // Answered in reverse on purpose of the check below: the wrong questions come in the order of
  // the bank, not of the answers.
  await answer(first, 0, 'A');
  expect(await wrongIds()).toEqual([items[0]?.id, items[1]?.id]);
  const second = await start({ practice_mode: 'wrong' });
  await answer(second, 0, 'B');
  // Place 0 was wrong in the first round and right in the second, so it leaves the list. Place 1
  // was not answered again and stays.
  expect(await wrongIds()).toEqual([items[1]?.id]);

  await ask(`POST ${path}/items/${items[0]?.id}/favorite`);
  await ask(`PUT ${path}/items/${items[3]?.id}/note`, { body: '再看一遍' });
  const counts = await ask('POST /question-banks/practice/review-counts', { bank_ids: [id] });
  expect(counts.body).toEqual({ [id]: { wrong: 1, favorite: 1, notes: 1 } });
  const progress = await ask<GroupProgress[]>(`GET ${path}/practice/group-progress`);
  // Two questions are answered in the first chapter and one is right by its newest verdict, though
  // three answers were sent. The second chapter has no answers and no entry.
  expect(progress.body).toEqual([{ group_id: items[0]?.group_id, answered_count: 2, correct_count: 1 }]);
});

test('what arrives late counts for the time when it was done, and undoes nothing newer', async () => {
  const { id, items, start, answer, finish, latest, wrongIds } = await learner();
  const ago = (hours: number) => ({ done_at: new Date(Date.now() - hours * 3600_000).toISOString() });
  const newer = await start(ago(3));
  await answer(newer, 0, 'B', ago(2));
  await answer(newer, 1, 'A', ago(2));

  // This round reaches the server after the newer one but was begun 27 hours before it, as when a
  // device has been without a connection.
  const older = await start({ ...ago(30), force_new: true });
  await answer(older, 0, 'A', ago(29));
  await answer(older, 1, 'B', ago(29));
  await answer(older, 2, 'A', ago(29));
  // Place 0 stays right and place 1 stays wrong, since the answers from 2 hours ago outweigh those
  // from 29 hours ago. Place 2 has just the old answer, which therefore decides.
  expect(await wrongIds()).toEqual([items[1]?.id, items[2]?.id]);
  expect((await latest())?.session.session_id).toBe(newer.session_id);
  // The same rule holds inside a round: this B is from 4 hours ago and cannot replace the A from 2
  // hours ago.
  await answer(newer, 1, 'B', ago(4));
  expect(await wrongIds(), 'an older answer in the same round').toEqual([items[1]?.id, items[2]?.id]);

  const end = ago(28);
  // The end and the practice time are both booked at the moment given here, 28 hours ago, and not
  // at arrival. Otherwise old practice would count for today.
  await finish(older, 600, end);
  expect(store.rounds.first({ bank_id: id, is_completed: true })).toMatchObject({
    finished_at: end.done_at,
    spent: [{ at: end.done_at, seconds: 600 }],
  });
  expect((await latest())?.session.session_id).toBe(newer.session_id);
});

test('an answer that finds its round handed in changes no mark, and counts as practice of its own', async () => {
  const { ask, id, items, start, answer, finish, wrongIds } = await learner();
  const ago = (hours: number) => ({ done_at: new Date(Date.now() - hours * 3600_000).toISOString() });
  const round = await start(ago(9));
  await answer(round, 0, 'B', ago(8));
  await finish(round, 600, ago(5));
  const { body: before } = await ask(`GET /question-banks/${id}/practice/sessions/last-finished`);

  // Done 6 hours ago, before the round was finished 5 hours ago, but arriving after it. Here that
  // does not let the answers into the round.
  const offline = { ...ago(6), time_spent_ms: 20_000 };
  const sent = [
    await answer(round, 0, 'B', offline),
    await answer(round, 1, 'A', offline),
    await answer(round, 1, 'A', offline),
    await answer(round, 3, '丁。', { ...offline, is_draft: true }),
    await answer(round, 2, '', offline),
  ];
  // The first repeats what the round already holds and the last is empty, so neither is late. The
  // other three are, and the round's own count stays at 1 throughout.
  expect(sent.map(({ body }) => [body.came_late ?? false, body.answered_count])).toEqual([
    [false, 1],
    [true, 1],
    [true, 1],
    [true, 1],
    [false, 1],
  ]);
  expect((await ask(`GET /question-banks/${id}/practice/sessions/last-finished`)).body).toEqual(before);
  expect(await wrongIds()).toEqual([items[1]?.id]);
  const { body: recent } = await ask<RecentPracticeSession[]>('GET /question-banks/practice/sessions/recent');
  // Places 1 and 3 make two answers, and 丁。 counts as 丁 despite the full stop. The repeated
  // request adds no time: 2 × 20 seconds give 40.
  expect(recent.find(({ session_id }) => session_id !== round.session_id)).toMatchObject({
    answered_count: 2,
    correct_count: 1,
    total_count: 2,
    duration_seconds: 40,
    finished_at: offline.done_at,
  });
});

test('a private bank is there for its owner only, a public one for everybody', async () => {
  const { id, path, items, start } = await learner();
  const round = await start();
  const other = await signIn();
  const calls = [
    `GET ${path}`,
    `GET ${path}/items`,
    `GET ${path}/items/export?format=json`,
    `POST ${path}/practice/sessions/start`,
    `POST ${path}/practice/sessions/${round.session_id}/finish`,
    `PUT ${path}/items/${items[0]?.id}/note`,
  ];
  // Strangers get 404 and not 403, so the reply does not tell them that the bank exists.
  for (const call of calls)
    expect([call, (await other.ask(call, call.startsWith('GET') ? undefined : {})).status]).toEqual([
      call,
      404,
    ]);

  const shared = banks.add({ user_id: other.user.id, title: '公开', is_public: true }, [choice('五')]);
  expect((await guest(`GET /question-banks/${shared.id}/items`)).body).toMatchObject({ total: 1 });
  const { ask } = await signIn();
  // A public bank may be seen by everybody, so here the refusal is a 403 with its reason.
  const generate = await ask(`POST /question-banks/${shared.id}/generate`, { topic: '五' });
  expect(generate).toEqual({ status: 403, body: { detail: '只有题库创建者可以添加题目' } });
  const mine = async () =>
    (await ask<{ items: QuestionBank[] }>('GET /question-banks?include_public=false')).body;
  expect((await mine()).items).toEqual([]);
  // Practising a public bank is enough to put it in the learner's own list, without making them
  // related to it.
  await ask(`POST /question-banks/${shared.id}/practice/sessions/start`, { total_count: 1 });
  expect((await mine()).items).toMatchObject([
    { id: shared.id, usage_count: 1, viewer_relationship: 'none' },
  ]);
  expect((await ask(`GET /question-banks/${id}`)).status).toBe(404);
});

test('whoever began with a copy of a bank is led to it, until they delete it', async () => {
  const [author, { ask, user }] = [await signIn(), await signIn()];
  const original = banks.add({ user_id: author.user.id, title: '常识', is_public: true }, [choice('八')]);
  // The fallback throws, so the test stops here with a clear message if the user is missing.
  const copy = banks.give(original, store.users.get(user.id) ?? expect.fail('nobody'));
  const found = async () =>
    (await ask<Page<QuestionBank>>('GET /question-banks?include_public=true&keyword=常识')).body.items
      .filter(({ title }) => title === '常识')
      .map(({ id }) => id);
  // The search matches both the original and the copy, and the learner is shown the copy in place
  // of the original.
  expect(await found()).toEqual([copy.id]);
  const remove = async (id: number) => (await ask(`DELETE /question-banks/${id}`)).status;
  expect([await remove(original.id), await remove(copy.id)]).toEqual([403, 200]);
  expect(await found()).toEqual([original.id]);
});

test('the quiz of a course that was deleted stays with those who follow it alone', async () => {
  const [author, learner] = [await signIn(), await signIn()];
  const user = store.users.get(author.user.id) ?? expect.fail('nobody');
  const course = courses.add(user, { title: '课', is_public: true }, []);
  const lesson = courses.addLesson(course, { title: '节', sort_order: 0 }, '正文');
  const made = { title: '测验', content_format: 'quiz', node_id: lesson.id };
  const quiz = contents.add({ user_id: user.id, folder_id: null }, made);
  const bank = banks.add({ user_id: user.id, title: '测验', content_id: quiz.id }, [choice('九')]);
  courses.addItem(lesson, { content_id: quiz.id, title: '测验', item_type: 'quiz' });
  await learner.ask(`POST /learning/courses/${course.id}/fork`);
  const own = async () => (await author.ask<Page<QuestionBank>>('GET /question-banks')).body.items;
  // The owner cannot delete the bank while the lesson uses its quiz.
  expect(await own()).toMatchObject([{ id: bank.id, can_delete: false }]);
  await author.ask(`DELETE /learning/courses/${course.id}`);
  expect(await own()).toEqual([]);
  // The bank is not public; the learner still reaches it under the same id through the course they
  // forked, although it has gone from its author's list.
  expect((await learner.ask(`GET /question-banks/${bank.id}`)).status).toBe(200);
});

test('public notes are those of others', async () => {
  const [one, other] = [await signIn(), await signIn()];
  const bank = banks.add({ user_id: one.user.id, title: '笔记', is_public: true }, [choice('六')]);
  const { body } = await one.ask<{ items: QuestionBankItem[] }>(`GET /question-banks/${bank.id}/items`);
  const path = `/question-banks/${bank.id}/items/${body.items[0]?.id}`;
  await one.ask(`PUT ${path}/note`, { body: '记住乙', is_public: true });
  await other.ask(`PUT ${path}/note`, { body: '只给自己看' });
  // Nothing is listed: the first learner's own public note is left out, and the other's note was
  // saved without being made public.
  expect((await one.ask(`GET ${path}/public-notes`)).body).toEqual({ items: [], total: 0 });
  expect((await other.ask(`GET ${path}/public-notes`)).body).toMatchObject({
    items: [{ body: '记住乙', author: { id: one.user.id } }],
    total: 1,
  });
  // Leaving out the flag keeps the note public; a change of text does not reset it.
  await one.ask(`PUT ${path}/note`, { body: '改过' });
  expect((await one.ask(`GET ${path}/note`)).body).toMatchObject({ note: { body: '改过', is_public: true } });
});

test('a generated quiz and its bank are copied and removed together', async () => {
  const { ask, user } = await signIn();
  const form = new FormData();
  form.append('file', new File(['# 讲义'], '讲义.md'));
  const { body } = await ask<{ id: number }>('POST /study/contents/upload', form);
  const [source, owner] = [store.contents.get(body.id), store.users.get(user.id)];
  if (!source || !owner) throw new Error('nothing was uploaded');
  const quiz = contents.addMade(owner, source, { title: '测验', content_format: 'quiz' });
  const bank = banks.add({ user_id: user.id, title: '测验', content_id: quiz.id }, [choice('七', ['上篇'])]);
  expect((await ask(`GET /study/contents/${quiz.id}/quiz-routing`)).body).toMatchObject({ bank_id: bank.id });

  const other = await signIn();
  expect((await other.ask(`GET /study/contents/${quiz.id}/quiz-routing`)).status).toBe(404);
  expect((await guest(`GET /study/contents/${quiz.id}/quiz-routing`)).status).toBe(401);
  // Copying the quiz also makes a bank for the new owner, with questions, chapter and answers, so
  // removing the original later does not touch it.
  const copy = contents.copy(quiz, { user_id: other.user.id, folder_id: null, source_content_id: null });
  const { bank_id } = (await other.ask<{ bank_id: number }>(`GET /study/contents/${copy.id}/quiz-routing`))
    .body;
  const copied = await other.ask<{ items: QuestionBankItem[] }>(`GET /question-banks/${bank_id}/items`);
  expect(copied.body.items).toMatchObject([{ question: '七', category_label: '上篇', answer: 'B' }]);

  contents.remove([quiz]);
  expect((await ask(`GET /question-banks/${bank.id}`)).status).toBe(404);
  expect(store.bankItems.count({ bank_id: bank.id })).toBe(0);
  expect((await other.ask(`GET /question-banks/${bank_id}`)).status).toBe(200);
});

test('a quiz counts in the lesson that gives it, from wherever it is practised', async () => {
  const { id: bank_id, ask, start, answer, finish } = await learner();
  const user = store.users.get(store.banks.get(bank_id)?.user_id ?? 0) ?? expect.fail('nobody');
  const quiz = contents.add({ user_id: user.id, folder_id: null }, { title: '测验', content_format: 'quiz' });
  store.banks.change(bank_id, { content_id: quiz.id });
  const addLesson = () => {
    const lesson = courses.addLesson(
      courses.add(user, { title: '课' }, []),
      { title: '节', sort_order: 0 },
      '正文',
    );
    courses.addItem(lesson, { content_id: quiz.id, title: '测验', item_type: 'quiz' });
    return lesson;
  };
  // The default refers to a lesson declared further down. It is evaluated at the call, so the
  // first call has to come after that declaration.
  const step = async (lesson = first) =>
    (await ask<CourseNode>(`GET /learning/nodes/${lesson.id}`)).body.items?.find(
      ({ content_id }) => content_id === quiz.id,
    );

  const first = addLesson();
  const round = await start();
  // Sends no duration and no place, so what the lesson shows comes from the answers the round
  // already has.
  const leave = () =>
    ask(`POST /question-banks/${bank_id}/practice/sessions/${round.session_id}/progress`, {});
  await leave();
  expect(await step(), 'only looked at').toMatchObject({ status: 'not_started' });
  await answer(round, 0, 'B');
  await leave();
  // One of four questions is answered, which gives 25 percent.
  expect(await step()).toMatchObject({ status: 'in_progress', progress_percent: 25 });
  await finish(round);
  expect(await step()).toMatchObject({ status: 'completed', progress_percent: 100 });

  const later = addLesson();
  // The quiz was completed before this lesson was made. Starting the lesson takes that completion
  // over, with no new round.
  await ask(`POST /learning/nodes/${later.id}/start`);
  expect(await step(later), 'practised before').toMatchObject({ status: 'completed' });
});

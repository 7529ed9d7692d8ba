import { ApiError, isAboutThis, isRefusal, statusOf } from '@/lib/api/error';
import {
  type PracticeAnswerCommit,
  type PracticeEnd,
  type PracticeProgressUpdate,
  type PracticeSession,
  type PracticeSessionStart,
  practiceApi,
} from '@/lib/api/practice-sessions';
import { getCurrentUserId } from '@/lib/api/session';
import { logger } from '@/lib/logger';
import { alert } from '@/lib/platform/dialog';
import { reloadPractised } from '@/lib/question-bank/practised';
import { newName, type Shelf } from '@/lib/shelf';
import { createStore } from '@/lib/store';
import { banksWithKeptRounds, type KeptRound, shelfFor } from './kept-rounds';

export type Outbox = ReturnType<typeof createOutbox>;

/** The name of a round that the server has yet to open, or what it has yet to learn of an open one. */
type Due = string | PracticeAnswerCommit | PracticeProgressUpdate | PracticeEnd;

function firstDue({ name, sessionId, answers, progress }: KeptRound, passed: Set<Due>) {
  // What is handed in takes no more answers.
  const waits = progress && 'is_completed' in progress && answers.length > 0;
  const dues = sessionId === null ? [name] : [...answers, waits ? null : progress];
  return dues.find((due) => due && !passed.has(due));
}

/** What waits here counts for the time when it was done. */
const dated = <Doing>(doing: Doing) => ({ ...doing, done_at: new Date().toISOString() });

const tellLate = (count: number) =>
  alert(
    `有 ${count} 题没赶上交卷`,
    `这一轮已经交卷，成绩不再改变。这 ${count} 题按作答的时间另记为练习，答错的在错题本里。`,
  );

/** A round that nobody answered is not worth opening later. */
const isWorthKeeping = ({ sessionId, answers, progress }: KeptRound) =>
  answers.length > 0 || (sessionId !== null && progress !== null);

/**
 * Takes the answers to one bank's questions to the server: one at a time, in the order in which they were given,
 * each until the server has it, and only while their learner is signed in. All of it lies on the shelf meanwhile.
 */
export function createOutbox(bank_id: number, shelf: Shelf<KeptRound>, isSignedIn: () => Promise<boolean>) {
  const state = createStore({ rounds: [] as KeptRound[], failing: false });
  /** The rounds that a screen still shows. */
  const shown = new Set<string>();
  /** What the server said last of each round. */
  const told = new Map<string, PracticeSession>();
  /** The questions whose answers found their round handed in, as long as nobody was told. */
  const late = new Set<number>();
  /** The rounds that this device has handed in. */
  const handedIn = new Set<string>();
  let visitors = 0;
  let collecting: Promise<void> | null = null;
  let running: Promise<void> | null = null;

  const roundOf = (name: string) => state.get().rounds.find((one) => one.name === name);
  const setRounds = (rounds: KeptRound[]) => state.set({ ...state.get(), rounds });
  function change(name: string, fields: (before: KeptRound) => Partial<KeptRound>) {
    const before = roundOf(name);
    if (!before) return;
    const after = { ...before, ...fields(before) };
    setRounds(state.get().rounds.map((one) => (one === before ? after : one)));
    if (isWorthKeeping(after)) shelf.write(after);
    else shelf.remove(name);
  }
  function drop(name: string) {
    setRounds(state.get().rounds.filter((one) => one.name !== name));
    shelf.remove(name);
    shelf.letGo(name);
  }

  async function collect() {
    try {
      const left = await shelf.takeLeft();
      setRounds([...left, ...state.get().rounds]);
    } finally {
      collecting = null;
    }
  }

  async function send({ name, start, sessionId }: KeptRound, due: Due) {
    if (!(await isSignedIn())) throw new ApiError('登录后才能同步', 401);
    if (typeof due === 'string') {
      const { session_id } = await practiceApi.start({ bank_id, ...start });
      return change(due, () => ({ sessionId: session_id }));
    }
    const round = { bank_id, session_id: Number(sessionId) };
    if ('question_id' in due) {
      const session = await practiceApi.commitAnswer({ ...round, ...due });
      told.set(name, session);
      if (session.came_late) late.add(due.question_id);
    } else if ('is_completed' in due) {
      told.set(name, await practiceApi.finish({ ...round, ...due }));
      handedIn.add(name);
    } else told.set(name, await practiceApi.saveProgress({ ...round, ...due }));
  }

  const settle = ({ name }: KeptRound, due: Due) =>
    change(name, ({ answers, progress }) => ({
      answers: answers.filter((answer) => answer !== due),
      progress: progress === due ? null : progress,
    }));

  async function sendAll() {
    /** What the server stumbled over this time; it must not hold up the rest. */
    const passed = new Set<Due>();
    try {
      for (let next = nextDue(passed); next; next = nextDue(passed)) {
        const [round, due] = next;
        try {
          await send(round, due);
          settle(round, due);
        } catch (error) {
          logger.error('[QuestionPractice] 同步失败', error);
          if (isRefusal(error) && due !== round.name) settle(round, due);
          else if (isRefusal(error) && !shown.has(round.name)) drop(round.name);
          else if (isAboutThis(error)) passed.add(due);
          else throw error;
        }
      }
      state.set({ ...state.get(), failing: passed.size > 0 });
    } catch (error) {
      // After a 401 the learner is asked to sign in, and needn't be told of a bad connection as well.
      state.set({ ...state.get(), failing: statusOf(error) !== 401 });
      throw error;
    } finally {
      running = null;
      if (late.size) tellLate(late.size);
      late.clear();
    }
  }

  function nextDue(passed: Set<Due>): [KeptRound, Due] | undefined {
    for (const round of state.get().rounds) {
      const due = firstDue(round, passed);
      if (due) return [round, due];
    }
  }

  /** Done once everything that was here has gone out; fails when the server can't be reached. */
  async function deliver(): Promise<void> {
    if (running) {
      // This delivery may have begun without a connection: when it fails, another is tried below.
      const arrived = await running.then(
        () => true,
        () => false,
      );
      if (arrived) return;
    }
    if (nextDue(new Set())) running ??= sendAll();
    await running;
  }

  return {
    state,
    deliver,
    /** Takes over what is left on the device, unless another tab has it. */
    async enter() {
      visitors++;
      collecting ??= collect();
      await collecting;
    },
    /** Sends what is left. What can't be sent stays on the device, for whoever enters next. */
    async exit() {
      await collecting;
      await deliver().catch(() => {});
      visitors--;
      if (visitors) return;
      for (const { name } of state.get().rounds) shelf.letGo(name);
      setRounds([]);
    },
    /** The server's id of a round, once it has opened it. */
    sessionOf: (name: string) => roundOf(name)?.sessionId,
    /** What the server said last of a round, to which another device may have added. */
    toldOf: (name: string) => told.get(name),
    /** What the device has of a round that the server knows. */
    keptOf: (sessionId: number) => state.get().rounds.find((one) => one.sessionId === sessionId),
    /** Begins a round, or goes on with one that the server has open. */
    open(start: PracticeSessionStart, sessionId: number | null = null) {
      const left = state.get().rounds.find((one) => sessionId && one.sessionId === sessionId);
      const name = left && !shown.has(left.name) ? left.name : newName();
      shown.add(name);
      if (name === left?.name) return name;
      shelf.take(name);
      const round: KeptRound = { name, start: dated(start), sessionId, answers: [], progress: null };
      setRounds([...state.get().rounds, round]);
      return name;
    },
    /** A newer answer to a question takes the place of one that still waits. */
    addAnswer: (name: string, answer: PracticeAnswerCommit) =>
      change(name, ({ answers }) => ({
        answers: [...answers.filter((one) => one.question_index !== answer.question_index), dated(answer)],
      })),
    /** Late progress doesn't undo the end of a round; only `opensAgain` does. */
    saveProgress: (name: string, progress: KeptRound['progress'], opensAgain = false) =>
      change(name, ({ progress: before }) =>
        before && 'is_completed' in before && !opensAgain ? {} : { progress: progress && dated(progress) },
      ),
    /** Hands in a round. It fails where that can't be done now, and is then sent later. */
    async finish(name: string, end: PracticeEnd) {
      change(name, () => ({ progress: dated(end) }));
      await deliver();
      const session = told.get(name);
      if (!session || !handedIn.has(name)) throw new Error('The server has not taken the end of the round');
      return session;
    },
    /** The screen of the round has closed. What wasn't sent yet still will be. */
    leave(name: string) {
      shown.delete(name);
      const left = roundOf(name);
      if (left && !isWorthKeeping(left)) drop(name);
    },
  };
}

/** How many answers of a round have not reached the server though it was tried. */
export const countUnsynced = (
  { rounds, failing }: { rounds: KeptRound[]; failing: boolean },
  name: string,
) => (failing ? (rounds.find((one) => one.name === name)?.answers.length ?? 0) : 0);

const outboxes = new Map<string, Outbox>();

export function outboxOf(userId: number, bankId: number) {
  const key = `${userId}:${bankId}`;
  const isSignedIn = async () => (await getCurrentUserId()) === userId;
  const outbox = outboxes.get(key) ?? createOutbox(bankId, shelfFor(userId, bankId), isSignedIn);
  outboxes.set(key, outbox);
  return outbox;
}

/** Sends whatever a learner's practice has left on this device. */
export async function deliverKeptRounds(userId: number) {
  const banks = await banksWithKeptRounds(userId);
  for (const bankId of banks) {
    const outbox = outboxOf(userId, bankId);
    await outbox.enter();
    await outbox.exit();
  }
  const left = await banksWithKeptRounds(userId);
  if (left.length < banks.length) reloadPractised();
}

import { ApiError } from '@/lib/api/error';
import {
  type PracticeAnswerCommit,
  type PracticeEnd,
  type PracticeProgressUpdate,
  type PracticeSessionStart,
  practiceApi,
} from '@/lib/api/practice-sessions';
import { logger } from '@/lib/logger';
import { forgetWithPerson } from '@/lib/person';
import { store } from '@/lib/platform/store';
import { createStore } from '@/lib/store';

/** What the server has yet to learn of one round. */
export type Delivery = {
  /** Tells the rounds on this device apart, also while the server has not opened them. */
  round: string;
  start: PracticeSessionStart;
  sessionId: number | null;
  /** Oldest first. */
  answers: PracticeAnswerCommit[];
  /** How far the learner is, or where they gave the round up. */
  progress: PracticeProgressUpdate | PracticeEnd | null;
};

export type Outbox = ReturnType<typeof createOutbox>;

/** The name of a round that the server has yet to open, or what it has yet to learn of an open one. */
type Due = string | PracticeAnswerCommit | PracticeProgressUpdate | PracticeEnd;

const statusOf = (error: unknown) => (error instanceof ApiError ? error.status : 0);
/** The server understood and said no: asking again would change nothing. */
const isRefusal = (error: unknown) => [400, 403, 404, 409, 413, 422].includes(statusOf(error));

const firstDue = ({ round, sessionId, answers, progress }: Delivery, passed: Set<Due>) =>
  (sessionId === null ? [round] : [...answers, progress]).find((due) => due && !passed.has(due));

/** A round that nobody answered is not worth opening later. */
const isWorthKeeping = ({ sessionId, answers, progress }: Delivery) =>
  answers.length > 0 || (sessionId !== null && progress !== null);

/**
 * Takes the answers to one bank's questions to the server: one at a time, in the order in which they were
 * given, each until the server has it. `keep` is told of what is still here after every change.
 */
export function createOutbox(bank_id: number, kept: Delivery[], keep: (deliveries: Delivery[]) => void) {
  const state = createStore({ deliveries: kept, failing: false });
  /** The rounds that a screen still shows. */
  const shown = new Set<string>();
  let running: Promise<void> | null = null;

  const deliveryOf = (round: string) => state.get().deliveries.find((one) => one.round === round);
  function setDeliveries(deliveries: Delivery[]) {
    state.set({ ...state.get(), deliveries });
    keep(deliveries.filter(isWorthKeeping));
  }
  function change(round: string, fields: (before: Delivery) => Partial<Delivery>) {
    if (!deliveryOf(round)) return;
    setDeliveries(
      state.get().deliveries.map((one) => (one.round === round ? { ...one, ...fields(one) } : one)),
    );
  }
  const drop = (round: string) => setDeliveries(state.get().deliveries.filter((one) => one.round !== round));

  async function send({ start, sessionId }: Delivery, due: Due) {
    if (typeof due === 'string') {
      const { session_id } = await practiceApi.start({ bank_id, ...start });
      return change(due, () => ({ sessionId: session_id }));
    }
    const round = { bank_id, session_id: Number(sessionId) };
    if ('question_id' in due) await practiceApi.commitAnswer({ ...round, ...due });
    else if ('is_completed' in due) await practiceApi.finish({ ...round, ...due });
    else await practiceApi.saveProgress({ ...round, ...due });
  }

  const settle = ({ round }: Delivery, due: Due) =>
    change(round, ({ answers, progress }) => ({
      answers: answers.filter((answer) => answer !== due),
      progress: progress === due ? null : progress,
    }));

  async function sendAll() {
    /** What the server stumbled over this time; it must not hold up the rest. */
    const passed = new Set<Due>();
    try {
      for (let next = nextDue(passed); next; next = nextDue(passed)) {
        const [delivery, due] = next;
        try {
          await send(delivery, due);
          settle(delivery, due);
        } catch (error) {
          logger.error('[QuestionPractice] 同步失败', error);
          if (isRefusal(error) && due !== delivery.round) settle(delivery, due);
          else if (isRefusal(error) && !shown.has(delivery.round)) drop(delivery.round);
          else if (statusOf(error) >= 400 && statusOf(error) !== 401) passed.add(due);
          else throw error;
        }
      }
      state.set({ ...state.get(), failing: passed.size > 0 });
    } catch (error) {
      state.set({ ...state.get(), failing: true });
      throw error;
    } finally {
      running = null;
    }
  }

  function nextDue(passed: Set<Due>): [Delivery, Due] | undefined {
    for (const delivery of state.get().deliveries) {
      const due = firstDue(delivery, passed);
      if (due) return [delivery, due];
    }
  }

  /** Done once everything that was here has gone out; fails when the server can't be reached. */
  async function deliver(): Promise<void> {
    if (running) {
      // What is on its way may fail for having set out before the connection came back.
      const arrived = await running.then(
        () => true,
        () => false,
      );
      if (arrived) return;
    }
    if (nextDue(new Set())) running ??= sendAll();
    await running;
  }

  /** The server's id of a round, once it has opened it. */
  const sessionOf = (round: string) => deliveryOf(round)?.sessionId;

  return {
    state,
    deliver,
    sessionOf,
    /** Begins a round; one that the server has open already comes with its `sessionId`. */
    open(start: PracticeSessionStart, sessionId: number | null = null) {
      const round = `${Date.now()}-${Math.random()}`;
      shown.add(round);
      setDeliveries([...state.get().deliveries, { round, start, sessionId, answers: [], progress: null }]);
      return round;
    },
    /** A newer answer to a question takes the place of one that still waits. */
    addAnswer: (round: string, answer: PracticeAnswerCommit) =>
      change(round, ({ answers }) => ({
        answers: [...answers.filter((one) => one.question_index !== answer.question_index), answer],
      })),
    saveProgress: (round: string, progress: Delivery['progress']) => change(round, () => ({ progress })),
    async finish(round: string, end: PracticeEnd) {
      await deliver();
      const session_id = sessionOf(round);
      if (!session_id) throw new Error('The round is not open');
      return practiceApi.finish({ bank_id, session_id, ...end });
    },
    /** Nobody will add to the round; answers that still wait go out all the same. */
    leave(round: string) {
      shown.delete(round);
      const left = deliveryOf(round);
      if (left && !isWorthKeeping(left)) drop(round);
    },
    /** Whoever signs in next sends nothing of what was left here. */
    close: () => state.set({ deliveries: [], failing: false }),
  };
}

/** How many answers of a round have not reached the server though it was tried. */
export const countUnsynced = (
  { deliveries, failing }: { deliveries: Delivery[]; failing: boolean },
  round: string,
) => (failing ? (deliveries.find((one) => one.round === round)?.answers.length ?? 0) : 0);

const outboxes = new Map<string, Promise<Outbox>>();
forgetWithPerson(() => {
  for (const outbox of outboxes.values()) outbox.then(({ close }) => close());
  outboxes.clear();
});

/** The learner's outbox for a bank, with what an earlier run of the app could not deliver. */
export async function outboxOf(userId: number, bankId: number) {
  const key = `practice_unsent_v1:${userId}:${bankId}`;
  const outbox = outboxes.get(key) ?? openOutbox(key, bankId);
  outboxes.set(key, outbox);
  return outbox;
}

async function openOutbox(key: string, bankId: number) {
  const kept = await readKept(key);
  return createOutbox(bankId, kept, (deliveries) => {
    const written = deliveries.length
      ? store.setItem(key, JSON.stringify(deliveries))
      : store.removeItem(key);
    written.catch((error) => logger.error('[QuestionPractice] 本地记录失败', error));
  });
}

async function readKept(key: string): Promise<Delivery[]> {
  try {
    const kept = JSON.parse((await store.getItem(key)) ?? '[]');
    return Array.isArray(kept) ? kept : [];
  } catch {
    return [];
  }
}

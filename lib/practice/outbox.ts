import { ApiError } from '@/lib/api/http';
import {
  type PracticeAnswerCommit,
  type PracticeEnd,
  type PracticeProgressUpdate,
  type PracticeSessionStart,
  practiceApi,
} from '@/lib/api/practice-sessions';
import { getCurrentUserId } from '@/lib/api/session';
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

/** The server understood and said no: asking again would change nothing. */
export const isRefusal = (error: unknown) =>
  error instanceof ApiError && [400, 403, 404, 409, 413, 422].includes(error.status);

const isDue = ({ sessionId, answers, progress }: Delivery) =>
  sessionId === null || answers.length > 0 || progress !== null;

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

  async function send({ round, start, sessionId, answers: [answer], progress }: Delivery) {
    if (sessionId === null) {
      const session = await practiceApi.start({ bank_id, ...start }).catch((error) => {
        if (shown.has(round) || !isRefusal(error)) throw error;
        drop(round);
      });
      if (session) change(round, () => ({ sessionId: session.session_id }));
    } else if (answer) {
      await unlessRefused(practiceApi.commitAnswer({ bank_id, session_id: sessionId, ...answer }));
      change(round, ({ answers }) => ({ answers: answers.filter((one) => one !== answer) }));
    } else if (progress) {
      const place = { bank_id, session_id: sessionId };
      await unlessRefused(
        'is_completed' in progress
          ? practiceApi.finish({ ...place, ...progress })
          : practiceApi.saveProgress({ ...place, ...progress }),
      );
      change(round, (now) => ({ progress: now.progress === progress ? null : now.progress }));
    }
  }

  async function sendAll() {
    try {
      for (let next = state.get().deliveries.find(isDue); next; next = state.get().deliveries.find(isDue))
        await send(next);
      state.set({ ...state.get(), failing: false });
    } catch (error) {
      logger.error('[QuestionPractice] 同步失败', error);
      state.set({ ...state.get(), failing: true });
      throw error;
    } finally {
      running = null;
    }
  }

  /** Done once the server has everything that was here; fails when it can't be reached. */
  async function deliver(): Promise<void> {
    if (running) {
      // What is on its way may fail for having set out before the connection came back.
      const arrived = await running.then(
        () => true,
        () => false,
      );
      if (arrived) return;
    }
    if (state.get().deliveries.some(isDue)) running ??= sendAll();
    await running;
  }

  return {
    state,
    deliver,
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
      const session_id = deliveryOf(round)?.sessionId;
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

async function unlessRefused(sent: Promise<unknown>) {
  try {
    await sent;
  } catch (error) {
    if (!isRefusal(error)) throw error;
    logger.error('[QuestionPractice] 服务器拒绝了记录', error);
  }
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
export async function outboxOf(bankId: number) {
  const key = `practice_unsent_v1:${await getCurrentUserId()}:${bankId}`;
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

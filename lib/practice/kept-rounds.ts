import type {
  PracticeAnswerCommit,
  PracticeEnd,
  PracticeProgressUpdate,
  PracticeSessionStart,
} from '@/lib/api/practice-sessions';
import { logger } from '@/lib/logger';
import { claim } from '@/lib/platform/claim';
import { store } from '@/lib/platform/store';
import type { Drafts } from './round';

/** What the device knows of one round and the server doesn't. */
export type KeptRound = {
  /** Tells the rounds on this device apart, also while the server has not opened them. */
  name: string;
  start: PracticeSessionStart;
  sessionId: number | null;
  /** Oldest first. */
  answers: PracticeAnswerCommit[];
  /** How far the learner is, or where they gave the round up or handed it in. */
  progress: PracticeProgressUpdate | PracticeEnd | null;
  drafts: Drafts;
};

const PREFIX = 'practice_round_v1:';

/** The banks in which a learner has left something on this device. */
export async function banksWithKeptRounds(userId: number) {
  const [own, keys] = [`${PREFIX}${userId}:`, await store.getAllKeys()];
  const banks = keys.filter((key) => key.startsWith(own)).map((key) => Number(key.split(':')[2]));
  return [...new Set(banks)];
}

export type Shelf = ReturnType<typeof shelfFor>;

/** Where a learner's rounds in one bank lie on the device: each by itself, and in the hands of one tab. */
export function shelfFor(userId: number, bankId: number) {
  const prefix = `${PREFIX}${userId}:${bankId}:`;
  const inHand = new Map<string, () => void>();
  const quietly = (written: Promise<unknown>) =>
    written.catch((error) => logger.error('[QuestionPractice] 本地记录失败', error));

  async function take(name: string) {
    const letGo = await claim(prefix + name);
    if (letGo) inHand.set(name, letGo);
    return letGo !== null;
  }
  function letGo(name: string) {
    inHand.get(name)?.();
    inHand.delete(name);
  }
  async function read(name: string): Promise<KeptRound | null> {
    try {
      return JSON.parse((await store.getItem(prefix + name)) ?? 'null');
    } catch {
      return null;
    }
  }
  return {
    take,
    letGo,
    /** What an earlier run of the app or a closed tab has left, oldest first. */
    async takeLeft() {
      const keys = (await store.getAllKeys()).filter((key) => key.startsWith(prefix));
      const names = keys.map((key) => key.slice(prefix.length)).filter((name) => !inHand.has(name));
      const left: KeptRound[] = [];
      for (const name of names.sort()) {
        const round = (await take(name)) ? await read(name) : null;
        if (round) left.push(round);
        else letGo(name);
      }
      return left;
    },
    write: (round: KeptRound) => quietly(store.setItem(prefix + round.name, JSON.stringify(round))),
    remove: (name: string) => quietly(store.removeItem(prefix + name)),
  };
}

import type {
  PracticeAnswerCommit,
  PracticeEnd,
  PracticeProgressUpdate,
  PracticeSessionStart,
} from '@/lib/api/practice-sessions';
import { storage } from '@/lib/platform/storage';
import { openShelf } from '@/lib/shelf';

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
};

export const KEPT_ROUNDS = 'practice_round_v1:';

/** The banks in which a learner has left something on this device. */
export async function banksWithKeptRounds(userId: number) {
  const [own, keys] = [`${KEPT_ROUNDS}${userId}:`, await storage.getAllKeys()];
  const banks = keys.filter((key) => key.startsWith(own)).map((key) => Number(key.split(':')[2]));
  return [...new Set(banks)];
}

/** Where a learner's rounds in one bank lie on the device. */
export const shelfFor = (userId: number, bankId: number) =>
  openShelf<KeptRound>(`${KEPT_ROUNDS}${userId}:${bankId}:`);

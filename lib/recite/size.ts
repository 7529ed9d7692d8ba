/*
 * Keeps the learner's chosen round size on the device and fits it to a deck.
 */
import { loadable } from '@/lib/api/loadable';
import { storage } from '@/lib/platform/storage';

const KEY = 'quorvel.random_recite.session_pref';
const USUAL = 20;
const MOST = 200;

/** How many cards a round takes: all there are, or a number. */
export type RoundSize = { all: boolean; n: number };

export const keptSize = loadable('size of a round', async (_: object): Promise<RoundSize> => {
  const usual = { all: true, n: USUAL };
  try {
    // A stored "null" parses to null, which can't be destructured, hence the second fallback.
    const { all, n } = JSON.parse((await storage.getItem(KEY)) || '{}') ?? {};
    // Checked before rounding down: 0.5 is refused, 20.7 becomes 20.
    return all !== true && typeof n === 'number' && n >= 1
      ? { all: false, n: Math.min(MOST, Math.floor(n)) }
      : usual;
  } catch {
    return usual;
  }
});

/**
 * A failed write is swallowed, so the choice is merely not remembered.
 */
export const keepSize = ({ all, n }: RoundSize) =>
  storage.setItem(KEY, JSON.stringify(all ? { all } : { all, n })).catch(() => {});

/** Within what the deck has. */
export const fitted = ({ all, n }: RoundSize, count: number) =>
  all ? count : Math.max(Math.min(n, count), Math.min(1, count));

import { createContext, useContext, useLayoutEffect, useState } from 'react';
import { Platform } from 'react-native';
import { createStore, useStore } from './store';

/**
 * What lies over the screens comes one at a time. An iPhone shows nothing new while the last one is there or still on
 * its way out, and a second press would go through what is leaving to whatever lies beneath.
 */
type Turn = { who: symbol; isLeaving: boolean };
const turns = createStore<readonly Turn[]>([]);

/** How long one takes to leave at most, where nothing tells that it has gone. */
const LEAVING = Platform.select({ ios: 600, default: 250 });

/**
 * Android may make the app's window anew while the phone shows something over it, which then never tells that it has
 * gone.
 */
export const endAllTurns = () => turns.set([]);

const end = (turn: Turn) => turns.set(turns.get().filter((other) => other !== turn));

function leave(who: symbol) {
  const leaving = { who, isLeaving: true };
  const isOpen = (turn: Turn) => turn.who === who && !turn.isLeaving;
  if (!turns.get().some(isOpen)) return;
  turns.set(turns.get().map((turn) => (isOpen(turn) ? leaving : turn)));
  setTimeout(() => end(leaving), LEAVING);
}

/** Those in which something lies: it doesn't wait for them to leave. */
export const TurnsBeneath = createContext<readonly symbol[]>([]);

/** Waits for its turn while `isWanted`. What is asked by something that lies open doesn't wait for that. */
export function useTurn(isWanted: boolean, isAsked = false) {
  const [who] = useState(() => Symbol('turn'));
  const beneath = useContext(TurnsBeneath);
  const mine = useStore(turns).find((turn) => turn.who === who);
  const isFree = () =>
    turns.get().every((turn) => !turn.isLeaving && (isAsked || beneath.includes(turn.who)));
  // Runs again whenever somebody else has come or gone.
  useLayoutEffect(() => {
    if (!isWanted) leave(who);
    else if (!mine && isFree()) turns.set([...turns.get(), { who, isLeaving: false }]);
  });
  useLayoutEffect(() => () => leave(who), [who]);
  return {
    isOpen: isWanted && mine?.isLeaving === false,
    beneath: [...beneath, who],
    hasGone: () => mine?.isLeaving && end(mine),
  };
}

const isLeavingNow = () => turns.get().some(({ isLeaving }) => isLeaving);
const nextRound = (wait = 0) => new Promise((resolve) => setTimeout(resolve, wait));

/**
 * The turn of what the phone itself shows over the app until `show` settles: whatever comes meanwhile waits. It lies
 * over what is open, but an iPhone would lose it together with a sheet that is on its way out.
 */
export async function takeTurn<Result>(show: () => Promise<Result>): Promise<Result> {
  // By the next round, the press that asked for it has closed what it was made in.
  await nextRound();
  while (isLeavingNow()) await nextRound(50);
  const who = Symbol('phone');
  turns.set([...turns.get(), { who, isLeaving: false }]);
  return show().finally(() => leave(who));
}

/** Whether something is still on its way out. */
export const useIsLeaving = () => useStore(turns).some(({ isLeaving }) => isLeaving);

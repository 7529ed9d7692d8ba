import { replaceEqualDeep } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { createStore, useStore } from './store';

/** The signed-in learner, as the server gives it. */
export type UserInfo = {
  id: number;
  uid?: string;
  user_displayid?: string;
  nickname?: string;
  phone?: string;
  avatar_url?: string | null;
  user_desc?: string | null;
  has_bindwechat?: boolean;
  daily_study_goal_minutes?: number | null;
};

/** `undefined` until the stored sign-in has been read, `null` for a guest. */
const person = createStore<UserInfo | null | undefined>(undefined);
/** Whose sign-in the server has ended, and the reason it gave; null once somebody signs in or out. */
const endedSignIn = createStore<{ user: UserInfo; reason: string } | null>(null);
const forgetters: ((staying: number | undefined) => void)[] = [];

/**
 * Names what has to go from memory when another person, or nobody, is signed in. What somebody was writing may stay
 * for them where the server has ended their sign-in: `staying` is their id.
 */
export const forgetWithPerson = (forget: (staying: number | undefined) => void) => {
  forgetters.push(forget);
};

/** `reason` is the server's, where it has ended the sign-in. */
export function setPerson(next: UserInfo | null, reason?: string) {
  const before = person.get();
  if (next || !reason) endedSignIn.set(null);
  else if (before) endedSignIn.set({ user: before, reason });
  // Read once more, they are still the same, and no screen has to be drawn again.
  person.set(replaceEqualDeep(before, next));
  const staying = (next ?? endedSignIn.get()?.user)?.id;
  if (before !== undefined && before?.id !== next?.id) for (const forget of forgetters) forget(staying);
}

export const usePerson = () => useStore(person);
export const useIsGuest = () => usePerson() === null;
export const isSignInEnded = () => endedSignIn.get() !== null;
/** Whose it is what is written now: also theirs whose sign-in has ended meanwhile. */
export function useWriter() {
  const person = usePerson();
  const ended = useEndedSignIn();
  return (person ?? ended?.user)?.id;
}
/** Empties what a page holds itself once somebody else, or nobody, has taken its writer's place, as from another tab. */
export function useForgetting(forget: () => void) {
  const writer = useWriter();
  const before = useRef(writer);
  const empty = useEffectEvent(forget);
  useEffect(() => {
    if (before.current && before.current !== writer) empty();
    before.current = writer;
  }, [writer]);
}
/** For a screen that keeps what its learner has begun, and leads to signing in again by `openSignIn`. */
export const useEndedSignIn = () => useStore(endedSignIn);

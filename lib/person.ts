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
const forgetters: (() => void)[] = [];

/** Names what has to go from memory when another person, or nobody, is signed in. */
export const forgetWithPerson = (forget: () => void) => {
  forgetters.push(forget);
};

export function setPerson(next: UserInfo | null) {
  const before = person.get();
  person.set(next);
  if (before !== undefined && before?.id !== next?.id) for (const forget of forgetters) forget();
}

export const usePerson = () => useStore(person);
export const useIsGuest = () => usePerson() === null;

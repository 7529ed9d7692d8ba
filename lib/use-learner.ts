import { useState } from 'react';
import { useEndedSignIn, usePerson } from './person';

/**
 * Whose round a screen holds; null for a guest, `undefined` until it is known. Whose sign-in ends in the middle of a
 * round goes on with it, and has it still after signing in again.
 */
export function useLearner() {
  const person = usePerson();
  const ended = useEndedSignIn();
  const [before, setBefore] = useState<number | null>(null);
  if (person && person.id !== before) setBefore(person.id);
  if (person) return person.id;
  return person === null && ended?.user.id === before ? before : person;
}

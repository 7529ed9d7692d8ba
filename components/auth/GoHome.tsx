import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { HOME, startAt } from '@/lib/navigation';

/** Stands in for the sign-in pages when somebody who is signed in comes back to them. */
export function GoHome() {
  useFocusEffect(useCallback(() => startAt(HOME), []));
  return null;
}

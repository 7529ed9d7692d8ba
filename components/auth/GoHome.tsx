import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { leaveSignIn } from '@/lib/navigation';

/** Stands in for the sign-in pages when somebody who is signed in comes back to them. */
export function GoHome({ returns = false }: { returns?: boolean }) {
  useFocusEffect(useCallback(() => leaveSignIn(returns), [returns]));
  return null;
}

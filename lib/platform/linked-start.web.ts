import { router, useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';

/** A browser has a history of its own. */
export const beneathLinks = {};

/**
 * The router notes the first page before it has built it. Noted once more, it is found as it was left by the
 * browser's way back; otherwise the whole app would begin anew there.
 */
export function useKeptStart() {
  const navigation = useNavigationContainerRef();
  useEffect(() => navigation.addListener('ready', () => router.setParams({})), [navigation]);
}

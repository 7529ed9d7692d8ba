/*
 * Hands its children the surrounding preferences with night mode switched off.
 */
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useContext } from 'react';
import { AppPreferencesContext } from '@/lib/theme/preferences';

/** For screens that keep their light colours at night. */
export function Daylight({ children }: { children: ReactNode }) {
  const preferences = useContext(AppPreferencesContext);
  // Missing preferences are passed on as they are, not as an object with just the two flags.
  return (
    <AppPreferencesContext value={preferences && { ...preferences, hydrated: true, nightMode: false }}>
      <StatusBar style="dark" />
      {children}
    </AppPreferencesContext>
  );
}

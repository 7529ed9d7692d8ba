import { useIsFocused } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useContext } from 'react';
import { AppPreferencesContext } from '@/lib/theme/preferences';

type Props = { dark: boolean; children: ReactNode };

/** For screens that keep to light or dark colours, whatever the learner has chosen for the app. */
export function Scheme({ dark, children }: Props) {
  const preferences = useContext(AppPreferencesContext);
  const isFocused = useIsFocused();
  return (
    <AppPreferencesContext value={preferences && { ...preferences, hydrated: true, nightMode: dark }}>
      {isFocused ? <StatusBar style={dark ? 'light' : 'dark'} /> : null}
      {children}
    </AppPreferencesContext>
  );
}

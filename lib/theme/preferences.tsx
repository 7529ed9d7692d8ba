/*
 * Shares the night mode and large font choices through a React context and stores both under one
 * key. The first render uses what `readAtOnce` gives; where that has no answer, both are off until
 * an effect has read `storage` and set `hydrated`. The setters go through `change`, which updates
 * the ref, the state and the storage together.
 */
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { logger } from '@/lib/logger';
import { readAtOnce } from '@/lib/platform/read-at-once';
import { storage } from '@/lib/platform/storage';

export const PREFS_KEY = 'user_preferences';

type AppPreferences = { nightMode: boolean; largeFont: boolean };
type Preferences = AppPreferences & {
  /** True once the stored choice has been read, or could not be. */
  hydrated: boolean;
  fontScale: number;
  setNightMode: (on: boolean) => void;
  setLargeFont: (on: boolean) => void;
};

/** Empty outside the provider. */
export const AppPreferencesContext = createContext<Preferences | null>(null);

export function useAppPreferences() {
  const preferences = useContext(AppPreferencesContext);
  if (!preferences) throw new Error('useAppPreferences must be used within AppPreferencesProvider');
  return preferences;
}

/**
 * Only a stored literal `true` switches something on. Text that can't be parsed, and a parsed
 * `null`, which can't be destructured, end in the catch and leave both off.
 */
function preferencesOf(kept: string | null): AppPreferences {
  let nightMode: unknown;
  let largeFont: unknown;
  try {
    if (kept) ({ nightMode, largeFont } = JSON.parse(kept));
  } catch (error) {
    logger.warn('[prefs] load failed', error);
  }
  return { nightMode: nightMode === true, largeFont: largeFont === true };
}

/** The first drawing already has the learner's colours where the storage answers at once. */
function firstShown() {
  // `undefined` means that there was no answer at once, while `null` is an answer, namely that
  // nothing is stored, and counts as hydrated.
  const kept = readAtOnce(PREFS_KEY);
  return { ...preferencesOf(kept ?? null), hydrated: kept !== undefined };
}

export function AppPreferencesProvider({ children }: { children: ReactNode }) {
  const [shown, show] = useState(firstShown);
  // Lets two changes made before the next render both reach the storage, as `shown` would still be
  // the old one.
  const latest = useRef<AppPreferences>({ nightMode: shown.nightMode, largeFont: shown.largeFont });

  const { hydrated } = shown;
  useEffect(() => {
    if (hydrated) return;
    // A failed read becomes `null`, so that `hydrated` still turns true.
    const read = storage.getItem(PREFS_KEY).catch((error) => {
      logger.warn('[prefs] load failed', error);
      return null;
    });
    read.then((kept) => {
      latest.current = preferencesOf(kept);
      show({ ...latest.current, hydrated: true });
    });
  }, [hydrated]);

  const change = (part: Partial<AppPreferences>) => {
    latest.current = { ...latest.current, ...part };
    show((before) => ({ ...before, ...part }));
    // A failed write is ignored: the choice still holds while the provider is mounted.
    storage.setItem(PREFS_KEY, JSON.stringify(latest.current)).catch(() => {});
  };

  return (
    <AppPreferencesContext
      value={{
        ...shown,
        fontScale: shown.largeFont ? 1.08 : 1,
        setNightMode: (nightMode) => change({ nightMode }),
        setLargeFont: (largeFont) => change({ largeFont }),
      }}
    >
      {children}
    </AppPreferencesContext>
  );
}

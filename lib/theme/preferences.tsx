import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { logger } from '@/lib/logger';
import { store } from '@/lib/platform/store';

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

async function readPreferences(): Promise<AppPreferences> {
  let nightMode: unknown;
  let largeFont: unknown;
  try {
    const kept = await store.getItem(PREFS_KEY);
    if (kept) ({ nightMode, largeFont } = JSON.parse(kept));
  } catch (error) {
    logger.warn('[prefs] load failed', error);
  }
  return { nightMode: nightMode === true, largeFont: largeFont === true };
}

export function AppPreferencesProvider({ children }: { children: ReactNode }) {
  const latest = useRef<AppPreferences>({ nightMode: false, largeFont: false });
  const [shown, show] = useState({ ...latest.current, hydrated: false });

  useEffect(() => {
    readPreferences().then((kept) => {
      latest.current = kept;
      show({ ...kept, hydrated: true });
    });
  }, []);

  const change = (part: Partial<AppPreferences>) => {
    latest.current = { ...latest.current, ...part };
    show((before) => ({ ...before, ...part }));
    store.setItem(PREFS_KEY, JSON.stringify(latest.current)).catch(() => {});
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

import type { ReactNode } from 'react';
import { flashcardLook } from '@/lib/flashcards/look';
import { DEFAULT_SETTINGS } from '@/lib/flashcards/settings';
import { StudyLookContext, USUAL_MODES } from '@/lib/study/look';
import { useColorScheme } from '@/lib/theme/use-theme';

/** Cards outside a study of their own, in the colours that the learner has chosen for the app. */
export function UsualLook({ children }: { children: ReactNode }) {
  const scheme = useColorScheme();
  const settings = { ...DEFAULT_SETTINGS, themeMode: USUAL_MODES[scheme] };
  return <StudyLookContext value={flashcardLook(settings, scheme).look}>{children}</StudyLookContext>;
}

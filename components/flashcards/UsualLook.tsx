import type { ReactNode } from 'react';
import { flashcardLook } from '@/lib/flashcards/look';
import { DEFAULT_SETTINGS } from '@/lib/flashcards/settings';
import { StudyLookContext } from '@/lib/study/look';
import { useColorScheme } from '@/lib/theme/use-theme';

/** Cards outside a study of their own, in the colours that the learner has chosen for the app. */
export const UsualLook = ({ children }: { children: ReactNode }) => (
  <StudyLookContext value={flashcardLook(DEFAULT_SETTINGS, useColorScheme()).look}>
    {children}
  </StudyLookContext>
);

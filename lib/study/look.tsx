import { createContext, useContext } from 'react';
import { Colors, HomePreviewTheme } from '@/lib/theme/colors';
import { ACCENT_TEXT } from '@/lib/theme/use-theme';

export const FONT_SCALES = { small: 0.92, normal: 1, large: 1.08, xlarge: 1.16 };

export type FontSizeLevel = keyof typeof FONT_SCALES;
export type ThemeMode = 'day' | 'night' | 'eye';
/** The mode of a page for which none was chosen. */
export const USUAL_MODES = { light: 'day', dark: 'night' } as const;

export type StudyLook = {
  pageBgColor: string;
  cardColor: string;
  /** What stands back behind cards and controls. */
  softColor: string;
  accentText: string;
  textColor: string;
  iconColor: string;
  borderColor: string;
  themePrimary: string;
  fontScale: number;
};

export const StudyLookContext = createContext<StudyLook>({
  pageBgColor: '#ffffff',
  cardColor: '#ffffff',
  softColor: HomePreviewTheme.light.softBackground,
  accentText: ACCENT_TEXT.light,
  textColor: Colors.light.text,
  iconColor: Colors.light.icon,
  borderColor: HomePreviewTheme.light.border,
  themePrimary: HomePreviewTheme.primary,
  fontScale: 1,
});

/** The colours and the reading size that the learner has set for the page on which they study. */
export const useStudyLook = () => useContext(StudyLookContext);

import { createContext, type ReactNode, useContext } from 'react';
import {
  FONT_SCALES,
  type FontSizeLevel,
  type StudyLook,
  StudyLookContext,
  type ThemeMode,
} from '@/lib/study/look';
import { Colors, HomePreviewTheme } from '@/lib/theme/colors';
import { ACCENT_TEXT, PICTURE_LOOK } from '@/lib/theme/use-theme';

/** The answer sheet: white cards on grey, and by night dark ones. */
const DAY_PAPER = { color: '#f8fafc', card: '#ffffff', edge: '#e5e7eb', ink: '#334155', strong: '#111827' };
const NIGHT_PAPER = { color: '#0f172a', card: '#1e293b', edge: '#475569', ink: '#cbd5e1', strong: '#f8fafc' };

/** The page's colours, whatever those of the app. */
const PALETTES = {
  day: {
    pageBgColor: '#ffffff',
    cardColor: '#ffffff',
    accentText: ACCENT_TEXT.light,
    textColor: Colors.light.text,
    iconColor: Colors.light.icon,
    borderColor: '#d9dff0',
    softColor: 'rgba(148, 163, 184, 0.28)',
    /** The chosen part of a switch, over its `softColor`. */
    raisedColor: '#ffffff',
    materialColor: '#f8fafc',
    materialEdge: '#cbd5e1',
    pictureLook: PICTURE_LOOK.light,
    rightColor: '#15803d',
    paper: DAY_PAPER,
  },
  night: {
    pageBgColor: '#0f172a',
    cardColor: '#111827',
    accentText: ACCENT_TEXT.dark,
    textColor: '#e5eefc',
    iconColor: '#94a3b8',
    borderColor: '#243041',
    softColor: 'rgba(255,255,255,0.08)',
    raisedColor: '#5b6b82',
    materialColor: '#1e293b',
    materialEdge: '#64748b',
    pictureLook: PICTURE_LOOK.dark,
    rightColor: '#4ade80',
    paper: NIGHT_PAPER,
  },
  eye: {
    pageBgColor: '#eef6e8',
    cardColor: '#f8fcf3',
    accentText: ACCENT_TEXT.light,
    textColor: '#31452f',
    iconColor: '#647a61',
    borderColor: '#d5e2cd',
    softColor: 'rgba(74, 92, 70, 0.12)',
    raisedColor: '#f8fcf3',
    materialColor: '#f8fafc',
    materialEdge: '#cbd5e1',
    pictureLook: PICTURE_LOOK.light,
    rightColor: '#15803d',
    paper: DAY_PAPER,
  },
};
export type PracticePalette = typeof PALETTES.day;
export type PracticeLook = PracticePalette & StudyLook;

/** An answer by its verdict, the same on every page colour; and the numbers that count them. */
export const VERDICT_COLORS = { correct: '#16a34a', wrong: '#dc2626' };
export const COUNT_COLORS = { correct: '#10b981', wrong: '#ef4444' };

const themePrimary = HomePreviewTheme.primary;
const LookContext = createContext<PracticeLook>({ ...PALETTES.day, themePrimary, fontScale: 1 });

/** The colours and the reading size of everything in the practice page. */
export const usePracticeLook = () => useContext(LookContext);

type Props = { themeMode: ThemeMode; fontSizeLevel: FontSizeLevel; children: ReactNode };

export function PracticeLookProvider({ themeMode, fontSizeLevel, children }: Props) {
  const look = { ...PALETTES[themeMode], themePrimary, fontScale: FONT_SCALES[fontSizeLevel] };
  return (
    <StudyLookContext value={look}>
      <LookContext value={look}>{children}</LookContext>
    </StudyLookContext>
  );
}

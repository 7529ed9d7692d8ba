import { useContext } from 'react';
import { useColorScheme as useSystemColorScheme } from 'react-native';
import { type ColorRole, type ColorScheme, Colors, HomePreviewTheme } from './colors';
import { AppPreferencesContext } from './preferences';

/** The learner's choice; before it has been read, the system's. */
export function useColorScheme(): ColorScheme {
  const system = useSystemColorScheme();
  const preferences = useContext(AppPreferencesContext);
  if (preferences?.hydrated) return preferences.nightMode ? 'dark' : 'light';
  return system === 'dark' ? 'dark' : 'light';
}

/** The colour of a role, or the override for the scheme in force. */
export function useThemeColor(override: { light?: string; dark?: string }, role: ColorRole) {
  const scheme = useColorScheme();
  return override[scheme] ?? Colors[scheme][role];
}

/** The accent for text, which is too pale in `primary` by day. */
export const ACCENT_TEXT = { light: '#3D5AD4', dark: HomePreviewTheme.primary };

/** By night, black lines on nothing would be lost, and white paper would dazzle. */
export const PICTURE_LOOK = { light: {}, dark: { backgroundColor: '#ffffff', opacity: 0.88 } };

const { primary } = HomePreviewTheme;
const palettes = {
  light: {
    ...HomePreviewTheme.light,
    ...Colors.light,
    primary,
    accentText: ACCENT_TEXT.light,
    /** The chosen part of a switch, over its `softBackground`. */
    raised: '#ffffff',
    danger: '#dc2626',
  },
  dark: {
    ...HomePreviewTheme.dark,
    ...Colors.dark,
    primary,
    accentText: ACCENT_TEXT.dark,
    raised: '#43548c',
    danger: '#f87171',
  },
};
export type Palette = typeof palettes.light;

/** Half way to white. */
const lighter = (color: string) =>
  color.replace(/[\da-f]{2}/gi, (part) =>
    Math.round((Number.parseInt(part, 16) + 255) / 2)
      .toString(16)
      .padStart(2, '0'),
  );

/** A colour of words and of what lies behind them by day, both six digits; by night the words are lighter. */
export type Tint = { color: string; fill: string };
export function useTint({ color, fill }: Tint): Tint {
  return useColorScheme() === 'dark' ? { color: lighter(color), fill: `${color}40` } : { color, fill };
}

/** Every colour of the scheme in force at once, for screens and widgets. */
export const usePalette = () => palettes[useColorScheme()];

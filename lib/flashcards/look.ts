/*
 * Resolves the learner's theme mode and font size, together with the current colour scheme, into
 * the one look that the card views draw with. The palettes are built once when the module loads,
 * and a call only picks from them and adds the accent, the primary colour and the font scale.
 */
import { FONT_SCALES, type StudyLook } from '@/lib/study/look';
import { type ColorScheme, Colors, HomePreviewTheme } from '@/lib/theme/colors';
import { ACCENT_TEXT } from '@/lib/theme/use-theme';
import type { FlashcardSettings } from './settings';

/**
 * Renames the preview theme's colours to the names a study look uses. The text colour is the
 * scheme's own unless one is passed, as it is for night.
 */
const paletteOf = (scheme: ColorScheme, textColor = Colors[scheme].text) => {
  const { pageBackground, cardBackground, softBackground, mutedIcon, border } = HomePreviewTheme[scheme];
  return {
    pageBgColor: pageBackground,
    cardColor: cardBackground,
    softColor: softBackground,
    textColor,
    iconColor: mutedIcon,
    borderColor: border,
  };
};

const night = paletteOf('dark', '#e5eefc');
const day = paletteOf('light');
/**
 * Day and night ignore the scheme, so both keys lead to the same palette; only eye differs between
 * light and dark.
 */
const PALETTES = {
  day: { light: day, dark: day },
  night: { light: night, dark: night },
  eye: {
    light: {
      pageBgColor: '#eef5ff',
      cardColor: '#f9fbff',
      softColor: '#dfe9ff',
      textColor: '#21324f',
      iconColor: '#6c7fa8',
      borderColor: '#d7e3ff',
    },
    dark: {
      pageBgColor: '#161c14',
      cardColor: '#1f231c',
      softColor: '#2a3124',
      textColor: '#e8ead6',
      iconColor: '#9ca88c',
      borderColor: '#3d4538',
    },
  },
};

type Chosen = Pick<FlashcardSettings, 'themeMode' | 'fontSize'>;

/** The colours and the reading size of a deck, and whether they are dark ones. */
export function flashcardLook({ themeMode, fontSize }: Chosen, scheme: ColorScheme) {
  // Eye mode under a dark scheme counts as dark, but day mode under it stays light, accent
  // included.
  const isDark = themeMode === 'night' || (themeMode === 'eye' && scheme === 'dark');
  const look: StudyLook = {
    ...PALETTES[themeMode][scheme],
    accentText: ACCENT_TEXT[isDark ? 'dark' : 'light'],
    themePrimary: HomePreviewTheme.primary,
    fontScale: FONT_SCALES[fontSize],
  };
  return { look, isDark };
}

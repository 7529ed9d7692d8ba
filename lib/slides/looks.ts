type Tokens = { bg: string; text: string; muted: string; accent: string; slideBg: string };

const LIGHT: Tokens = {
  bg: '#f8fafc',
  text: '#0f172a',
  muted: '#64748b',
  accent: '#2563eb',
  slideBg: '#ffffff',
};
const THEMES: Record<string, { label: string; tokens: Tokens }> = {
  'minimal-light': { label: '极简亮', tokens: LIGHT },
  'dark-tech': {
    label: '深色科技',
    tokens: { bg: '#0b1020', text: '#e2e8f0', muted: '#94a3b8', accent: '#38bdf8', slideBg: '#111827' },
  },
  'warm-paper': {
    label: '暖色纸张',
    tokens: { bg: '#fff8e7', text: '#3f2a14', muted: '#854d0e', accent: '#b45309', slideBg: '#fffbeb' },
  },
};

export const SLIDE_THEME_OPTIONS = Object.entries(THEMES).map(([key, { label }]) => ({ key, label }));

/** The colours of a deck; a theme that nobody knows looks like the first. */
export const getSlidesThemeTokens = (theme: string) => THEMES[theme]?.tokens ?? LIGHT;

/** What a slide can be switched to. */
export const SLIDE_LAYOUT_OPTIONS = [
  { key: 'cover', label: '封面' },
  { key: 'bullets', label: '要点' },
  { key: 'two-column', label: '双栏' },
  { key: 'quote', label: '引用' },
  { key: 'summary', label: '小结' },
] as const;

export const SLIDE_PAGE_COUNT_MIN = 3;
export const SLIDE_PAGE_COUNT_MAX = 20;

const LONGER_BY_ONE = [600, 1400, 2600, 4500];

/** How many slides suit a text of that many characters. */
export const estimateDefaultSlideCountFromChars = (characters: number) =>
  6 + LONGER_BY_ONE.filter((least) => !(Math.trunc(characters) < least)).length;

/** The accent palette: what screens colour themselves with. */
export const HomePreviewTheme = {
  primary: '#6F8DFF',
  primaryStrong: '#4F6EF5',
  light: {
    pageBackground: '#f6f7fb',
    cardBackground: '#ffffff',
    softBackground: '#e9eeff',
    mutedIcon: '#667085',
    border: '#e5e7eb',
  },
  dark: {
    pageBackground: '#0f1115',
    cardBackground: '#181b20',
    softBackground: '#232c4a',
    mutedIcon: '#98a2b3',
    border: '#2a2f3a',
  },
};

/**
 * The accent stands outside `light` and `dark`, so this is one value by day and by night.
 */
export const AppPrimaryColor = HomePreviewTheme.primary;
export const AppPrimaryColorStrong = HomePreviewTheme.primaryStrong;

/** Colours by role, for `useThemeColor`. */
export const Colors = {
  light: {
    text: '#11181C',
    background: '#fff',
    tint: HomePreviewTheme.primary,
    icon: '#687076',
    tabIconDefault: '#687076',
    tabIconSelected: HomePreviewTheme.primary,
  },
  dark: {
    text: '#ECEDEE',
    background: '#151718',
    tint: HomePreviewTheme.primary,
    icon: '#9BA1A6',
    tabIconDefault: '#9BA1A6',
    tabIconSelected: HomePreviewTheme.primary,
  },
};

/**
 * Taken from the keys of `Colors`: a scheme added there must also be given to the tables in
 * design-tokens.ts that satisfy `Record<ColorScheme, object>`.
 */
export type ColorScheme = keyof typeof Colors;
/**
 * Read from the light half alone. A role must stand in both halves, or the lookup in
 * `useThemeColor` no longer type-checks.
 */
export type ColorRole = keyof typeof Colors.light;

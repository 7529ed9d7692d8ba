/*
 * Static colour tables, built once as the module loads. Text, surface and semantic colours are
 * split by scheme and then by purpose, while the brand ramps serve both schemes and are indexed by
 * a numeric step. Two helpers, `semantic` and `ramp`, turn positional arguments into named
 * entries, so the order of the arguments carries the meaning. Only the light link colour comes
 * from `HomePreviewTheme`; the other values are literals and don't follow a change of the accent.
 */
import { type ColorScheme, HomePreviewTheme } from './colors';

/** The colours by what they are for, to choose from when something new is drawn. */

export const DesignText = {
  light: {
    primary: '#11181C',
    secondary: '#4b5563',
    tertiary: '#6b7280',
    placeholder: '#9ca3af',
    disabled: '#d1d5db',
    link: HomePreviewTheme.primary,
    emphasis: '#059669',
  },
  dark: {
    primary: '#f9fafb',
    secondary: '#d1d5db',
    tertiary: '#9ca3af',
    placeholder: '#6b7280',
    disabled: '#4b5563',
    link: '#38bdf8',
    emphasis: '#34d399',
  },
} satisfies Record<ColorScheme, object>;

/**
 * `satisfies` makes sure that both schemes are there, but `object` says nothing of the keys inside
 * them, so a new surface has to be added to both by hand.
 */
export const DesignSurfaces = {
  light: {
    base: '#ffffff',
    elevated: '#f9fafb',
    muted: '#f3f4f6',
    border: '#e5e7eb',
    overlay: 'rgba(15, 23, 42, 0.4)',
  },
  dark: {
    base: '#000000',
    elevated: '#0f172a',
    muted: '#1e293b',
    border: '#334155',
    overlay: 'rgba(0, 0, 0, 0.65)',
  },
} satisfies Record<ColorScheme, object>;

/**
 * All three are plain strings, so the compiler can't notice two that have changed places.
 */
const semantic = (bg: string, fg: string, accent: string) => ({ bg, fg, accent });
export const DesignSemantic = {
  light: {
    success: semantic('#d1fae5', '#065f46', '#059669'),
    error: semantic('#fee2e2', '#991b1b', '#dc2626'),
    warning: semantic('#fef3c7', '#92400e', '#d97706'),
    info: semantic('#dbeafe', '#1e40af', '#2563eb'),
  },
  dark: {
    success: semantic('#064e3b', '#d1fae5', '#34d399'),
    error: semantic('#7f1d1d', '#fecaca', '#f87171'),
    warning: semantic('#78350f', '#fef3c7', '#fbbf24'),
    info: semantic('#1e3a8a', '#dbeafe', '#60a5fa'),
  },
};

/**
 * `as const` keeps the numbers as literal types, from which `Ramp` gets its exact keys.
 */
export const RAMP_STEPS = [50, 100, 200, 300, 400, 500, 600, 700, 800, 900] as const;
type Ramp = Record<(typeof RAMP_STEPS)[number], string>;
/**
 * Pairs colours with steps by position: the third colour lands under 200. It needs ten of them,
 * which the cast to `Ramp` leaves unchecked.
 */
const ramp = (...colors: string[]) =>
  Object.fromEntries(RAMP_STEPS.map((step, place) => [step, colors[place]])) as Ramp;

/** `primary` is green, and not the app's accent. */
export const DesignBrandRamps = {
  primary: ramp(
    ...['#ecfdf5', '#d1fae5', '#a7f3d0', '#6ee7b7', '#34d399'],
    ...['#10b981', '#059669', '#047857', '#065f46', '#064e3b'],
  ),
  blue: ramp(
    ...['#eff6ff', '#dbeafe', '#bfdbfe', '#93c5fd', '#60a5fa'],
    ...['#3b82f6', '#2563eb', '#1d4ed8', '#1e40af', '#1e3a8a'],
  ),
  cyan: ramp(
    ...['#ecfeff', '#cffafe', '#a5f3fc', '#67e8f9', '#22d3ee'],
    ...['#06b6d4', '#0891b2', '#0e7490', '#155e75', '#164e63'],
  ),
  amber: ramp(
    ...['#fffbeb', '#fef3c7', '#fde68a', '#fcd34d', '#fbbf24'],
    ...['#f59e0b', '#d97706', '#b45309', '#92400e', '#78350f'],
  ),
  error: ramp(
    ...['#fef2f2', '#fee2e2', '#fecaca', '#fca5a5', '#f87171'],
    ...['#ef4444', '#dc2626', '#b91c1c', '#991b1b', '#7f1d1d'],
  ),
};

/**
 * Ordered from the least dark to the darkest.
 */
export const AppPrimaryColorCompareDeepSteps = [
  { label: '略深一点', hex: '#5B7EF5' },
  { label: '再深一档', hex: '#4F6FE8' },
  { label: '明显更深', hex: '#3D5AD4' },
];

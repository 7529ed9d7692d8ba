import { AppPrimaryColorStrong, type ColorScheme } from './colors';

/** The colours by what they are for, to choose from when something new is drawn. */

export const DesignText = {
  light: {
    primary: '#111827',
    secondary: '#4b5563',
    tertiary: '#6b7280',
    placeholder: '#9ca3af',
    disabled: '#d1d5db',
    link: '#3D5AD4',
    emphasis: '#b45309',
  },
  dark: {
    primary: '#f3f4f6',
    secondary: '#d1d5db',
    tertiary: '#9ca3af',
    placeholder: '#6b7280',
    disabled: '#4b5563',
    link: '#93a8ff',
    emphasis: '#fbbf24',
  },
} satisfies Record<ColorScheme, object>;

export const DesignSurfaces = {
  light: {
    base: '#ffffff',
    elevated: '#ffffff',
    muted: '#f3f4f6',
    border: '#e5e7eb',
    overlay: 'rgba(15, 23, 42, 0.45)',
  },
  dark: {
    base: '#0f1115',
    elevated: '#181b20',
    muted: '#232830',
    border: '#2a2f3a',
    overlay: 'rgba(0, 0, 0, 0.6)',
  },
} satisfies Record<ColorScheme, object>;

const semantic = (bg: string, fg: string, accent: string) => ({ bg, fg, accent });
export const DesignSemantic = {
  light: {
    success: semantic('#ecfdf5', '#065f46', '#10b981'),
    error: semantic('#fef2f2', '#991b1b', '#ef4444'),
    warning: semantic('#fffbeb', '#92400e', '#f59e0b'),
    info: semantic('#eff6ff', '#1e40af', '#3b82f6'),
  },
  dark: {
    success: semantic('#0f2a22', '#a7f3d0', '#34d399'),
    error: semantic('#331616', '#fecaca', '#f87171'),
    warning: semantic('#33260f', '#fde68a', '#fbbf24'),
    info: semantic('#14233d', '#bfdbfe', '#60a5fa'),
  },
};

export const RAMP_STEPS = [50, 100, 200, 300, 400, 500, 600, 700, 800, 900] as const;
type Ramp = Record<(typeof RAMP_STEPS)[number], string>;
const ramp = (...colors: string[]) =>
  Object.fromEntries(RAMP_STEPS.map((step, place) => [step, colors[place]])) as Ramp;

export const DesignBrandRamps = {
  primary: ramp(
    ...['#eef2ff', '#dfe6ff', '#c3d0ff', '#a3b6ff', '#869fff'],
    ...['#6f8dff', '#4f6ef5', '#3d5ad4', '#3147a8', '#26377f'],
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

export const AppPrimaryColorCompareDeepSteps = [
  { label: '加深一档', hex: '#5F7DF8' },
  { label: '加深两档', hex: AppPrimaryColorStrong },
  { label: '加深三档', hex: '#3D5AD4' },
];

const icon = (label: string, iconBg: string, iconColor: string) => ({ label, iconBg, iconColor });
export const QuickCreateIconColors = {
  course: icon('AI 伴学课', '#ECFEFF', '#0EA5E9'),
  media: icon('音视频快读', '#FEF2F2', '#DC2626'),
  flashcard: icon('记忆卡', '#F5F3FF', '#8B5CF6'),
  quiz: icon('AI 出题', '#EEF2FF', AppPrimaryColorStrong),
  question: icon('答疑', '#F0FDF4', '#16A34A'),
};
export const QuickCreateIconColorOrder = ['course', 'media', 'flashcard', 'quiz', 'question'] as const;
export const QuickCreateSectionBackground = '#F8FAFF';

import type { FontFamily } from '@/lib/drawing/fonts';

/** How maps are drawn; lengths are points at full size. */
export const MACARON_LIGHT = {
  lineWidth: 3,
  paddingX: 20,
  paddingY: 12,
  cornerRadius: 16,
  /** From a box to its children. */
  hGapRoot: 64,
  hGapNode: 38,
  vGap: 14,
  maxTextWidth: 200,
  maxLines: 4,
  rootFill: '#ffffff',
  rootBorder: '#e2e8f0',
  rootText: '#0f172a',
  toggleSize: 22,
  /** From a box to the toggle that folds it. */
  toggleGap: 4,
  toggleColor: '#64748b',
  /** Each branch of the root has a set of colours; from the seventh on they come again. */
  branches: [
    { fill: '#dbeafe', border: '#60a5fa', line: '#3b82f6', text: '#0f172a' },
    { fill: '#fce7f3', border: '#f472b6', line: '#ec4899', text: '#0f172a' },
    { fill: '#f0f4ff', border: '#B8C9FD', line: '#9AB3FD', text: '#0f172a' },
    { fill: '#ccfbf1', border: '#5eead4', line: '#14b8a6', text: '#0f172a' },
    { fill: '#fef9c3', border: '#facc15', line: '#ca8a04', text: '#0f172a' },
    { fill: '#dcfce7', border: '#4ade80', line: '#16a34a', text: '#0f172a' },
  ],
};

export type Letters = { family: FontFamily; size: number; lineHeight: number };
const ROOT: Letters = { family: 'MindNotoBold', size: 18, lineHeight: 24 };
const SECOND: Letters = { family: 'MindNotoSemiBold', size: 16, lineHeight: 22 };
const OTHERS: Letters = { family: 'MindNotoMedium', size: 15, lineHeight: 20 };
export const TOGGLE_LETTERS: Letters = { family: 'MindNotoSemiBold', size: 14, lineHeight: 14 };

export const lettersAt = (depth: number) => [ROOT, SECOND][depth] ?? OTHERS;

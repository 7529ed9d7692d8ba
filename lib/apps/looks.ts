import type { MarketApp } from '@/lib/api/apps';
import type { IconName } from '@/lib/theme/icon-name';

type App = Pick<MarketApp, 'slug' | 'miniprogram_path' | 'nav_mode' | 'url'>;
export type BuiltinAppVisual = {
  icon: IconName;
  backgroundColor: string;
  borderColor: string;
  iconColor: string;
  /** The glyph is an empty calendar page, which wants lines. */
  variant?: 'calendar';
};

const look = (
  icon: IconName,
  backgroundColor: string,
  borderColor: string,
  iconColor: string,
  variant?: 'calendar',
): BuiltinAppVisual => ({ icon, backgroundColor, borderColor, iconColor, variant });

/** How the app's own tools look, by their slug or by the path that opens them. */
const BUILTIN: [slug: string, path: string, BuiltinAppVisual][] = [
  ['builtin-my-files', 'files', look('folder-open-outline', '#EEF3FF', '#D8E4FF', '#5B8DEE')],
  [
    'builtin-calendar',
    'calendar',
    look('calendar-clear-outline', '#FDECEC', '#F8D7D7', '#F26C63', 'calendar'),
  ],
  ['builtin-ai-create', 'ai-create', look('sparkles', '#F3E8FF', '#E9D5FF', '#7C3AED')],
  ['builtin-course-center', 'course-center', look('library-outline', '#EEF2FF', '#C7D2FE', '#6366F1')],
  ['builtin-bank-center', 'bank-center', look('help-circle-outline', '#ECFDF5', '#A7F3D0', '#16A34A')],
  ['builtin-photo-cutout', 'photo-cutout', look('cut-outline', '#FEF3C7', '#FDE68A', '#D97706')],
  ['builtin-photo-scan', 'photo-scan', look('scan-outline', '#E0F2FE', '#BAE6FD', '#0284C7')],
  ['builtin-random-recite', 'random-recite', look('dice-outline', '#FDF4FF', '#E9D5FF', '#A21CAF')],
  ['builtin-word-memo', 'word-memo', look('book-outline', '#ECFDF5', '#BBF7D0', '#15803D')],
  ['qa_assistant', 'qa-assistant', look('chatbubbles-outline', '#EEF2FF', '#C7D2FE', '#6366F1')],
  ['home_assistant', 'assistant', look('chatbubble-ellipses-outline', '#EEF3FF', '#D8E4FF', '#6F8DFF')],
  ['channels_hub', 'channels', look('radio-outline', '#ECFEFF', '#A5F3FC', '#0E7490')],
  [
    'study_planner_assistant',
    'study-planner',
    look('calendar-outline', '#FEF3C7', '#FDE68A', '#D97706', 'calendar'),
  ],
  ['resource_finder_assistant', 'resource-finder', look('search-outline', '#F5F3FF', '#DDD6FE', '#6D28D9')],
];

/** Null for an app that isn't part of this one. */
export const getBuiltinAppVisual = ({ slug, miniprogram_path }: App) =>
  BUILTIN.find(
    ([name, path]) => slug?.toLowerCase() === name || miniprogram_path?.startsWith(`/builtin/${path}`),
  )?.[2] ?? null;

/** The tile that adds an app to a grid. */
export const ADD_TILE_VISUAL = {
  backgroundColor: '#FAFAFA',
  borderColor: '#D1D5DB',
  iconColor: '#9CA3AF',
  textColor: '#9CA3AF',
};

const GLYPHS: [RegExp, IconName][] = [
  [/日历/, 'calendar-clear-outline'],
  [/课程|学习/, 'library-outline'],
  [/翻译/, 'language-outline'],
  [/文件|文档/, 'document-text-outline'],
  [/收藏/, 'bookmark-outline'],
  [/视频/, 'videocam-outline'],
];
export const getInstalledAppIcon = (title: string): IconName =>
  GLYPHS.find(([words]) => words.test(title))?.[1] ?? 'apps-outline';

/** Tells an outside app from the app's own tools, which carry no badge. */
export function getInstalledAppBadge({ miniprogram_path, nav_mode, url }: App) {
  if (miniprogram_path)
    return miniprogram_path.startsWith('/builtin/') ? null : { label: '内容', tone: 'content' };
  return nav_mode === 'webview' || url ? { label: 'H5', tone: 'h5' } : null;
}

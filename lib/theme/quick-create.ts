/*
 * A table of tiles, each with its title and two icon colours, and its keys as a list.
 */
import { HomePreviewTheme } from './colors';

/** Titles and colours for tiles of what makes something new, in their order. */
export const QuickCreateIconColors = {
  photo: { label: '拍照录题', iconBg: '#FFF0F0', iconColor: '#E05C5C' },
  split: { label: '试题与答案分离', iconBg: '#FFF4EC', iconColor: '#E07B3A' },
  'ai-quiz': { label: 'AI 出题', iconBg: '#F0F4FF', iconColor: HomePreviewTheme.primaryStrong },
  analysis: { label: '智能解析', iconBg: '#F0F8FF', iconColor: '#3A9EE0' },
  ppt: { label: '演示文稿 PPT', iconBg: '#EEF2FF', iconColor: '#4F46E5' },
  video: { label: '短视频', iconBg: '#FCE7F3', iconColor: '#DB2777' },
  audio: { label: '朗读 / 配乐', iconBg: '#ECFDF5', iconColor: '#059669' },
};

/**
 * `Object.keys` gives these names in the order in which they are written, so moving an entry above
 * moves it here. The cast is needed because it returns plain strings.
 */
export const QuickCreateIconColorOrder = Object.keys(
  QuickCreateIconColors,
) as (keyof typeof QuickCreateIconColors)[];

export const QuickCreateSectionBackground = '#f4f6fa';

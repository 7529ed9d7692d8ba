import type { IconName } from '@/lib/theme/icon-name';

export const FEEDBACK_CATEGORIES: { value: string; label: string; icon: IconName }[] = [
  { value: 'bug', label: '功能异常', icon: 'bug-outline' },
  { value: 'feature', label: '功能建议', icon: 'bulb-outline' },
  { value: 'content', label: '内容问题', icon: 'document-text-outline' },
  { value: 'report', label: '违规内容投诉', icon: 'flag-outline' },
  { value: 'other', label: '其他', icon: 'ellipsis-horizontal-circle-outline' },
];
export const feedbackCategory = (key: string) =>
  FEEDBACK_CATEGORIES.find(({ value }) => value === key)?.label ?? key;

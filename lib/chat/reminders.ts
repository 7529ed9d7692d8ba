/*
 * Turns a proactive message into a label, an icon and a calendar flag. A caption outranks the
 * category for the label, and a category outranks the source. The source alone sets the flag, and
 * with it the calendar icon.
 */
import type { ProactiveMessage } from '@/lib/api/chat';
import type { IconName } from '@/lib/theme/icon-name';

type Kind = { label: string; icon: IconName };

const CALENDAR: IconName = 'calendar-outline';
const OTHERS: Kind = { label: '主动消息', icon: 'notifications-outline' };
const CATEGORIES: Record<string, Kind> = {
  usage: { label: '使用建议', icon: 'bulb-outline' },
  learning: { label: '学习建议', icon: 'sparkles-outline' },
  review: { label: '复习提醒', icon: 'refresh-outline' },
  schedule: { label: '今日计划', icon: CALENDAR },
  heartbeat: { label: '心跳提醒', icon: 'heart-outline' },
  companion: OTHERS,
};
/** What produced it, where neither a caption nor a category says what it is. */
const SOURCES: [source: RegExp, kind: Kind][] = [
  [/^schedule_/, { label: '学习计划', icon: CALENDAR }],
  [/^study_suggestion$/, { label: '学习建议', icon: 'sparkles-outline' }],
  [/^heartbeat(_signal)?$/, { label: '心跳提醒', icon: 'heart-outline' }],
];

/** The tag of a message, and whether it belongs to the calendar. */
export function proactiveRowMeta({ source, category, caption }: ProactiveMessage) {
  const from = source?.toLowerCase() ?? '';
  const isSchedule = from.startsWith('schedule_');
  // A known category stops the source from deciding: "companion" with "study_suggestion" stays
  // 主动消息.
  const known = CATEGORIES[category?.toLowerCase() ?? ''];
  const bySource = SOURCES.find(([pattern]) => pattern.test(from))?.[1] ?? OTHERS;
  const label = caption?.trim() || (known ?? bySource).label;
  // Under a caption the source is not asked for an icon, so without a known category the bell
  // shows, unless the source begins with "schedule_".
  const usual = caption?.trim() ? (known ?? OTHERS).icon : (known ?? bySource).icon;
  return { label, icon: isSchedule ? CALENDAR : usual, isSchedule };
}

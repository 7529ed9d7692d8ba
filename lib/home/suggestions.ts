import type { SuggestionFeedItem } from '@/lib/api/home';
import { openContent } from '@/lib/library/open-content';
import { openPath } from '@/lib/navigation';
import type { Screen } from '@/lib/screens';
import { getRelativeTime, monthDay } from '@/lib/time';

const ADVICE = '翎建议';
const REMINDER = '翎提醒';
const CATEGORIES: Record<string, string> = {
  usage: ADVICE,
  learning: ADVICE,
  companion: ADVICE,
  review: REMINDER,
  schedule: REMINDER,
  heartbeat: REMINDER,
};
const REMINDS = /^(study_review_|schedule_)|^(daily_morning_summary|heartbeat|heartbeat_signal)$/;

/** Whether it advises or reminds: its category says so, else its caption, else where it comes from. */
export function suggestionCaption(item: SuggestionFeedItem | undefined) {
  const known = CATEGORIES[item?.category ?? ''];
  if (known) return known;
  const caption = item?.caption?.trim();
  return (caption ? /提醒|计划/.test(caption) : REMINDS.test(item?.source ?? '')) ? REMINDER : ADVICE;
}

/** Without a time, today's date. */
export const suggestionTime = (time: string | undefined) =>
  getRelativeTime(time, { gap: ' ', days: 7 }) || monthDay(new Date());

/** Does what a suggestion suggests. False where it says nothing that can be done. */
export function openSuggestion({ meta }: SuggestionFeedItem) {
  const { action, target } = meta ?? {};
  const { kind, content_kind, route } = action ?? {};
  if (kind === 'open_content') {
    const id = Number(action?.content_id || target?.id);
    if (id > 0 && content_kind) openContent({ id, content_format: content_kind, title: action?.title });
    return true;
  }
  if (kind === 'open_node') {
    const id = action?.node_id ?? target?.id ?? 0;
    if (id > 0) openPath('/course/node/[id]', { id });
    return true;
  }
  if (kind !== 'navigate' || !route) return false;
  const [path = '', ...query] = route.split('?');
  const inRoute = Object.fromEntries(new URLSearchParams(query.join('?')));
  openPath(path as Screen, { ...inRoute, ...action?.params });
  return true;
}

/*
 * Reads the changelog by day, as a heatmap and as its latest entry, and reports how far the
 * learner has read. Two readings supply arrays and totals where the server leaves them out, and
 * `maxChangelogIdFromGrouped` relies on those arrays when it walks the days.
 */
import { call } from './call';
import { list, record, workedOut } from './complete';

export type ChangelogItem = {
  id: number;
  entry_type: 'new' | 'fix' | 'notice' | 'offline' | 'other';
  type_label_zh?: string;
  title: string;
  version_tag?: string;
  body?: string;
  bullets?: { strong?: string; text: string }[];
  time_hhmm?: string;
};
export type ChangelogDay = {
  date_iso: string;
  date_display: string;
  weekday_zh: string;
  items: ChangelogItem[];
};
export type GroupedChangelog = { days: ChangelogDay[]; total_entries: number };
export type ChangelogHeatmap = {
  cells: { date_iso: string; count: number }[];
  earliest_date_iso: string | null;
  total_entries: number;
};
export type LatestChange = { latest: ChangelogItem | null; unread_count?: number };

/**
 * Fields are read in the order written, so `days` must stand before `total_entries`, whose
 * fallback counts them: days with 3 and 1 entries give 4.
 */
const grouped = record<GroupedChangelog>({
  days: list(record<ChangelogDay>({ items: list() })),
  total_entries: workedOut(({ days }) => days.flatMap(({ items }) => items).length),
});
/**
 * A missing `count` becomes 0 before the fallback adds them up, so the sum stays a number.
 */
const heatmap = record<ChangelogHeatmap>({
  cells: list(record<ChangelogHeatmap['cells'][number]>({ count: 0 })),
  earliest_date_iso: null,
  total_entries: workedOut(({ cells }) => cells.reduce((sum, { count }) => sum + count, 0)),
});

export const changelogApi = {
  getGrouped: call('GET /changelog', { answer: grouped })<
    GroupedChangelog,
    { limit?: number; offset?: number }
  >,
  getHeatmap: call('GET /changelog/heatmap', { answer: heatmap })<ChangelogHeatmap>,
  getLatest: call('GET /changelog/latest')<LatestChange>,
  markRead: call('POST /changelog/mark-read')<unknown, { last_read_id: number }>,
};

export function maxChangelogIdFromGrouped({ days }: GroupedChangelog) {
  const ids = days.flatMap(({ items }) => items.map(({ id }) => id));
  // `Math.max` of nothing is -Infinity, so an empty log answers null instead.
  return ids.length ? Math.max(...ids) : null;
}
